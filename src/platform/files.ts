import { attempt, done, isPhone, phoneSystem, refused, type PlatformResult, type RefusalReason } from './result'

export interface FileChoice {
  /** How many may be chosen. */
  count: number
  /** Without the dot, in small letters. */
  extensions: readonly string[]
  /** Straight from the camera. */
  camera?: boolean
}

export const extensionOf = (name: string) => /\.([^./\\]+)$/.exec(name)?.[1]?.toLowerCase() ?? ''

/** Any files of these kinds, by the system's own chooser. */
export function chooseFiles({ count, extensions, camera }: FileChoice): Promise<PlatformResult<File[]>> {
  return new Promise(resolve => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = extensions.map(extension => `.${extension}`).join()
    input.multiple = count > 1
    // Only an accepted kind like "image/*" leads to the camera.
    if (camera)
      Object.assign(input, { accept: extensions.includes('mp4') ? 'video/*' : 'image/*', capture: 'environment' })
    const end = (result: PlatformResult<File[]>) => {
      input.remove()
      resolve(result)
    }
    input.onchange = () => end(done([...(input.files ?? [])].slice(0, count)))
    input.oncancel = () => end(refused('cancelled'))
    // An iPhone may forget an input that is nowhere in the page, and with it what the user is choosing.
    input.hidden = true
    document.body.append(input)
    input.click()
  })
}

/** Pictures. A phone's photos come as JPEGs of at most `limit` bytes, since nobody could make them smaller by hand. */
export function choosePictures(choice: FileChoice, limit = Infinity): Promise<PlatformResult<File[]>> {
  return isPhone ? attempt(() => pickPhotos(choice, limit), reasonOf) : chooseFiles(choice)
}

export function chooseVideo(choice: Omit<FileChoice, 'count'>): Promise<PlatformResult<File[]>> {
  return isPhone ? attempt(() => pickVideo(choice), reasonOf) : chooseFiles({ ...choice, count: 1 })
}

/** In per cent. At 100 a photo has 5 to 10 MB, and looks no better. */
const QUALITY = 80

/**
 * By the plug-in's older calls, which write every photo as a JPEG of this quality. The newer ones bring the phone's own
 * file: a HEIC from an iPhone's album, many MB from Android's camera.
 */
async function pickPhotos({ count, camera }: FileChoice, limit: number): Promise<File[]> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  const source = camera ? CameraSource.Camera : CameraSource.Photos
  // As text: a file of its camera would stay on an Android phone for good.
  const one = { quality: QUALITY, source, resultType: CameraResultType.DataUrl }
  const links =
    camera || count === 1
      ? [(await Camera.getPhoto(one)).dataUrl!]
      : (await Camera.pickImages({ quality: QUALITY, limit: count })).photos.map(linkTo)
  const photos: File[] = []
  // One after another: each takes some 100 MB while it is drawn.
  for (const link of links.slice(0, count)) {
    const name = `${Date.now()}-${photos.length + 1}.jpg`
    photos.push(await fit(new File([await download(link)], name, { type: 'image/jpeg' }), limit))
  }
  return photos
}

async function fit(photo: File, limit: number): Promise<File> {
  let fitting = photo
  for (let side = LONGEST; fitting.size > limit && side > 500; side *= 0.75)
    fitting = await compressPicture(photo, QUALITY / 100, side)
  return fitting
}

async function pickVideo({ camera }: Omit<FileChoice, 'count'>): Promise<File[]> {
  const { Camera, MediaTypeSelection } = await import('@capacitor/camera')
  // By itself the plugin keeps every video for good.
  if (camera) return [await fetchVideo(await Camera.recordVideo({ isPersistent: false }))]
  const [chosen] = (await Camera.chooseFromGallery({ mediaType: MediaTypeSelection.Video })).results
  if (!chosen) return []
  const video = await fetchVideo(chosen)
  // An iPhone lays a copy into the app's documents, where it would stay.
  if (phoneSystem === 'ios' && chosen.uri) {
    const { Filesystem } = await import('@capacitor/filesystem')
    await Filesystem.deleteFile({ path: chosen.uri }).catch(() => {})
  }
  return [video]
}

/** An iPhone names a file by its address, Android by its path, in which a "%" is a "%". */
const linkTo = ({ webPath = '' }: { webPath?: string }) =>
  phoneSystem === 'ios' ? webPath : encodeURI(webPath).replace(/[?#]/g, encodeURIComponent)

async function fetchVideo(video: { webPath?: string; uri?: string }): Promise<File> {
  const blob = await download(linkTo(video))
  const { uri = '' } = video
  const name = (phoneSystem === 'ios' ? decodeURIComponent(uri) : uri).split('/').pop() ?? ''
  return new File([blob], extensionOf(name) ? name : `${Date.now()}.mp4`, { type: blob.type })
}

/** For photos the plug-in has words and no codes. */
const reasons: Record<string, RefusalReason> = {
  'User denied access to camera': 'denied',
  'User denied access to photos': 'denied',
  'User cancelled photos app': 'cancelled',
  'OS-PLUG-CAMR-0003': 'denied',
  'OS-PLUG-CAMR-0005': 'denied',
  'OS-PLUG-CAMR-0017': 'cancelled',
  'OS-PLUG-CAMR-0020': 'cancelled',
}
const reasonOf = ({ code, message }: { code?: string; message?: string }) => reasons[code || message || '']

/** The longest side that an iPhone draws, in px; more than any print needs. */
const LONGEST = 4096

function draw(picture: HTMLImageElement, longest: number): HTMLCanvasElement {
  const scale = Math.min(1, longest / Math.max(picture.naturalWidth, picture.naturalHeight))
  const width = Math.round(picture.naturalWidth * scale)
  const height = Math.round(picture.naturalHeight * scale)
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  canvas.getContext('2d')?.drawImage(picture, 0, 0, width, height)
  return canvas
}

/** The picture as a JPEG of this quality (0 to 1); itself where it can't be drawn or would not get smaller. */
export async function compressPicture(file: File, quality: number, longest = LONGEST): Promise<File> {
  // Unlike a bitmap, an image is upright in every web view, however the phone was held.
  const picture = Object.assign(new Image(), { src: URL.createObjectURL(file) })
  const canvas = await picture.decode().then(
    () => draw(picture, longest),
    () => undefined,
  )
  URL.revokeObjectURL(picture.src)
  if (!canvas) return file
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', quality))
  return blob && blob.size < file.size
    ? new File([blob], file.name.replace(/\.\w+$/, '.jpg'), { type: blob.type })
    : file
}

/** A file's content as a "data:" link, which the phone's plugins take. */
export function readAsDataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}

/** In ms without a byte. By itself an Android phone waits for ever. */
const PATIENCE = 30_000

/** The app's own folder in the phone's cache. */
const KEPT = 'kept'

async function placeOf(name: string) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  // Android downloads into no folder that isn't there.
  await Filesystem.mkdir({ path: KEPT, directory: Directory.Cache }).catch(() => {})
  return { Filesystem, place: { path: `${KEPT}/${name}`, directory: Directory.Cache } }
}

/** Keeps a file on the phone for a while, and brings its path. The plugin's event "progress" tells how far it is. */
export async function downloadToCache(url: string, name: string): Promise<string> {
  const { Filesystem, place } = await placeOf(name)
  const limits = { connectTimeout: PATIENCE, readTimeout: PATIENCE }
  return (await Filesystem.downloadFile({ url, ...place, ...limits, progress: true })).path ?? ''
}

/** The same for any link, also one that holds the file itself. Brings the file's address. */
export async function cacheFile(link: string, name: string): Promise<string> {
  const { Filesystem, place } = await placeOf(name)
  if (/^https?:/.test(link)) await downloadToCache(link, name)
  else {
    const [, data = ''] = (await readAsDataUrl(await download(link))).split(',')
    await Filesystem.writeFile({ ...place, data })
  }
  return (await Filesystem.getUri(place)).uri
}

/** Removes all that was kept so, such as the documents that somebody has opened. */
export async function emptyCache(): Promise<void> {
  if (!isPhone) return
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  await Filesystem.rmdir({ path: KEPT, directory: Directory.Cache, recursive: true }).catch(() => {})
}

export async function download(link: string): Promise<Blob> {
  const response = await fetch(link)
  if (!response.ok) throw new Error(`The file answered ${response.status}`)
  return response.blob()
}
