// Money for bills that goes through a wallet: at a terminal, by a collection code, or linked afterwards.
import { create as createCode } from 'qrcode'
import { getCollectionQr, type CustomCollection } from '@/areas/bills/api/payment'
import { relateBillWalletFlow, type HandlingResult } from '@/areas/bills/api/settlement'
import { FeeDirection, FlowStatus } from '@/areas/bills/codes'
import { signedSum } from '@/areas/bills/rules/amounts'
import { payMethodTag } from '@/areas/fees/rules/payment'
import { BelongType, PayChannel, TransactionStatus } from '@/areas/wallet/codes'
import { requireRight } from '../../checks'
import { today } from '../../clock'
import { answer, fail } from '../../context'
import type { Store } from '../../store'
import { departmentTree } from '../accounts/departments'
import { findRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { outsidePage, sitePage } from '../outside/pages'
import { walletFor } from '../wallet/access'
import { collectionPage } from '../wallet/incoming'
import { abandon, begin, linkLine, receivePayment, settle } from '../wallet/ledger'
import { PAYMENT_LIFE } from '../wallet/payments'
import { collectingWallet, statusOf, transactionOf } from '../wallet/state'
import {
  addBill,
  checkedParts,
  collectBill,
  methodByTag,
  settleLines,
  type NewLine,
  type Payment,
  type Settling,
} from './bills'
import { holdCoupons } from './coupons'
import { toLine } from './entering'
import { billToChange } from './changing'
import { findBill } from './guards'
import type { Bill } from './model'
import { paymentView, walletOfShop } from './payment'
import { payerOf, stateOf } from './state'

const platformMethod = methodByTag(payMethodTag.platform)

/** A shop without a terminal of its own uses the head office's. */
export const terminalWallet = (store: Store, bill: Bill) =>
  [walletOfShop(store, bill), collectingWallet(store, bill.tenantId, departmentTree(store, bill.tenantId).id)].find(
    wallet => wallet && store.wallet.terminals.by('wallet', wallet.id).length,
  )

interface TerminalPayment {
  transactionId: string
  /** The bill isn't held meanwhile: any change of it ends the payment, so that it is never settled twice. */
  billUpdateTime: number
  settlings: Settling[]
  payment: Payment
}

const terminal = outsidePage(
  'billTerminal',
  (store, { transactionId, billUpdateTime, settlings, payment }: TerminalPayment) => {
    const transaction = store.wallet.transactions.get(transactionId)!
    const bill = store.bills.get(transaction.billId)
    const isOpen = bill?.updateTime === billUpdateTime && statusOf(store, transaction) === TransactionStatus.running
    function pay() {
      holdCoupons(store, bill!, payment.couponIds)
      settleLines(store, settlings, { ...payment, time: store.now() })
      settle(store, transaction)
      return '支付成功'
    }
    function cancel() {
      abandon(transaction)
      return '已取消支付'
    }
    return {
      title: '智能POS收款',
      amount: transaction.amount,
      facts: [
        ['付款人', transaction.party ?? ''],
        ['账单', transaction.summary],
      ],
      closed: isOpen ? undefined : '订单已关闭',
      actions: { pay: { label: '确认支付', run: pay }, cancel: { label: '取消支付', declines: true, run: cancel } },
    }
  },
)

export function beginTerminalPayment(
  store: Store,
  bill: Bill,
  settlings: Settling[],
  payment: Payment,
): HandlingResult {
  const wallet = terminalWallet(store, bill) ?? fail('门店未绑定智能POS机')
  const amount = signedSum(
    checkedParts(store, settlings).map(part => ({ ...part, feeDirection: part.direction })),
    part => part.money,
  )
  if (amount <= 0) fail('POS收款金额须大于0')
  const { id } = begin(store, {
    tenantId: bill.tenantId,
    type: bill.source === 'house' ? BelongType.house : BelongType.tenant,
    payeeId: wallet.id,
    party: payerOf(store, bill).payerName,
    amount,
    summary: bill.name,
    channel: PayChannel.wechat,
    billId: bill.id,
    expires: store.now() + PAYMENT_LIFE,
  })
  const link = terminal.link(store, { transactionId: id, billUpdateTime: bill.updateTime, settlings, payment })
  return { transactionFlowId: id, posPayQrcodeContent: link }
}

type Custom = Omit<CustomCollection, 'feeSubjectId' | 'money'> & {
  tenantId: string
  walletId: string
  empId: string
  line: NewLine
}

/** Its bill is made when the money comes. */
const customCollection = outsidePage(
  'customCollection',
  (store, { tenantId, walletId, empId, houseId, renterName, renterPhone, line }: Custom) => {
    const { fullAddress } = placeOf(store, houseId)
    function pay() {
      const day = today(store)
      const { id: billId } = addBill(store, {
        tenantId,
        name: line.subjectName,
        source: 'house',
        sourceId: houseId,
        roomIds: [houseId],
        customerId: '',
        payer: { payerName: renterName, payerPhone: renterPhone },
        begin: day,
        end: day,
        due: day,
        empId,
        lines: [line],
      })
      collectBill(store, { billId, methodId: platformMethod, empId: '' })
      receivePayment(store, {
        tenantId,
        walletId,
        billId,
        type: BelongType.house,
        amount: line.money,
        party: renterName,
        summary: line.subjectName,
        detail: fullAddress,
      })
      return '支付成功'
    }
    return {
      title: line.subjectName,
      amount: line.money,
      facts: [
        ['付款人', renterName],
        ['房源', fullAddress],
      ],
      actions: { pay: { label: '确认支付', run: pay } },
    }
  },
)

sitePage<{ billId: string }>('/pages/mine/bill/detail', (store, { billId }) =>
  paymentView(store, store.bills.get(billId) ?? fail('账单不存在', 404)),
)
sitePage('/pages/mine/bill/index', () => ({ title: '我的账单', closed: '请在微信中登录租客小程序后查看' }))

function codePicture(text: string): string {
  const { size, data } = createCode(text, { errorCorrectionLevel: 'H' }).modules
  const dots = [...data]
    .map((isDark, index) => (isDark ? `M${index % size} ${Math.floor(index / size)}h1v1h-1z` : ''))
    .join('')
  const box = `viewBox="-2 -2 ${size + 4} ${size + 4}" width="936" height="936"`
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${box} shape-rendering="crispEdges" style="background:#fff"><path d="${dots}"/></svg>`
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
}

export const onlineHandlers = [
  answer(getCollectionQr, ({ type, walletAccountId, customCollection: custom }, context) => {
    const { store, me } = context
    const { id: walletId, tenantId, setting } = walletFor(context, walletAccountId)
    if (type === 1) {
      if (setting.isEnableUniversalCollectionCode !== 1) fail('该钱包未开通收款码')
      return { qrUrl: codePicture(collectionPage.link(store, { walletId })) }
    }
    requireRight(context, 'mk_finance_bill_scskewm')
    const { houseId, feeSubjectId, renterName, renterPhone = '', money } = custom ?? fail('请填写收款信息')
    const line = toLine({ feeSubjectId, feeDirection: FeeDirection.receive, originalMoney: money })
    const about = { tenantId, walletId, empId: me.employee.empId, houseId: findRoom(context, houseId).id }
    return { qrUrl: customCollection.link(store, { ...about, renterName, renterPhone, line }) }
  }),

  /** The amount and the time are the wallet's, whatever was sent. */
  answer(relateBillWalletFlow, ({ billId, walletFlowId }, context) => {
    const { store, me } = context
    const { outstanding } = stateOf(store, findBill(context, billId))
    const bill = billToChange(context, billId, 'handle', outstanding < 0 ? { by: 'mk_finance_bill_fk' } : {})
    const line = linkLine(store, bill.tenantId, walletFlowId, billId)
    const { amount: money, completedTime: time } = transactionOf(store, line)
    if (line.change < 0 !== outstanding < 0) fail('流水的收支方向与账单不一致')
    if (money > Math.abs(outstanding)) fail('流水金额大于账单未结金额，不可关联')
    collectBill(store, {
      billId,
      money,
      time,
      walletFlowId,
      methodId: platformMethod,
      empId: me.employee.empId,
      status: FlowStatus.toEnter,
    })
  }),
]
