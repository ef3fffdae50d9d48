import { download, readAsDataUrl } from './files'
import { attempt, isPhone, phoneSystem, type PlatformResult } from './result'

const ALBUM = '管家'

/** Keeps a picture in the phone's album; browsers download it. */
export const saveToAlbum = (link: string): Promise<PlatformResult> =>
  attempt(async () => (isPhone ? saveOnPhone(await download(link)) : saveInBrowser(await download(link))))

async function saveOnPhone(picture: Blob): Promise<void> {
  const { Media } = await import('@capacitor-community/media')
  const path = await readAsDataUrl(picture)
  if (phoneSystem !== 'android') return void (await Media.savePhoto({ path }))
  // Android keeps a picture only in an album that belongs to the app.
  const findAlbum = async () => (await Media.getAlbums()).albums.find(album => album.name === ALBUM)
  if (!(await findAlbum())) await Media.createAlbum({ name: ALBUM })
  await Media.savePhoto({ path, albumIdentifier: (await findAlbum())?.identifier })
}

function saveInBrowser(picture: Blob): void {
  const url = URL.createObjectURL(picture)
  const name = `${Date.now()}.${picture.type.split('/')[1] ?? 'jpg'}`
  Object.assign(document.createElement('a'), { href: url, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(url), 10_000)
}
