import { cacheFile, download, readAsDataUrl } from './files'
import { attempt, isPhone, phoneSystem, refused, type PlatformResult } from './result'

const ALBUM = '管家'

type Save = 'savePhoto' | 'saveVideo'

/** Keeps a picture in the phone's album; browsers download it. */
export const saveToAlbum = (link: string): Promise<PlatformResult> => keep(link, 'savePhoto')
/** A video can take minutes to arrive. One that was given up meanwhile isn't kept. */
export const saveVideoToAlbum = (link: string, signal: AbortSignal): Promise<PlatformResult> =>
  keep(link, 'saveVideo', signal)

/**
 * For a user who is back from the phone's settings. The plug-in can't be asked for its permission, but it lists the albums
 * only when it has it. There an iPhone would ask for all pictures; it ends the app whenever its permissions change, so
 * whoever comes back to this question has changed nothing.
 */
export async function maySaveToAlbum(): Promise<boolean> {
  if (phoneSystem === 'ios') return false
  return !isPhone || (await attempt(async () => (await import('@capacitor-community/media')).Media.getAlbums())).ok
}

/** "unavailable" says that the file couldn't be fetched. */
async function keep(link: string, save: Save, signal?: AbortSignal): Promise<PlatformResult> {
  const source = await attempt<string | Blob>(() =>
    phoneSystem === 'android' ? fetchMedia(link, save) : download(link),
  )
  if (signal?.aborted) return refused('cancelled')
  if (!source.ok) return refused('unavailable')
  return attempt(
    async () => (isPhone ? saveOnPhone(source.value, save, link) : saveInBrowser(source.value as Blob, link)),
    ({ code }) => (code === 'accessDenied' ? 'denied' : undefined),
  )
}

/** As its address says. A type may name it otherwise: that of ".mov" is "quicktime". */
const endingOf = (link: string) => /\.\w+$/.exec(new URL(link, location.href).pathname)?.[0]

let count = 0

/** As text, a video would be too much for the memory of many an Android phone. */
function fetchMedia(link: string, save: Save): Promise<string> {
  const ending = endingOf(link) ?? (save === 'saveVideo' ? '.mp4' : '.jpg')
  // Two names in turn, for one that was given up may still be arriving.
  return cacheFile(link, `album${count++ % 2}${ending}`)
}

/** An iPhone takes no video without its type, which many a file store doesn't tell. */
function typed(file: Blob, save: Save, link: string): Blob {
  if (save === 'savePhoto' || file.type.startsWith('video/')) return file
  return new Blob([file], { type: /^\.mov$/i.test(endingOf(link) ?? '') ? 'video/quicktime' : 'video/mp4' })
}

async function saveOnPhone(source: string | Blob, save: Save, link: string): Promise<void> {
  const { Media } = await import('@capacitor-community/media')
  const path = typeof source === 'string' ? source : await readAsDataUrl(typed(source, save, link))
  if (phoneSystem !== 'android') return void (await Media[save]({ path }))
  // Android keeps a picture only in an album that belongs to the app.
  const findAlbum = async () => (await Media.getAlbums()).albums.find(album => album.name === ALBUM)
  if (!(await findAlbum())) await Media.createAlbum({ name: ALBUM })
  await Media[save]({ path, albumIdentifier: (await findAlbum())?.identifier })
}

function saveInBrowser(file: Blob, link: string): void {
  const url = URL.createObjectURL(file)
  const name = Date.now() + (endingOf(link) ?? `.${file.type.split('/')[1] ?? 'jpg'}`)
  Object.assign(document.createElement('a'), { href: url, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(url), 10_000)
}
