import { toast, whileWanted } from '@/core/feedback'
import { chooseFiles, choosePictures, chooseVideo, extensionOf, type FileChoice } from '@/platform/files'
import { isPhone, type PlatformResult } from '@/platform/result'
import { openPopup } from '../overlay/dialogs'
import ActionList from './ActionList.vue'

export const pictureExtensions = ['jpg', 'png', 'jpeg']
const videoExtensions = ['mp4']
/** Sounds and videos may be larger than the caller's limit. */
const largeExtensions = ['aac', 'mp3', 'm4a', 'mp4', 'avi', 'mov']
const LARGE_LIMIT = 50
const MB = 1024 * 1024

export interface UploadChoice {
  count: number
  accept: readonly string[]
  /** The largest file in MB; 0 for any. */
  limitSize: number
  scenePic?: boolean
  /** Takes what fits of a choice; without it the user has to choose anew. */
  partly?: boolean
  /** Refuses a large file in few words. */
  terse?: boolean
  /** In place of the usual words for a file that is too large. */
  tooLarge?: string
}

const CAMERA = '拍摄'
const ALBUM = '本地相册'

/** On phones one asks where from; browsers ask by themselves. */
async function fromCameraOrAlbum(pick: (camera: boolean) => Promise<File[]>): Promise<File[]> {
  const source = isPhone ? await openPopup(ActionList, { actions: [CAMERA, ALBUM] }) : ALBUM
  return source ? pick(source === CAMERA) : []
}

function take(result: PlatformResult<File[]>): File[] {
  if (result.ok) return result.value
  if (result.reason !== 'cancelled')
    toast(result.reason === 'denied' ? '请在设置中允许使用相机和相册' : '无法选择文件，请稍后再试')
  return []
}

const pickVideo = async (choice: Omit<FileChoice, 'count'>) => take(await chooseVideo(choice))

async function pickFiles({ count, accept, scenePic, limitSize }: UploadChoice): Promise<File[]> {
  const extensions = accept.filter(extension => pictureExtensions.includes(extension))
  async function pickPictures(camera: boolean) {
    const choose = () => choosePictures({ count, extensions, camera }, limitSize ? limitSize * MB : undefined)
    // A phone still works on the photos when its album has closed.
    const result = await (isPhone ? whileWanted(choose) : choose())
    return result ? take(result) : []
  }
  if (scenePic) return pickPictures(true)
  const others = accept.filter(extension => ![...pictureExtensions, ...videoExtensions].includes(extension))
  const hasVideo = accept.includes('mp4')
  if (!hasVideo && !others.length) return fromCameraOrAlbum(pickPictures)

  const sources: Record<string, () => Promise<File[]>> = {
    [CAMERA]: () => pickPictures(true),
    [ALBUM]: () => pickPictures(false),
    ...(hasVideo && {
      '拍摄/选择视频': () => fromCameraOrAlbum(camera => pickVideo({ extensions: videoExtensions, camera })),
    }),
    ...(others.length && { 选择文件: async () => take(await chooseFiles({ count, extensions: accept })) }),
  }
  const source = await openPopup(ActionList, { actions: Object.keys(sources) })
  return (source && (await sources[source]?.())) || []
}

function problemOf(file: File, { accept, limitSize, partly, terse, tooLarge }: UploadChoice): string | undefined {
  const extension = extensionOf(file.name)
  if (!accept.includes(extension)) return `只支持${accept.join('、')}格式的文件`
  const limit = largeExtensions.includes(extension) ? LARGE_LIMIT : limitSize
  if (!limit || file.size <= limit * MB) return undefined
  if (tooLarge) return tooLarge
  return partly || terse ? `文件大于${limit}M!` : `文件大小不能大于${limit}M，请重新选择`
}

/** What the user chose, without what can't be taken; the user knows why. */
export async function chooseUploads(choice: UploadChoice): Promise<File[]> {
  return admit(await pickFiles(choice), choice)
}

/** One video of any common kind. */
export async function chooseOneVideo(): Promise<File[]> {
  const accept = ['mp4', 'avi', 'mov']
  const files = await fromCameraOrAlbum(camera => pickVideo({ extensions: accept, camera }))
  return admit(files, { count: 1, accept, limitSize: LARGE_LIMIT, terse: true })
}

function admit(files: File[], choice: UploadChoice): File[] {
  const problems = files.map(file => problemOf(file, choice))
  const problem = problems.find(Boolean)
  if (!problem) return files
  toast(problem)
  return choice.partly ? files.filter((_, index) => !problems[index]) : []
}
