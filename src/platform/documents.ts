import { attempt, isPhone, type PlatformResult } from './result'

/** Shows a document (PDF, spreadsheet, text, slides) in the system's own viewer; browsers open it in a new tab. */
export const viewDocument = (link: string): Promise<PlatformResult> =>
  attempt(async () => {
    if (!isPhone) return void window.open(link, '_blank', 'noopener')
    const { FileViewer } = await import('@capacitor/file-viewer')
    await FileViewer.openDocumentFromUrl({ url: link })
  })
