/*
 * Builds the table of ways to the screens for bills, payment applications, receipts,
 * reimbursements and wallets. It looks up sample records, derives shared queries and walk openings
 * from them, and returns a query or a walk for a screen. Some screens need data in a particular
 * state: one application is added to the store while the table is built, whereas approve and
 * applyAgain are steps that change the store only when their walk runs. In those walks the change
 * comes before the address, so the screen loads the changed data.
 */
import { FlowStatus } from '@/areas/bills/codes'
import { DAY } from '../../backend/clock'
import type { Store } from '../../backend/store'
import { take } from './look'
import { first, type Samples } from './samples'
import { at, type Ways } from './way'

/**
 * The lookups run in this call, so calling it on a store without a fitting record throws. It also
 * adds a record, so a second call on the same store adds another.
 */
export function moneyWays(store: Store, { contract, paidBill, openBill, approval }: Samples): Ways {
  // A flow still to be entered, because the walk to the settle screen confirms that entry.
  const flow = at('bill/billwater/detail', {
    id: first(store.billFlows, ({ status }) => status === FlowStatus.toEnter).id,
  })
  // The base for the payment walks: approve looks for its approval, and both added applications
  // are copies of it.
  const application = first(store.paymentApplications)
  const applied = at('paymentApply/detail', { id: application.id })
  // Finds the approval by the application's id and gives it status 9. The walks that use it tap
  // buttons on the application's page right afterwards, so it must run before that page opens.
  const approve = () =>
    Object.assign(
      first(store.approvals, ({ bizId }) => bizId === application.id),
      { status: 9 },
    )
  // An owner contract's bill that falls due more than 90 days from the store's present time. One
  // due in 91 days fits, one due in exactly 90 doesn't.
  const payable = first(store.bills, bill => bill.source === 'ownerContract' && bill.due > store.now() + 90 * DAY).id
  // Opens the transfer page and goes on to the choice of wallet. The walk to wallet/transfer
  // spreads these steps and continues from there.
  const transfer = [at('wallet/transferPre', { id: 'w-main' }), '指定钱包账户']
  // Called without an argument, this compares with undefined and so finds a payment that has no
  // outcome yet. With 'stranded' it finds one that ended that way.
  const payment = (how?: string) => ({ id: first(store.agentPayments, ({ outcome }) => outcome?.how === how).id })
  // Works like payment: claim() gives a claim nobody has decided on, claim('agreed') one that was
  // agreed to.
  const claim = (how?: string) => ({ id: first(store.claims, ({ decision }) => decision?.how === how).id })
  const wallet = { id: 'w-main' }
  const movement = { id: first(store.wallet.lines).id }
  // Adds a second application like the first, so that the merge screen has more than one to pay.
  // The id stands after the spread, or the copy would keep the old one.
  const applyAgain = () => store.paymentApplications.add({ ...application, id: store.newId() })
  // Added at once and not as a step, because the query for bill/confirmPayInfo needs its id and
  // bill id while the table is built. Payee and target wallet replace those of the copied
  // application.
  const toWallet = store.paymentApplications.add({
    ...application,
    id: store.newId(),
    payee: { name: '维修备用金' },
    toWalletId: 'w-petty',
  })
  // Plain steps are fixed strings by now. The code for wallet/acceptOk is read in a function
  // instead, since its message reaches the outbox only after an earlier step has asked for it.
  return {
    'bill/billDetail': { id: openBill },
    'bill/billDetailView': approval(37),
    'bill/editBill': { id: openBill },
    'bill/handleBill': { id: openBill },
    'bill/settleLine': [at('bill/handleBill', { id: openBill }), '[role=link]'],
    'bill/associatedPipeline': { id: openBill, totalMoney: 540_000 },
    'bill/billwater/detail': [flow],
    'bill/billwater/settle': [flow, '入账信息', '确认入账'],
    'bill/billItem': { id: store.bills.get(openBill)!.lines[0]!.id },
    'bill/billStatementDetail': { bizId: paidBill, billDetailId: store.bills.get(paidBill)!.lines[0]!.id },
    'bill/signRoom': { contractId: contract },
    'bill/followUp': { sourceId: openBill },
    'bill/searchInfo': [at('bill/searchInfo', { bizType: 1 }), '房源编号=文鼎苑'],
    'bill/houseListAddress': [at('bill/addBill'), '批量', '租客信息'],
    'bill/checkedHouse': [
      at('bill/addBill'),
      '批量',
      '租客信息',
      '[role=checkbox]',
      '[class*=footer] button:has-text("已选")',
    ],
    'bill/splitBill': { id: openBill },
    'bill/billConjunction': { id: openBill },
    'bill/saveBillConjunction': [at('bill/billConjunction', { id: openBill }), '全选', '下一步'],
    'bill/billConjunctionDetail': [at('bill/billConjunction', { id: openBill }), '.list-card'],
    'bill/confirmPayInfo': { billId: toWallet.billId, billBizId: toWallet.id, fromType: 'billDetail' },
    'bill/paymentInfo': [at('bill/handleBill', { id: payable }), '平台代付', '历史收款方', '.list-card', '下一步'],

    'paymentApply/detail': { id: application.id },
    'paymentApply/editAccount': [approve, applied, '修改收款人信息'],
    'paymentApply/batchOfflineProcess': [approve, applied, '线下已付'],
    'paymentApply/onlineProcess': [approve, applied, '线上代付'],
    'paymentApply/mergeProcess': [approve, applyAgain, applied, '线上代付', '继续付款'],
    'paymentApply/restartApply': { id: first(store.paymentApplications, ({ ended }) => ended).id },
    'paymentBill/billDetail': payment(),
    'paymentBill/payConfirm': [at('paymentBill/billDetail', payment()), '付款'],
    'paymentBill/changeCard': [at('paymentBill/billDetail', payment('stranded')), '重新绑卡'],
    'receipt/detail': { id: first(store.receipts).id },
    'receipt/confirmReceiptInfo': { id: first(store.receipts, ({ status }) => status === 1).id },
    'receipt/receiptResult': [
      at('receipt/confirmReceiptInfo', { id: first(store.receipts, ({ status }) => status === 1).id }),
      '确认开具',
    ],
    'reimbursement/reimbursementDetail': claim('completed'),
    'reimbursement/editReimbursement': { ...claim(), type: 1 },
    'reimbursement/addBill': claim('agreed'),

    'wallet/monthDetailList': [at('wallet/list'), '按月汇总', '.list-card'],
    'wallet/detail': movement,
    'wallet/otherInfo': [at('wallet/detail', movement), '编辑'],
    'wallet/openWalletConfirm': { ...wallet, phone: '13800000001' },
    'wallet/accountInfo': wallet,
    'wallet/modifyAlias': { ...wallet, accountName: '青禾公寓总账户' },
    'wallet/bindphone': wallet,
    'wallet/replace-phone': { ...wallet, ownerPhone: '13800000001' },
    'wallet/logout': wallet,
    'wallet/terminalList': wallet,
    'wallet/addTerminal': wallet,
    'wallet/bankCardList': wallet,
    'wallet/bankCardDetail': { id: first(store.wallet.cards).id, accountId: wallet.id },
    'wallet/addBankCard': wallet,
    'wallet/rechargePre': wallet,
    'wallet/alipay': [at('wallet/rechargePre', wallet), '请输入充值金额=100', '支付宝', '确认充值'],
    'wallet/withdrawPre': wallet,
    'wallet/withdraw': [at('wallet/withdrawPre', wallet), '可提现=100', '下一步'],
    'wallet/transferPre': wallet,
    'wallet/selectWallet': transfer,
    'wallet/transfer': [...transfer, '滨江门店', '可转账=100', '下一步'],
    'wallet/transferPreyee': { id: 'w-river' },
    'wallet/transferyee': [
      at('wallet/transferPreyee', { id: 'w-river' }),
      '请输入姓名=王一',
      '收款卡号=6222021234567890128',
      '请输入付款金额=100',
      '下一步',
    ],
    'wallet/acceptOk': [
      ...[at('wallet/withdrawPre', wallet), '可提现=100', '下一步', '获取验证码'],
      app => take(app, `请输入验证码=${/验证码 (\d{6})/.exec(store.outbox.at(-1)!.text)![1]}`),
      '确认信息并提现',
    ],
  }
}
