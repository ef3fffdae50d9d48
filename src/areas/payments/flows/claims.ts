// What is done with expense claims, alone or together. The caller reads them anew afterwards.
import { reactive } from 'vue'
import { openResubmission } from '@/areas/approvals/flows/resubmission'
import { isRefused, isSubmitter, type Audited } from '@/areas/approvals/rules/audit'
import { billOwner, billSimpleList, type BillEntry } from '@/areas/bills/api/bills'
import { BillStatus } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { lazy } from '@/components/common/lazy'
import { askDecision } from '@/components/configured/useDecision'
import { askReason, confirm, openPopup } from '@/components/overlay/dialogs'
import { update } from '@/core/copy'
import { toast, withLoading } from '@/core/feedback'
import { formatMoney, type Fen } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import {
  batchInvalidReimbursement,
  batchOperateReimbursement,
  deleteReimbursement,
  getReimbursementAuditView,
  invalidReimbursement,
  operateReimbursement,
  summariseReimbursements,
  type ClaimOperation,
  type ClaimRecord,
} from '../api/claims'
import { ClaimVerdict } from '../codes'
import {
  awaitsVerdict,
  batchVoidRefusal,
  claimedMoney,
  paysClaimsAtOnce,
  type ClaimOperationType,
} from '../rules/claims'
import { deciding, sending } from './sending'

const AgreePopup = lazy(() => import('../components/AgreePopup.vue'))

const VOID_TIPS = '请在作废后核对由报销生成的账单和付款流水'

/** One claim or several, as a verdict on them needs them. */
interface Decided {
  /**
   * One id, or several joined with commas.
   */
  ids: string
  about: { subject: string; money: Fen }
  deptId?: string
  /**
   * Only the batch uses `paysAtOnce`; for a single claim the argument is dropped.
   */
  send(operation: ClaimOperation, paysAtOnce?: boolean): Promise<Envelope>
  /** They no longer stand as they did. */
  isDecided(): Promise<boolean>
}

/** It stands otherwise than the user has seen it. */
async function hasMoved({ id, status }: ClaimRecord): Promise<boolean> {
  // Where this read brings no data the answer is false, so a failed check is never taken for a
  // verdict that has arrived.
  const present = (await okReply(getReimbursementAuditView({ id }, { silent: true })))?.data
  return !!present && present.status !== status
}

const subjectOf = ({ applyEmpName, applyPhone }: ClaimRecord) => `${applyEmpName}-${applyPhone}`

/**
 * Its `about` is a plain object, unlike the reactive one of a batch: a single claim can't be
 * decided in part, so subject and money stay as they are.
 */
const alone = (claim: ClaimRecord): Decided => ({
  ids: claim.id,
  about: { subject: subjectOf(claim), money: claimedMoney(claim) },
  deptId: claim.applyDeptId,
  // `id` comes after the spread, so nothing in the operation can replace it.
  send: operation => operateReimbursement({ ...operation, id: claim.id }),
  isDecided: () => hasMoved(claim),
})

const verdicts = {
  async agree({ ids, about, send, isDecided, deptId }: Decided) {
    // Asked before the popup opens, and the one answer goes both to the popup and to `send`, so
    // what is shown and what is sent can't differ.
    const paysAtOnce = await withLoading(askDecision(paysClaimsAtOnce, deptId))
    return openPopup(AgreePopup, {
      ...{ ids, about, paysAtOnce },
      send: deciding((operation: ClaimOperation) => send(operation, paysAtOnce), isDecided),
    })
  },
  refuse: ({ ids, about, send, isDecided }: Decided) =>
    askReason({
      title: '拒绝报销',
      danger: '拒绝',
      recordId: ids,
      // A function and not a finished text: in a batch `about` may change after a first attempt,
      // and the tips have to be worked out from the new values.
      tips: () => `${about.subject}，报销合计: ${formatMoney(about.money, { unit: true })}`,
      input: { label: '拒绝原因', placeholder: '请输入', required: '请输入拒绝理由', maxlength: 100 },
      submit: deciding(operationComment => send({ operationResult: ClaimVerdict.refuse, operationComment }), isDecided),
    }),
}

/** What its bills leave of a claim, as far as the gateway tells them. What is void doesn't count. */
async function restOfClaim(claim: ClaimRecord, takenBy: (bill: BillEntry) => Fen): Promise<Fen | undefined> {
  const { id } = claim
  const query = { bizType: billOwner.tenantContract, id, reimbursementId: id, current: 1, size: 100 }
  const reply = await withLoading(okReply(billSimpleList(query, { silent: true })))
  // Stays undefined where no reply came, which is kept apart from an empty list: without bills the
  // whole claimed amount is left.
  const bills = reply?.data?.records.filter(({ billStatus }) => billStatus !== BillStatus.void)
  // Bill amounts may be negative, so their size counts. With 8800 claimed and one bill of -4400,
  // 4400 is left.
  return bills && claimedMoney(claim) - sumOf(bills, bill => Math.abs(takenBy(bill)))
}

/** No more is billed than was claimed. */
export async function addClaimBill(claim: ClaimRecord) {
  const most = await restOfClaim(claim, bill => bill.totalMoney)
  // Only a known rest of 0 or less stops here. An unknown one goes on to the form as an undefined
  // `most`.
  if (most !== undefined && most <= 0) return toast('报销金额已全部生成账单')
  return open('pages/reimbursement/addBill', { id: claim.id, most })
}

/** Of the claims, those that wait for a verdict get it. */
export async function decideClaims(claims: readonly ClaimRecord[], verdict: keyof typeof verdicts) {
  const word = verdict === 'agree' ? '同意' : '拒绝'
  const nothingToDo = () => toast(`暂无可${word}报销的数据`)
  if (!claims.length) return toast('至少选择一条记录')
  // One waiting claim is enough to go on, as the summary names those that the verdict is for. This
  // check and the one before it save a request.
  if (!claims.some(awaitsVerdict)) return nothingToDo()
  const summarise = async (idList: string[]) => (await okReply(summariseReimbursements({ idList })))?.data
  const summary = await withLoading(summarise(claims.map(({ id }) => id)))
  if (!summary) return
  const { isOperate, idList, reimbursementMoney: money } = summary
  if (!isOperate) return toast(`未配置${word}报销权限`)
  if (!idList.length) return nothingToDo()
  // Reactive because `areAllDecided` changes it while the popup or the question that shows it is
  // still open.
  const about = reactive({ subject: `已选择${idList.length}条报销数据`, money })
  /** Without a reply, only some may have got it. It is sent again for the others alone. */
  let left = idList
  // Asks what is left of the claims last sent. After a, b and c, an answer of b and c gives a
  // count of 1: `left` shrinks to these two, the texts follow, and false keeps the verdict open
  // for another attempt. An empty answer means that all are decided. With a count of 0 nothing has
  // changed, so there is no message.
  async function areAllDecided(): Promise<boolean> {
    const present = await summarise(left)
    if (!present) return false
    const count = left.length - present.idList.length
    // Has to follow the count, which compares the old list with the new one.
    left = present.idList
    if (!count || !left.length) return !left.length
    update(about, { subject: `还有${left.length}条报销数据`, money: present.reimbursementMoney })
    toast(`其中${count}条已处理，还有${left.length}条待处理，合计${formatMoney(about.money, { unit: true })}`)
    return false
  }
  return verdicts[verdict]({
    ids: idList.join(),
    about,
    deptId: claims.find(({ id }) => id === idList[0])?.applyDeptId,
    // `left` is read at the time of sending, so a second attempt carries the shortened list.
    // `isAutoPayment` becomes 1 or 0 only where the operation has `isOccur` set; otherwise that
    // falsy value is passed on.
    send: (operation, paysAtOnce) =>
      batchOperateReimbursement({ ...operation, idList: left, isAutoPayment: operation.isOccur && Number(paysAtOnce) }),
    isDecided: areAllDecided,
  })
}

/**
 * Goes through `sending` and not `deciding`: success is told from the reply alone, without reading
 * the claims again. A refusal is a text, shown in place of the question.
 */
export async function voidClaims(claims: readonly ClaimRecord[]) {
  const refusal = batchVoidRefusal(claims)
  if (refusal) return toast(refusal)
  const submit = sending(() => batchInvalidReimbursement({ idList: claims.map(({ id }) => id) }))
  return confirm({ title: `确定作废这${claims.length}条报销吗？`, tips: VOID_TIPS, danger: '作废', submit })
}

/**
 * The `Record` type makes the compiler ask for an action for each operation type.
 */
export const claimActions: Record<ClaimOperationType, (claim: ClaimRecord & Audited) => Promise<unknown>> = {
  agree: claim => verdicts.agree(alone(claim)),
  refuse: claim => verdicts.refuse(alone(claim)),
  async complete(claim) {
    const { ids, about, send, isDecided } = alone(claim)
    // Here only the part of a bill that has occurred counts as taken. A total of -4400 with -1400
    // not occurred takes 3000, so 8800 claimed leaves 5800.
    const unpaid = await restOfClaim(claim, bill => bill.totalMoney - bill.notOccurredMoney)
    return openPopup(AgreePopup, { ids, about, unpaid, completes: true, send: deciding(send, isDecided) })
  },
  reapply(claim) {
    // The approval's id is passed on only if the claim was refused and the user submitted it. In
    // other cases it is undefined, and the callback that opens the edit form is handed over either
    // way.
    const refused = isRefused(claim) && isSubmitter(claim) ? claim.auditInstanceId : undefined
    return openResubmission(refused, () =>
      open('pages/reimbursement/addReimbursement', { type: 'editIndex', id: claim.id }),
    )
  },
  void: claim =>
    confirm({
      title: `确定作废「${subjectOf(claim)}」的报销吗？`,
      tips: VOID_TIPS,
      danger: '作废',
      submit: sending(() => invalidReimbursement({ id: claim.id })),
    }),
  delete: claim =>
    confirm({
      title: `确定删除「${subjectOf(claim)}」的报销吗？`,
      tips: '删除后将不可恢复',
      danger: '删除',
      submit: sending(() => deleteReimbursement({ id: claim.id }), '删除成功'),
    }),
}
