import { confirm, notice } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { open, showAgain } from '@/core/navigation'
import { forgetReplies, okReply } from '@/core/request'
import { buildSettings, settings } from '@/core/settings'
import { storage } from '@/core/storage'
import { phoneSystem, type PlatformResult } from '@/platform/result'
import { wechat } from '@/platform/wechat'
import { applySetPayPassword } from '../api/accounts'
import type { Payer } from '../rules/payment'

/** The provider's own systems take a moment to tell ours what happened there. */
export const pause = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

/** Says why WeChat didn't do it, unless the user gave up by themselves. */
export function wechatDid<Value>(result: PlatformResult<Value>): result is { ok: true; value: Value } {
  if (!result.ok && result.reason !== 'cancelled')
    toast(result.reason === 'unavailable' ? '请在安装了微信的手机上操作' : '未能打开微信，请重试')
  return result.ok
}

/** Shows a page of the payment provider: in its mini program, where there is one. True once the user is back from it. */
export async function visitProvider(targetUrl: string, { isPayment = false, environment = 0 } = {}): Promise<boolean> {
  const { payProviderMpAppId: originId } = buildSettings
  forgetReplies()
  if (!wechat.canOpenMiniPrograms || !originId) {
    await open('pages/wallet/webView', { url: targetUrl, title: '支付平台' })
    return true
  }
  const extraData = { targetUrl, ...(isPayment && { backMerchantUrl: '/pages/wallet/index' }) }
  const path = 'pages/merchantAddress/merchantAddress'
  if (!wechatDid(await wechat.openMiniProgram({ originId, path, extraData, environment }))) return false
  showAgain()
  return true
}

const LINKED = '_ios_wx_link_flag'

/** An iPhone opens mini programs only after the app has once been linked with WeChat. */
async function linkWechat(): Promise<boolean> {
  if (phoneSystem !== 'ios' || !wechat.canOpenMiniPrograms || storage.get(LINKED) === 1) return true
  if (!wechatDid(await wechat.signIn())) return false
  storage.set(LINKED, 1)
  return true
}

/** Lets the owner set or reset the trade password. True once they are back, whatever they did there. */
export async function setTradePassword(accountId: string): Promise<boolean> {
  const url = (await okReply(applySetPayPassword({ accountId })))?.data
  return !!url && (await linkWechat()) && visitProvider(url, { environment: settings.paymentEnvironment })
}

/** For a wallet without a trade password: leads its owner to setting one, and tells others whom to ask. */
export async function offerTradePassword({ id, isOwner }: Pick<Payer, 'id' | 'isOwner'>): Promise<void> {
  const reminder = { title: '交易密码设置提醒', icon: 'warning' } as const
  if (Number(isOwner) !== 1)
    return notice({ ...reminder, tips: '还未设置交易密码，请联系钱包负责人设置', confirmText: '知道了' })
  const agrees = await confirm({ ...reminder, tips: '还未设置交易密码，请先设置', confirmText: '现在去设置' })
  if (agrees && (await setTradePassword(id))) await pause(500)
}
