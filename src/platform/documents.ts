import { downloadToCache } from './files'
import { attempt, isPhone, phoneSystem, type PlatformResult } from './result'

/** Shows a document (PDF, spreadsheet, text, slides) in the system's own viewer; browsers open it in a new tab. */
export const viewDocument = (link: string, signal: AbortSignal): Promise<PlatformResult> =>
  attempt(async () => {
    if (!isPhone) return void window.open(link, '_blank', 'noopener')
    const { FileViewer } = await import('@capacitor/file-viewer')
    if (phoneSystem !== 'android') return FileViewer.openDocumentFromUrl({ url: link })
    const path = await fetchDocument(link)
    if (!signal.aborted) await FileViewer.openDocumentFromLocalPath({ path })
  })

/** How many are kept. Another app may still show the last ones. */
const KEPT = 10
let count = 0

/** Android's plugin would hand on the link alone, which hardly any viewer takes. */
function fetchDocument(link: string): Promise<string> {
  // The ending tells the system which app shows it.
  const [ending] = /\.\w+$/.exec(new URL(link).pathname) ?? ['']
  return downloadToCache(link, `document${count++ % KEPT}${ending}`)
}
