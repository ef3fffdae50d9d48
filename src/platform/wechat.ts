import type { ShareOptions } from '@capacitor/share'
import type { CapacitorWechatPlugin } from '@capgo/capacitor-wechat'
import { buildSettings } from '@/core/settings'
import { openUrl, returnToApp } from './app'
import { cacheFile } from './files'
import { attempt, done, isPhone, onPhone, refused, type PlatformResult } from './result'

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
  /** Reaches the page in its query: an app can hand a mini program nothing else. */
  extraData?: Record<string, string>
  /** 0 released, 1 under test, 2 preview. */
  environment?: number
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

const { wechatAppId: appId, wechatUniversalLink: universalLink, wechatCashier } = buildSettings
const hasKit = isPhone && appId !== ''
const hasCashier = !isPhone && wechatCashier !== ''

/**
 * Hand-offs to WeChat. Files and links go through the phone's share sheet, where WeChat stands; cards, mini
 * programs, signing in and paying need WeChat's own kit. Against the local back end a browser pays on its cashier's page.
 */
export const wechat = {
  canShare: isPhone,
  canOpenMiniPrograms: hasKit,
  shareImage: (link: string): Promise<PlatformResult> => shareFile(link, 'picture.jpg'),
  shareFile,
  sharePage: (page: SharedPage): Promise<PlatformResult> =>
    share({ title: page.title, text: page.description, url: page.url }),
  shareMiniProgram,
  openMiniProgram,
  signIn,
  pay,
}

/** By when WeChat's answer has reached the app, in ms after the user has. */
const LATEST = 2000

/**
 * Whoever comes back by the phone's list of open apps brings no answer: the result is `unanswered` then. The first time, an
 * iPhone goes there and back twice.
 */
async function withKit<Value>(
  call: (kit: CapacitorWechatPlugin) => Promise<Value>,
  unanswered: PlatformResult<Value> = refused('cancelled'),
): Promise<PlatformResult<Value>> {
  if (!hasKit) return refused('unavailable')
  const { CapacitorWechat: kit } = await import('@capgo/capacitor-wechat')
  const ready = await attempt(() => kit.initialize({ appId, universalLink }).then(() => kit.isInstalled()))
  if (!ready.ok || !ready.value.installed) return refused('unavailable')
  const answer = attempt(
    () => call(kit),
    ({ message = '' }) => (/cancel/i.test(message) ? 'cancelled' : undefined),
  )
  return Promise.race([answer, returnToApp(LATEST).then(() => unanswered)])
}

function pathOf({ path = '', extraData }: MiniProgramTarget): string {
  const query = new URLSearchParams(extraData).toString()
  return query ? `${path}${path.includes('?') ? '&' : '?'}${query}` : path
}

function shareMiniProgram(card: SharedMiniProgram): Promise<PlatformResult> {
  return withKit(kit =>
    kit.share({
      scene: 0,
      type: 'miniprogram',
      title: card.title,
      description: card.description,
      imageUrl: card.cover,
      thumbUrl: card.cover,
      miniProgramUsername: card.originId,
      miniProgramPath: pathOf(card),
      miniProgramType: card.environment ?? 0,
      miniProgramWebPageUrl: card.url,
    }),
  )
}

/** Ends when the user is back, whether or not the mini program led them there. */
function openMiniProgram(target: MiniProgramTarget): Promise<PlatformResult> {
  const prepayId = new URLSearchParams(target.path?.split('?')[1]).get('prepayid')
  if (hasCashier && prepayId) return visitCashier(prepayId)
  const options = { username: target.originId, path: pathOf(target), type: target.environment ?? 0 }
  return withKit(async kit => void (await kit.openMiniProgram(options)), done(undefined))
}

/** A code, good once, by which the back end learns who the WeChat user is. */
async function signIn(): Promise<PlatformResult<string>> {
  return hasCashier ? done('browser') : withKit(async kit => (await kit.auth({ scope: 'snsapi_userinfo' })).code)
}

/** Only the back end knows whether the user has paid where a browser led them there, or WeChat didn't answer. */
async function pay(payment: PreparedPayment): Promise<PlatformResult<'paid' | 'unknown'>> {
  const { partnerid: partnerId, prepayid: prepayId, noncestr: nonceStr, timestamp: timeStamp, sign } = payment
  if (hasCashier) {
    const visit = await visitCashier(prepayId)
    return visit.ok ? done('unknown') : visit
  }
  return withKit<'paid' | 'unknown'>(async kit => {
    await kit.sendPaymentRequest({ partnerId, prepayId, nonceStr, timeStamp, sign, package: payment.package })
    return 'paid'
  }, done('unknown'))
}

async function visitCashier(prepayId: string): Promise<PlatformResult> {
  const opened = await openUrl(new URL(wechatCashier + encodeURIComponent(prepayId), location.href).href)
  if (opened.ok) await returnToApp()
  return opened
}

const share = (options: ShareOptions): Promise<PlatformResult> =>
  onPhone(
    async () => void (await (await import('@capacitor/share')).Share.share({ dialogTitle: '分享', ...options })),
    ({ message }) => (message === 'Share canceled' ? 'cancelled' : undefined),
  )

/** The share sheet takes files of the app's own cache only. */
async function shareFile(link: string, name: string): Promise<PlatformResult> {
  const file = await onPhone(() => cacheFile(link, name))
  return file.ok ? share({ files: [file.value] }) : file
}
