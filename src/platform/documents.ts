import { downloadToCache } from './files'
import { attempt, isPhone, phoneSystem, type PlatformResult } from './result'

/**
 * Shows a document (PDF, spreadsheet, text, slides) in the system's own viewer; browsers open it in a new tab. `ending` is
 * its file's, "pdf", for a link that may have none.
 */
export const viewDocument = (link: string, signal: AbortSignal, ending?: string): Promise<PlatformResult> =>
  attempt(async () => {
    if (!isPhone) return void window.open(link, '_blank', 'noopener')
    const { FileViewer } = await import('@capacitor/file-viewer')
    // Given the link, the plugin would show the document whenever it comes, also to a user who has long gone on.
    const path = await fetchDocument(link, ending)
    if (signal.aborted) return
    await FileViewer.openDocumentFromLocalPath({ path }).catch((error: unknown) => {
      if (phoneSystem === 'android') throw error
      return FileViewer.openDocumentFromUrl({ url: link })
    })
  })

/** How many are kept. Another app may still show the last ones. */
const KEPT = 10
let count = 0

function fetchDocument(link: string, told = ''): Promise<string> {
  // The ending tells the system which app shows it.
  const [ending] = /\.\w+$/.exec(`.${told}`) ?? /\.\w+$/.exec(new URL(link).pathname) ?? ['']
  return downloadToCache(link, `document${count++ % KEPT}${ending}`)
}
