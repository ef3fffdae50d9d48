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

export function choosePictures(choice: FileChoice): Promise<PlatformResult<File[]>> {
  return isPhone ? attempt(() => pickOnPhone(choice, 'picture'), reasonOf) : chooseFiles(choice)
}

export function chooseVideo(choice: Omit<FileChoice, 'count'>): Promise<PlatformResult<File[]>> {
  return isPhone
    ? attempt(() => pickOnPhone({ ...choice, count: 1 }, 'video'), reasonOf)
    : chooseFiles({ ...choice, count: 1 })
}

/** In per cent. At 100 a photo has 5 to 10 MB, and looks no better. */
const quality = 80

async function pickOnPhone({ count, camera }: FileChoice, kind: 'picture' | 'video'): Promise<File[]> {
  const { Camera, MediaTypeSelection } = await import('@capacitor/camera')
  if (camera) {
    // By itself the plugin keeps every video for good.
    const taken = kind === 'picture' ? Camera.takePhoto({ quality }) : Camera.recordVideo({ isPersistent: false })
    return [await fetchFile(await taken)]
  }
  const { results } = await Camera.chooseFromGallery({
    quality,
    mediaType: kind === 'picture' ? MediaTypeSelection.Photo : MediaTypeSelection.Video,
    allowMultipleSelection: count > 1,
    limit: count,
  })
  return Promise.all(results.slice(0, count).map(fetchFile))
}

/** Photos of the album as they are sent. Android's takes no notice of the quality, and hands them over whole. */
export async function shrinkPhotos(files: File[]): Promise<File[]> {
  if (phoneSystem !== 'android') return files
  const photos: File[] = []
  // One after another: each takes some 100 MB while it is drawn.
  for (const file of files) photos.push(file.type === 'image/jpeg' ? await compressPicture(file, quality / 100) : file)
  return photos
}

/** An iPhone names a file by its address, Android by its path, in which a "%" is a "%". */
async function fetchFile({ webPath = '', uri = '' }: { webPath?: string; uri?: string }): Promise<File> {
  const isAddress = uri.startsWith('file:')
  const blob = await download(isAddress ? webPath : encodeURI(webPath).replace(/[?#]/g, encodeURIComponent))
  const path = isAddress ? decodeURIComponent(uri) : uri
  const name = path.split('/').pop() ?? ''
  const kind = blob.type.split('/')[1] ?? 'jpg'
  return new File([blob], extensionOf(name) ? name : `${Date.now()}.${kind}`, { type: blob.type })
}

const reasons: Record<string, RefusalReason> = {
  'OS-PLUG-CAMR-0003': 'denied',
  'OS-PLUG-CAMR-0005': 'denied',
  'OS-PLUG-CAMR-0006': 'cancelled',
  'OS-PLUG-CAMR-0017': 'cancelled',
  'OS-PLUG-CAMR-0020': 'cancelled',
}
const reasonOf = ({ code = '' }) => reasons[code]

/** The longest side that an iPhone draws, in px; more than any print needs. */
const LONGEST = 4096

function draw(picture: HTMLImageElement): HTMLCanvasElement {
  const scale = Math.min(1, LONGEST / Math.max(picture.naturalWidth, picture.naturalHeight))
  const width = Math.round(picture.naturalWidth * scale)
  const height = Math.round(picture.naturalHeight * scale)
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  canvas.getContext('2d')?.drawImage(picture, 0, 0, width, height)
  return canvas
}

/** The picture as a JPEG of this quality (0 to 1); itself where it can't be drawn or would not get smaller. */
export async function compressPicture(file: File, quality: number): Promise<File> {
  // Unlike a bitmap, an image is upright in every web view, however the phone was held.
  const picture = Object.assign(new Image(), { src: URL.createObjectURL(file) })
  const canvas = await picture.decode().then(
    () => draw(picture),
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

/** Keeps a file on the phone for a while, and brings its path. The plugin's event "progress" tells how far it is. */
export async function downloadToCache(url: string, name: string): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const place = { path: name, directory: Directory.Cache }
  const limits = { connectTimeout: PATIENCE, readTimeout: PATIENCE }
  return (await Filesystem.downloadFile({ url, ...place, ...limits, progress: true })).path ?? ''
}

/** The same for any link, also one that holds the file itself. Brings the file's address. */
export async function cacheFile(link: string, name: string): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const place = { path: name, directory: Directory.Cache }
  if (/^https?:/.test(link)) await downloadToCache(link, name)
  else {
    const [, data = ''] = (await readAsDataUrl(await download(link))).split(',')
    await Filesystem.writeFile({ ...place, data })
  }
  return (await Filesystem.getUri(place)).uri
}

export async function download(link: string): Promise<Blob> {
  const response = await fetch(link)
  if (!response.ok) throw new Error(`The file answered ${response.status}`)
  return response.blob()
}
