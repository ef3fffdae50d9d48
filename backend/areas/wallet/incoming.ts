/*
 * Brings outside money into wallets in two ways. A recharge is registered first as a running
 * transaction, and the cashier page then completes or abandons it. The collection page has no
 * transaction to start from: each payment made there is booked at once through receivePayment. One
 * function works out the recharge fee for the quote, the transaction's text and the cashier, so
 * the three agree.
 */
import { applyRecharge, getRechargeHandlingFee, type RechargeFee } from '@/areas/wallet/api/transactions'
import { BelongType, PayChannel, payChannelNames, RechargeMethod, TransactionStatus } from '@/areas/wallet/codes'
import { MOST_RECHARGE } from '@/areas/wallet/rules/amounts'
import { formatYuan, toFen, type Fen } from '@/core/money'
import { requireAmount } from '../../checks'
import { answer, fail } from '../../context'
import { outsidePage } from '../outside/pages'
import { walletFor } from './access'
import { abandon, begin, receivePayment } from './ledger'
import { complete, PAYMENT_LIFE } from './payments'
import { statusOf } from './state'

/** In ten-thousandths. The payer pays it on top, so it never passes through the wallet. */
const RECHARGE_RATE = 38

/**
 * Amounts are in fen and the fee is rounded to a whole one. For 10000 the fee is 38, the total
 * 10038 and the rate '0.38%'; for 100 the fee of 0.38 rounds to 0.
 */
function rechargeFee(amount: Fen): RechargeFee {
  const handlingFee = Math.round((amount * RECHARGE_RATE) / 10_000)
  return { onlinePayRate: `${RECHARGE_RATE / 100}%`, handlingFee, amountTotal: amount + handlingFee }
}

const cashier = outsidePage('walletRecharge', (store, { id }: { id: string }) => {
  const transaction = store.wallet.transactions.get(id)!
  // The transaction holds only what reaches the wallet, so the fee is worked out again for the
  // total that the payer sees.
  const { amountTotal, handlingFee } = rechargeFee(transaction.amount)
  return {
    title: `${payChannelNames[transaction.channel]}收银台`,
    amount: amountTotal,
    facts: [
      ['充值钱包', store.wallet.accounts.get(transaction.payeeId)!.alias],
      ['到账金额', formatYuan(transaction.amount)],
      ['手续费', formatYuan(handlingFee)],
    ],
    closed: statusOf(store, transaction) === TransactionStatus.running ? undefined : '订单已关闭',
    actions: {
      pay: {
        label: '确认支付',
        run() {
          complete(store, transaction)
          return '支付成功，请返回应用'
        },
      },
      cancel: {
        label: '取消支付',
        declines: true,
        // Abandon refuses a transaction that has already succeeded, so a late cancel can't undo a
        // payment.
        run() {
          abandon(transaction)
          return '已取消支付'
        },
      },
    },
  }
})

export const collectionPage = outsidePage('walletCollection', (store, { walletId }: { walletId: string }) => {
  // Reads the setting from the wallet, so turning the collection code off closes the page without
  // a new link.
  const { alias, tenantId, setting } = store.wallet.accounts.get(walletId)!
  return {
    title: `付款给${alias}`,
    fields: [
      { name: 'amount', label: '金额（元）', required: true },
      { name: 'name', label: '付款人' },
      { name: 'note', label: '备注' },
    ],
    isReusable: true,
    closed: setting.isEnableUniversalCollectionCode === 1 ? undefined : '收款码已停用',
    actions: {
      pay: {
        label: '确认支付',
        run({ amount = '', name, note }) {
          // Allows at most two decimals and no sign or bare point: '12' and '12.50' pass,
          // '12.505', '-1' and '.5' don't. It must run before toFen, which gets text typed by the
          // payer.
          if (!/^\d+(\.\d{1,2})?$/.test(amount)) fail('请输入正确的金额')
          const payment = { amount: requireAmount(toFen(amount), '金额'), party: name || '微信用户' }
          // Naming the wallet makes receivePayment skip the choice by department. No channel is
          // given, so it is booked as WeChat.
          receivePayment(store, {
            ...payment,
            tenantId,
            walletId,
            type: BelongType.scanPayment,
            summary: note || '扫码收款',
          })
          return '支付成功'
        },
      },
    },
  }
})

/** What each way of paying needs. The prepared order's id is the key of the cashier's page. */
function paymentInfo(method: RechargeMethod, link: string, appid: string): string {
  // The id is whatever follows the last slash of the link, so this depends on the link ending in
  // the page's key.
  const prepayid = link.split('/').at(-1)
  if (method === RechargeMethod.alipay) return link
  return JSON.stringify(
    method === RechargeMethod.wechatMiniProgram
      ? { appId: 'gh_local_cashier', path: `pages/pay/index?prepayid=${prepayid}` }
      : { appid, prepayid, partnerid: '', package: 'Sign=WXPay', noncestr: '', timestamp: '', sign: '' },
  )
}

export const incomingHandlers = [
  answer(getRechargeHandlingFee, ({ amount }) => rechargeFee(requireAmount(amount, '充值金额'))),

  answer(applyRecharge, ({ accountId, amount, paymentMethod, wxMaAppId }, context) => {
    const { store, me } = context
    const wallet = walletFor(context, accountId, 'recharge')
    // The declared type doesn't bind a request at run time. Checking here means that an unknown
    // method registers no transaction.
    if (!Object.values(RechargeMethod).includes(paymentMethod)) fail('请选择支付方式')
    // There is no payerId, so begin has no balance to check. The fee appears only in the detail
    // text: put into the fee field, it would be recorded as a charge on the transaction. No lines
    // are written yet, so an unpaid recharge stays out of the statements.
    const { id } = begin(store, {
      tenantId: wallet.tenantId,
      type: BelongType.recharge,
      payeeId: wallet.id,
      party: me.employee.name,
      amount: requireAmount(amount, '充值金额', { max: MOST_RECHARGE }),
      summary: '钱包充值',
      detail: `手续费${formatYuan(rechargeFee(amount).handlingFee)}由付款人另付`,
      channel: paymentMethod === RechargeMethod.alipay ? PayChannel.alipay : PayChannel.wechat,
      expires: store.now() + PAYMENT_LIFE,
    })
    // The same id serves the caller as the flow to follow and the cashier as the transaction to
    // pay.
    return { transactionFlowId: id, paymentInfo: paymentInfo(paymentMethod, cashier.link(store, { id }), wxMaAppId) }
  }),
]
