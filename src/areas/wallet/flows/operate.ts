/*
 * Carries out what a user can do with a wallet, from opening a page to switching the wallet off.
 * `operateWallet` settles on one wallet and hands it to the entry of `actions` for the operation.
 * Entries that involve money are wrapped in `whenReady`, which may stop them or first ask for a
 * phone; the others run at once.
 */
import { lazy } from '@/components/common/lazy'
import { confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { dateParts } from '@/core/date'
import { emitEvent } from '@/core/events'
import { toast, withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { getCollectionQr } from '@/areas/bills/api/payment'
import { cancelWallet, getWalletAccountSetting, setWalletValid, viewWallet, type WalletAccount } from '../api/accounts'
import { Platform, WalletStatus } from '../codes'
import { isWithdrawalHour } from '../rules/amounts'
import { candidatesFor, isBeingOpened, lacksPhone, UNSUPPORTED, type WalletOperation } from '../rules/operations'
import { pickWallet } from './pick'

const AuthorisationPopup = lazy(() => import('../components/AuthorisationPopup.vue'))
const CollectionCodePopup = lazy(() => import('../components/CollectionCodePopup.vue'))

type Action = (wallet: WalletAccount) => Promise<unknown>

/** No money moves before the wallet is open and has its phone: better to say so before a form is filled in. */
const whenReady =
  (action: Action): Action =>
  async wallet => {
    if (isBeingOpened(wallet)) return toast('钱包开通后才可使用')
    const { id, ownerPhone: phone } = wallet
    // The action runs only if the phone page answers truthy. It still gets the wallet object from
    // before that page, so it can't count on a new `ownerPhone` there.
    if (!lacksPhone(wallet) || (await open('pages/wallet/openWalletConfirm', { id, phone }))) await action(wallet)
  }

const transferKinds = [
  { value: 'pages/wallet/transferPre', title: '转账到钱包' },
  { value: 'pages/wallet/transferPreyee', title: '付款到银行卡', lines: ['可一次付给多个收款方'] },
] as const

const actions: Record<WalletOperation, Action> = {
  accountInfo: ({ id }) => open('pages/wallet/accountInfo', { id }),
  transaction: ({ id }) => open('pages/wallet/list', { accountId: id }),
  bankCard: ({ id }) => open('pages/wallet/bankCardList', { id }),
  terminal: ({ id }) => open('pages/wallet/terminalList', { id }),
  recharge: whenReady(({ id }) => open('pages/wallet/rechargePre', { id })),

  withdraw: whenReady(({ id }) =>
    isWithdrawalHour(dateParts().hour)
      ? open('pages/wallet/withdrawPre', { id })
      : notice({ title: '当前不在提现时间内', tips: '提现仅支持06:00 - 24:00之间' }),
  ),

  transfer: whenReady(async ({ id, platform }) => {
    // Only a yeepay wallet has a choice to make; others go straight to the first of
    // `transferKinds`, so the order of that list matters. Without a choice the route is empty and
    // nothing opens.
    const route =
      platform === Platform.yeepay
        ? await chooseRecord({ title: '转账方式', choices: transferKinds })
        : transferKinds[0].value
    if (route) await open(route, { id })
  }),

  paymentCode: whenReady(async ({ id, alias }) => {
    const setting = await withLoading(okReply(getWalletAccountSetting({ id })))
    // A failed request ends here without a further message; only a reply that lacks the setting is
    // told as unsupported.
    if (!setting) return
    if (!setting.data?.isEnableUniversalCollectionCode) return toast(UNSUPPORTED)
    const picture = (await withLoading(okReply(getCollectionQr({ type: 1, walletAccountId: id }))))?.data?.qrUrl
    if (picture) await openPopup(CollectionCodePopup, { alias, picture })
  }),

  async authorize({ id }) {
    // The popup gets the wallet as just fetched, not the one from the list, and stays closed if
    // the fetch fails.
    const wallet = (await withLoading(okReply(viewWallet({ id }))))?.data
    if (wallet) await openPopup(AuthorisationPopup, { wallet })
  },

  async unbind({ id, alias, platform }) {
    // Only a ccb wallet is unbound right here, after a confirmation; for any other platform the
    // logout page takes over.
    if (platform !== Platform.ccb) return open('pages/wallet/logout', { id })
    const submit = async () => !!(await okReply(cancelWallet({ id, verifyCode: '' })))
    const question = { title: `确定要解绑「${alias}」的钱包账户吗？`, tips: '解绑后不可恢复，请谨慎操作' }
    if (!(await confirm({ ...question, icon: 'warning', danger: '解绑', submit }))) return
    toast('钱包解绑成功')
    emitEvent('showWallet', undefined)
  },

  async toggleStatus({ id, alias, status }) {
    const isOff = status === WalletStatus.disabled
    const verb = isOff ? '启用' : '停用'
    const tips = isOff ? '启用后，该钱包恢复收款、提现和转账' : '停用后，该钱包不可收款、提现和转账，可随时重新启用'
    // A disabled wallet (status 7) sends `isValid: 1`, and one in any other status sends 0. Only
    // switching off is marked as dangerous.
    const submit = async () => !!(await okReply(setWalletValid({ id, isValid: isOff ? 1 : 0 })))
    if (await confirm({ title: `确定要${verb}「${alias}」吗？`, tips, danger: !isOff && verb, submit }))
      toast(`已${verb}`)
  },
}

/** Carries an operation out: on the wallet that is in view alone, or on one that the user picks of those that offer it. */
export async function operateWallet(operation: WalletOperation, title: string, inView: readonly WalletAccount[]) {
  const candidates = candidatesFor(inView, operation)
  if (!candidates.length) return toast(UNSUPPORTED)
  // What counts is how many wallets are in view, not how many qualify: with three in view and one
  // candidate the user still picks, so they see which wallet is meant. With one in view, the check
  // above guarantees that `candidates[0]` exists.
  const wallet = inView.length === 1 ? candidates[0] : await pickWallet(`${title} · 选择钱包`, candidates)
  if (wallet) await actions[operation](wallet)
}
