import { download, readAsDataUrl } from './files'
import { attempt, isPhone, refused, type PlatformResult } from './result'

export interface SharedPage {
  url: string
  title: string
  description?: string
  /** A small picture beside the title. */
  cover?: string
}

export interface MiniProgramTarget {
  /** "gh_…" */
  originId: string
  path?: string
  extraData?: Record<string, unknown>
}

export interface SharedMiniProgram extends SharedPage, MiniProgramTarget {}

/** What the back end prepares for a payment in the app. */
export interface PreparedPayment {
  appid: string
  partnerid: string
  prepayid: string
  package: string
  noncestr: string
  timestamp: string
  sign: string
}

/**
 * Hand-offs to WeChat. Files and links go through the phone's share sheet, where WeChat
 * stands; cards, mini programs and payments need WeChat's own kit, which builds don't hold yet.
 */
export const wechat = {
  canShare: isPhone,
  canOpenMiniPrograms: false,
  canPay: false,
  shareImage: (link: string): Promise<PlatformResult> => shareFile(link, 'picture.jpg'),
  shareVideo: (link: string): Promise<PlatformResult> => shareFile(link, 'video.mp4'),
  shareFile,
  sharePage: (page: SharedPage): Promise<PlatformResult> =>
    share({ title: page.title, text: page.description, url: page.url }),
  shareMiniProgram: (_card: SharedMiniProgram): Promise<PlatformResult> => Promise.resolve(refused('unavailable')),
  openMiniProgram: (_target: MiniProgramTarget): Promise<PlatformResult> => Promise.resolve(refused('unavailable')),
  pay: (_payment: PreparedPayment): Promise<PlatformResult> => Promise.resolve(refused('unavailable')),
}

async function share(options: {
  title?: string
  text?: string
  url?: string
  files?: string[]
}): Promise<PlatformResult> {
  if (!isPhone) return refused('unavailable')
  const { Share } = await import('@capacitor/share')
  return attempt(
    async () => void (await Share.share(options)),
    ({ message }) => (message === 'Share canceled' ? 'cancelled' : undefined),
  )
}

/** The share sheet takes files of the app's own cache only. */
async function shareFile(link: string, name: string): Promise<PlatformResult> {
  if (!isPhone) return refused('unavailable')
  const saved = await attempt(async () => {
    const { Directory, Filesystem } = await import('@capacitor/filesystem')
    const [, data = ''] = (await readAsDataUrl(await download(link))).split(',')
    return Filesystem.writeFile({ path: name, data, directory: Directory.Cache })
  })
  return saved.ok ? share({ files: [saved.value.uri] }) : saved
}
