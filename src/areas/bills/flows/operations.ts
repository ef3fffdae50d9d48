// What is done with a bill or a flow, wherever it is shown. The caller reads the record anew afterwards.
import { placeOfHouse } from '@/areas/houses/flows/houseDetail'
import { lazy } from '@/components/common/lazy'
import { askReason, confirm, notice, openPopup, type MessageOptions } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { jumpToPlace, open, placeAt, type Place } from '@/core/navigation'
import { isOk, okReply, type Envelope } from '@/core/request'
import type { BillEntry, BillRecord } from '../api/bills'
import { deleteBillFlow, getBillFlowEarnestUse, voidBillFlow } from '../api/flows'
import {
  billLabelList,
  checkBillVoid,
  deleteBill,
  lockBills,
  markBadDebt,
  recoverBill,
  saveBillLabels,
  voidBill,
} from '../api/operations'
import { BillParty, MOST_LABELS, TargetSearch } from '../codes'
import { applicationOf, type BillOperation } from '../rules/billOperations'
import { periodRefusal } from '../rules/period'
import { isHeldNow } from './held'
import { showPayCode } from './payCode'
import { chooseReceiptLines } from './receipts'

const UrgePopup = lazy(() => import('../components/UrgePopup.vue'))
const PeriodPopup = lazy(() => import('../components/PeriodPopup.vue'))
const LabelPopup = lazy(() => import('@/components/form/LabelPopup.vue'))

const EARNEST_USED = '已被签约抵扣，不可作废'
const VOID_AWAITED = '作废申请已提交，审批通过后将自动作废'

/** The work behind a dialog's button: it sends, and says how it went. */
const sending =
  (send: (text: string) => Promise<Envelope<{ auditFlag: number } | void>>, done: string): MessageOptions['submit'] =>
  async text => {
    // Without a good reply nothing is toasted here and the result is false. An `auditFlag` of 1
    // means that the request went through but awaits approval, so `VOID_AWAITED` takes the place
    // of `done`.
    const reply = await okReply(send(text))
    if (reply) toast(reply.data?.auditFlag === 1 ? VOID_AWAITED : done)
    return !!reply
  }

/**
 * The shape that voiding a bill and voiding a flow share, which lets `askToVoid` serve both.
 */
type Voiding = (query: { id: string; invalidReason: string }) => ReturnType<typeof voidBill>

const askToVoid = (title: string, tips: string, send: Voiding, id: string) =>
  askReason({
    title,
    tips,
    danger: '作废',
    recordId: id,
    input: { placeholder: '请输入作废原因' },
    submit: sending(invalidReason => send({ id, invalidReason }), '作废成功'),
  })

/** The reply may not tell whether the voiding waits for approval; the bill itself then does. */
const voidAndLook: Voiding = async query => {
  const reply = await voidBill(query)
  // A failed reply is passed on without reading the bill. If the bill is held after a good one,
  // `auditFlag` 1 is put into the data, which makes `sending` announce the pending approval
  // instead of 作废成功. When the bill can't be read, the reply stays as it came.
  return isOk(reply) && (await isHeldNow(query.id)) ? { ...reply, data: { auditFlag: 1 } } : reply
}

/**
 * Empty parts are dropped before joining, so a payer without a phone shows as the name alone, with
 * no trailing separator.
 */
export const payerText = ({ payerName, payerPhone }: BillEntry, between = '-') =>
  [payerName, payerPhone].filter(Boolean).join(between)

/** True once the payers have been told. */
export const urgePayers = (billIdList: string[], names: readonly string[]) =>
  openPopup(UrgePopup, { billIdList, names })

function toggleLock(bill: BillRecord) {
  // The state to be reached, not the present one: a locked bill gives 0, an unlocked one 1.
  const lockType = bill.isLock ? 0 : 1
  const title = `确定要${lockType ? '锁定' : '解锁'}「${payerText(bill, ' - ')}」的账单吗？`
  // Both dialogs below share this handler. Unlocking sends an empty reason, whatever text the
  // dialog passes.
  const submit = sending(
    reason => lockBills({ billIdList: [bill.id], lockType, lockReason: lockType ? reason : '' }),
    '操作成功!',
  )
  if (!lockType) return confirm({ title, tips: '解锁后，此账单恢复其原有所有操作。', position: 'bottom', submit })
  return askReason({
    title,
    tips: '锁定后，此账单不支持任何操作，请谨慎操作。',
    position: 'bottom',
    input: {
      label: '锁定原因(最多可输入100字）',
      placeholder: '请输入锁定原因',
      required: '请输入锁定原因!',
      maxlength: 100,
    },
    submit,
  })
}

/**
 * `bizType` takes a `TargetSearch` code here, not a `BillParty`: a house is 4 in the first and 1
 * in the second.
 */
const relating = (bizType: number) => (bill: BillRecord) =>
  open('pages/bill/searchInfo', { bizType, id: bill.id, houseOnOff: 1 })

/**
 * The `Record` type makes the compiler demand an entry for every `BillOperation`. What the entries
 * return differs, and `void` resolves to nothing even after success, so a caller can't read the
 * outcome from the result.
 */
export const billActions: Record<BillOperation, (bill: BillRecord) => unknown> = {
  handle: ({ id }) => open('pages/bill/handleBill', { id }),
  // `freeType` follows the sign of the open amount: -5_000 gives 2, while 5_000 gives 1.
  waive: ({ id, notOccurredMoney }) => open('pages/bill/handleBill', { id, freeType: notOccurredMoney < 0 ? 2 : 1 }),
  apply: ({ id }) => open('pages/bill/applyToPay', { id }),
  application(bill) {
    // A bill without an application gets a toast, since there is no id to open the page with.
    const id = applicationOf(bill)
    return id ? open('pages/paymentApply/detail', { id }) : toast('该账单没有付款申请单')
  },
  payCode: showPayCode,
  // The sharing code is imported when it is first used, not along with this module.
  share: async bill => (await import('./share')).shareBill(bill),
  dun: bill => urgePayers([bill.id], [payerText(bill)]),
  edit: ({ id }) => open('pages/bill/editBill', { id }),
  resubmit: ({ id }) => open('pages/bill/editBill', { id, editType: 'resubmit' }),
  split: ({ id }) => open('pages/bill/splitBill', { id }),
  combine: ({ id }) => open('pages/bill/billConjunction', { id }),
  relateHouse: relating(TargetSearch.house),
  relateTenant: relating(TargetSearch.tenant),
  relateOwner: relating(TargetSearch.owner),
  receipt: ({ id }) => chooseReceiptLines(id),
  lock: toggleLock,
  async void({ id, occurredMoney, exemptMoney }) {
    // Either amount being other than zero is enough for the hint about existing flows.
    const tips = occurredMoney || exemptMoney ? '该账单已有收付流水，作废后请核对流水' : '作废后不再计入应收、应付'
    // The check has to succeed before a reason is asked for; otherwise no dialog opens.
    if (await withLoading(okReply(checkBillVoid({ id })))) await askToVoid('确定作废该账单吗？', tips, voidAndLook, id)
  },
  badDebt: ({ id }) =>
    askReason({
      title: '确定标记为坏账吗？',
      tips: '标记后不再计入待收、待付，可随时复原',
      input: { placeholder: '请输入坏账原因' },
      submit: sending(badDebtReason => markBadDebt({ id, badDebtReason }), '账单转移成功'),
    }),
  recover: ({ id }) =>
    confirm({
      title: '确定复原该账单吗？',
      tips: '复原后可继续收付款',
      submit: sending(() => recoverBill({ id }), '复原成功'),
    }),
  delete: ({ id }) =>
    confirm({
      title: '确定删除该账单吗？',
      tips: '删除后将不可恢复',
      danger: '删除',
      submit: sending(() => deleteBill({ id }), '删除成功'),
    }),
}

/**
 * A bill that the rules refuse gets a notice with the reason, and the popup isn't opened.
 */
export function changePeriod(bill: BillRecord) {
  const refusal = periodRefusal(bill)
  return refusal ? notice({ icon: 'warning', title: refusal }) : openPopup(PeriodPopup, { bill })
}

export async function changeLabels({ id: billId, labelList: labels }: BillRecord): Promise<boolean> {
  // The popup works with label names alone. A failed request gives undefined, which differs from
  // an empty list.
  const ask = async () => (await okReply(billLabelList()))?.data?.map(({ name }) => name)
  const save = async (labelList: string[]) => !!(await okReply(saveBillLabels({ billId, labelList })))
  const limit = { max: MOST_LABELS, tooMany: '最多打10个标签哦' }
  // The popup does the saving through `save`; a result that isn't truthy ends as false here,
  // without the toast.
  const saved = await openPopup(LabelPopup, { title: '账单标签', labels, ask, save, ...limit })
  if (saved) toast('添加成功')
  return !!saved
}

export async function voidFlow(id: string): Promise<void> {
  // `isUsedEarnest` is typed beside `data` in the envelope, not inside it, and may be a number or
  // a string.
  const use: (Envelope & { isUsedEarnest?: number | string }) | undefined = await withLoading(
    okReply(getBillFlowEarnestUse({ id })),
  )
  // `Number` lets 1 and '1' count alike. Without a reply neither branch runs, so a flow can't be
  // voided while it is unknown whether its deposit was used.
  if (Number(use?.isUsedEarnest) === 1) toast(EARNEST_USED)
  else if (use) await askToVoid('确定作废该流水吗？', '作废后，对应费用将恢复为未结算', voidBillFlow, id)
}

export const deleteFlow = (id: string) =>
  confirm({
    title: '确定删除该流水吗？',
    tips: '删除后将不可恢复',
    danger: '删除',
    submit: sending(() => deleteBillFlow({ id }), '删除成功！'),
  })

/**
 * Both the id and the type of the house are needed to find its screen; if either is missing there
 * is no place to go.
 */
export const housePlace = ({ jumpHouseId, houseType }: Pick<BillEntry, 'jumpHouseId' | 'houseType'>) =>
  jumpHouseId && houseType ? placeOfHouse(jumpHouseId, houseType) : undefined

/** The record that a bill belongs to, where that has a screen. */
export function sourcePlace({ bizType, bizId: id, houseBookId, reimbursementId }: BillRecord): Place | undefined {
  // The order decides: a tenant's bill that carries a `houseBookId` leads to the reservation, not
  // to the contract, and a reimbursement goes before both.
  if (reimbursementId) return placeAt('pages/reimbursement/reimbursementDetail', { id: reimbursementId })
  if (houseBookId) return placeAt('pages/reserve/detail', { id: houseBookId })
  if (!id) return undefined
  if (bizType === BillParty.tenant) return placeAt('pages/contract/tenant/detail', { id })
  if (bizType === BillParty.owner) return placeAt('pages/ownerContract/detail', { id })
  // Parties other than tenant, owner and check-in give undefined.
  return bizType === BillParty.checkIn ? placeAt('pages/checkin/detail', { id }) : undefined
}

/**
 * Takes the result of `housePlace` or `sourcePlace` as it is: undefined leads nowhere.
 */
export const follow = (place: Place | undefined) => place && jumpToPlace(place)
