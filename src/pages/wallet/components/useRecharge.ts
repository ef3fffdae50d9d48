/*
 * Takes a recharge from its form to its outcome. `submit` checks the amount, signs in to WeChat,
 * applies for the recharge and then pays in WeChat, in a mini program or on the Alipay screen.
 * Both WeChat ways put the transaction's id into `awaited`; `look` asks how it stands, at once or
 * when the user returns to the app, and `succeed` clears it and goes home.
 */
import { computed, reactive } from 'vue'
import { useForm } from '@/components/form/useForm'
import { useLookup } from '@/components/form/useLookup'
import { useSubmit } from '@/components/form/useSubmit'
import { openPopup } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import type { Fen } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { buildSettings } from '@/core/settings'
import { storage } from '@/core/storage'
import { parseJsonSafe } from '@/core/text'
import { useAppReturn } from '@/components/common/useAppReturn'
import { wechat, type PreparedPayment } from '@/platform/wechat'
import { applyRecharge, getRechargeHandlingFee, getTransactionStatus } from '@/areas/wallet/api/transactions'
import { RechargeMethod, TransactionStatus } from '@/areas/wallet/codes'
import { pause, wechatDid } from '@/areas/wallet/flows/provider'
import { useWayHome } from '@/areas/wallet/flows/useWallet'
import RechargeConfirm from './RechargeConfirm.vue'

/** How a recharge stands, once the news from the other app can have arrived. */
export async function lookAtRecharge(id: string) {
  return (await withLoading(pause(2000).then(() => okReply(getTransactionStatus({ id })))))?.data
}

export function useRecharge(accountId: string) {
  const goHome = useWayHome()
  const form = reactive({ amount: undefined as Fen | undefined, method: RechargeMethod.alipay as RechargeMethod })
  const { check } = useForm(form, [{ field: 'amount', message: '请输入充值金额', test: ({ amount }) => !!amount }], {
    leavesSilently: true,
  })
  // The amount serves as the text to look up and is turned back into a number for the request:
  // 12_345 fen are asked for as '12345'. An empty amount becomes '0', for which nothing is
  // requested.
  const asked = useLookup(
    () => String(form.amount ?? 0),
    (text, options) => (Number(text) > 0 ? getRechargeHandlingFee({ amount: Number(text) }, options) : undefined),
  )
  const fee = computed(() => asked.value?.data)
  /** The recharge that the user has gone to WeChat for. */
  let awaited: string | undefined

  function succeed(): true {
    awaited = undefined
    toast('充值成功')
    goHome(accountId)
    return true
  }

  // Without an awaited recharge, or without an answer about it, this stays silent. A failed or
  // open one remains in `awaited`, so the next return asks about it again.
  async function look(): Promise<boolean> {
    const status = awaited && (await lookAtRecharge(awaited))
    if (status === TransactionStatus.succeeded) return succeed()
    if (status) toast(status === TransactionStatus.failed ? '支付失败' : '暂未收到付款')
    return false
  }

  async function payInMiniProgram(id: string, paymentInfo: string) {
    const { appId: originId = '', path } = parseJsonSafe<{ appId?: string; path?: string }>(paymentInfo, {})
    if (!(await openPopup(RechargeConfirm, { fee: fee.value, amount: form.amount! }))) return false
    if (!wechatDid(await wechat.openMiniProgram({ originId, path }))) return false
    // Set only after the mini program has opened: whoever turns back at the confirmation leaves
    // nothing to ask about.
    awaited = id
    return look()
  }

  async function payInApp(id: string, paymentInfo: string) {
    const result = await wechat.pay(parseJsonSafe(paymentInfo, {} as PreparedPayment))
    if (!wechatDid(result)) return false
    awaited = id
    // WeChat's own 'paid' is enough to finish; with any other result the backend is asked.
    return result.value === 'paid' ? succeed() : look()
  }

  const { busy, submit } = useSubmit(async () => {
    if (!check()) return false
    // Comes before the application for each method, Alipay included, because the code it yields is
    // sent along as `wxMaCode`.
    const signedIn = await wechat.signIn()
    if (!wechatDid(signedIn)) return false
    const { tripartitePayAppId, wechatAppId: wxMaAppId } = buildSettings
    // WeChat is swapped for the mini program when the build names a `tripartitePayAppId` and the
    // stored `paymentAppId` is the same. The application has to carry the swapped method, since
    // the reply's `paymentInfo` is then read as a mini program's address.
    const isDiverted =
      form.method === RechargeMethod.wechat &&
      tripartitePayAppId !== '' &&
      storage.get('paymentAppId') === tripartitePayAppId
    const paymentMethod = isDiverted ? RechargeMethod.wechatMiniProgram : form.method
    const reply = await okReply(
      applyRecharge({ accountId, amount: form.amount!, paymentMethod, wxMaAppId, wxMaCode: signedIn.value }),
    )
    const { transactionFlowId: id, paymentInfo } = reply?.data ?? {}
    if (!id || !paymentInfo) return false
    if (paymentMethod !== RechargeMethod.alipay) return (isDiverted ? payInMiniProgram : payInApp)(id, paymentInfo)
    // For Alipay `paymentInfo` is the address to show. `awaited` isn't set, so `look` has no part
    // in this way.
    void open('pages/wallet/alipay', { id, accountId }, { url: paymentInfo, amountTotal: fee.value?.amountTotal })
    return false
  })
  // While `submit` is still running it looks for itself; a second look on return would ask and
  // report twice.
  useAppReturn(() => busy.value || look())

  return { form, fee, busy, submit }
}
