/*
 * Checks the name under which a phone caches a document before showing it, with the download and
 * the viewer mocked.
 */
import { expect, it, vi } from 'vitest'
import { viewDocument } from './documents'
import { downloadToCache } from './files'

vi.mock('./result', async original => ({ ...(await original<object>()), isPhone: true }))
vi.mock('./files')
vi.mock('@capacitor/file-viewer', () => ({ FileViewer: { openDocumentFromLocalPath: async () => {} } }))

// The first link's path has no ending, so the given one is used; the second supplies its own,
// whatever its query holds.
it.each([
  ['https://files.example/7f3a?ext=1_7f3a', 'docx', /\.docx$/],
  ['https://files.example/7f3a.pdf?sign=a.b', undefined, /\.pdf$/],
])('a phone keeps %s under a name by which the system finds an app for it', async (link, ending, name) => {
  await viewDocument(link, new AbortController().signal, ending)
  expect(downloadToCache).toHaveBeenLastCalledWith(link, expect.stringMatching(name))
})
