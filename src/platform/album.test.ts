/*
 * Runs both album functions as a browser does and collects the names given to the download links.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { saveToAlbum, saveVideoToAlbum } from './album'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// The ".b" in the first link's query must not count as an ending; the second link has none, so
// "image/png" gives ".png".
it.each([
  ['a film of an iPhone', '/file/1.mov?sign=a.b', 'video/quicktime', /^\d+\.mov$/],
  ['a picture that was drawn here', 'data:image/png;base64,AAAA', 'image/png', /^\d+\.png$/],
])('a browser saves %s under a name that opens', async (_what, link, type, name) => {
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('film', { headers: { 'content-type': type } })))
  Object.assign(URL, { createObjectURL: () => 'blob:', revokeObjectURL: () => {} })
  const names: string[] = []
  // A plain function, since `this` has to be the clicked link.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    names.push(this.download)
  })
  const save = type.startsWith('video') ? saveVideoToAlbum(link, new AbortController().signal) : saveToAlbum(link)
  expect(await save).toMatchObject({ ok: true })
  expect(names).toEqual([expect.stringMatching(name)])
})
