/*
 * Holds the rules of a reimbursement claim: which operations its state and approval allow, and
 * what its form asks, shows and sends. The state tests feed the menu entries, and those are put
 * together twice, once for the claim's detail and once for the place where the approval shows its
 * own buttons. The second half serves the form: field settings decide which payee fields are
 * required, a layout carries the payee's texts and checks, and small converters turn stored
 * records into form values and form values into what is sent. Everything here is computed from its
 * arguments.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import {
  leadingApprovalEntries,
  isFree,
  isRefused,
  isSubmitter,
  isUnderApproval,
  type ApprovalOperation,
} from '@/areas/approvals/rules/audit'
import { BillParty, partyNames } from '@/areas/bills/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { payerLayout } from '@/areas/bills/rules/payee'
import { CertificateKind } from '@/areas/people/codes'
import { certificateKinds } from '@/areas/people/rules/options'
import type { PayeeField, PayeeLayout } from '@/areas/people/rules/payee'
import { pick } from '@/core/copy'
import { decision, ifOn } from '@/core/decision'
import { isRequired, type FieldSetting } from '@/core/fieldConfig'
import { isIdCardNo } from '@/core/identity'
import type { HeldMarks } from '@/core/marks'
import type { Fen } from '@/core/money'
import { buildMenu, isOneOf, type MenuEntry, type OperationItem } from '@/core/menu'
import type { ClaimParties, ClaimRecord, Expense, SentExpense } from '../api/claims'
import { ClaimStatus } from '../codes'

/**
 * Only the two states are needed, so a partial record will do; a rule that reads another field has
 * to cope with its absence.
 */
export type Claim = Pick<ClaimRecord, 'status' | 'auditStatus'> & Partial<ClaimRecord>
export type ClaimOperationType = 'agree' | 'refuse' | 'complete' | 'reapply' | 'void' | 'delete'

const { pending, processing, completed, refused } = ClaimStatus
const { none, running, rejected, withdrawn, passed } = AuditStatus

export const awaitsVerdict = (claim: Claim) => claim.status === pending && isFree(claim)
/**
 * A claim whose approval is still running can't be voided, though its own status would permit it.
 */
const isVoidable = (claim: Claim) => claim.status !== ClaimStatus.void && !isUnderApproval(claim)

/** For each state of a claim, those of its approval in which it can be made again. */
const repeatable: Partial<Record<ClaimStatus, AuditStatus[]>> = {
  [pending]: [withdrawn],
  [refused]: [none, rejected, passed],
  [ClaimStatus.void]: [running, rejected, passed],
}

/**
 * A line without an amount counts as 0 instead of spoiling the sum.
 */
export const claimedMoney = ({ feeInfoList }: Pick<ClaimRecord, 'feeInfoList'>): Fen =>
  sumOf(feeInfoList, line => line.originalMoney ?? 0)

export const isBillable = (claim: Claim) => isFree(claim) && isOneOf(claim.status, pending, processing, completed)

/**
 * A missing approval state counts as `none`. So a refused claim that never had an approval can be
 * made again, while a void one can't by this table; a status without a row gives false.
 */
const isRepeatable = ({ status, auditStatus }: Claim) => !!repeatable[status]?.includes(auditStatus || none)
/** Its approval was withdrawn before anybody had decided: it may be made again without a right of its own. */
export const isWithdrawn = ({ status, auditStatus }: Claim) => status === pending && auditStatus === withdrawn

type Entry = MenuEntry<Claim, ClaimOperationType>

/**
 * Base for the other entries that make a claim anew: they spread it and keep its type, and with it
 * the handler, while changing name, marks or condition.
 */
const reapply: Entry = {
  type: 'reapply',
  name: '重新申请报销',
  icon: 'refresh-cw',
  sort: 13,
  marks: ['mk_fin_reimbursement_cxsqbx'],
  when: isRepeatable,
}
/** Whoever submitted it takes up what its approval has refused, also where the claim was voided since. */
const resubmit: Entry = {
  ...reapply,
  name: '重新提交',
  // Excluding `isRepeatable` keeps this from standing next to `reapply` in the detail, as both
  // share type and sort. A void claim with a withdrawn approval is such a case: the table has no
  // `withdrawn` for void, so its submitter gets this entry.
  when: claim => claim.status in repeatable && !isRepeatable(claim) && isRefused(claim) && isSubmitter(claim),
}
const complete: Entry = {
  type: 'complete',
  name: '完成报销',
  icon: 'circle-check-big',
  sort: 14,
  marks: ['mk_fin_reimbursement_wcbx'],
  when: claim => claim.status === processing && isFree(claim),
}
const voiding: Entry = {
  type: 'void',
  name: '作废',
  icon: 'ban',
  sort: 15,
  marks: ['mk_fin_reimbursement_zf'],
  when: isVoidable,
}
const remove: Entry = {
  type: 'delete',
  name: '删除',
  icon: 'trash-2',
  sort: 16,
  marks: ['mk_fin_reimbursement_sc'],
  // Deleting takes two steps: a claim has to be voided before it can be removed.
  when: claim => claim.status === ClaimStatus.void,
}

const ofDetail: Entry[] = [
  {
    type: 'agree',
    name: '同意报销',
    icon: 'circle-check',
    sort: 11,
    marks: ['mk_fin_reimbursement_tybx'],
    when: awaitsVerdict,
  },
  {
    type: 'refuse',
    name: '拒绝报销',
    icon: 'circle-x',
    sort: 12,
    marks: ['mk_fin_reimbursement_jjbx'],
    when: awaitsVerdict,
  },
  reapply,
  resubmit,
  complete,
  voiding,
  remove,
]

export function claimOperations(
  claim: Claim,
  marks: HeldMarks,
): OperationItem<ClaimOperationType | ApprovalOperation>[] {
  // A deleted claim offers nothing, not even the buttons of its approval.
  if (claim.isDelete === 1) return []
  // Once the claim has left pending, its approval has nothing more to decide, so those entries are
  // asked for in that state alone.
  const deciding = claim.status === pending ? buildMenu(leadingApprovalEntries, claim, marks) : []
  return [...deciding, ...buildMenu(ofDetail, claim, marks)]
}

/**
 * Differs from the detail in how a claim is made again. The first entry drops the marks, so a
 * withdrawn claim can be repeated by everybody; the second still needs the right.
 */
const besideApproval: Entry[] = [
  { ...reapply, marks: undefined, when: isWithdrawn },
  {
    ...reapply,
    // Pending is left to the entry above, or a withdrawn claim would show the button twice. A void
    // claim that is free counts here too: with status 5 and approval 0 it can be made again, which
    // the detail doesn't offer.
    when: claim =>
      claim.status !== pending && (isRepeatable(claim) || (claim.status === ClaimStatus.void && isFree(claim))),
  },
  resubmit,
  complete,
  voiding,
  remove,
]

/** What follows the approval's own buttons. Agreeing and refusing are left to the claim's detail. */
export const claimOperationsBesideApproval = (claim: Claim, marks: HeldMarks) =>
  awaitsVerdict(claim) || isUnderApproval(claim) ? [] : buildMenu(besideApproval, claim, marks)

/** Why the claims can't be voided together. */
export function batchVoidRefusal(claims: readonly Claim[]): string | undefined {
  if (!claims.length) return '请勾选数据'
  // Has to come before the next check: `isVoidable` also fails under approval, and such a claim
  // would then be reported as already voided.
  if (claims.some(isUnderApproval)) return '审批中数据不支持批量作废'
  return claims.every(isVoidable) ? undefined : '已作废的数据无法重复作废'
}

/** The bill of an agreed claim is applied for at once. */
export const paysClaimsAtOnce = decision('FINANCE', 'FINANCE_BILL', 'FINANCE_REIMBURSEMENT_BILL_AUTO_PAYMENT', ifOn)

// The form

export const CLAIM_MODULE = 'finance.reimbursement'
export const CLAIM_NUMBER = 'BILL_REIMBURSEMENT_NO'

/**
 * The order of the ids is the order of the choices.
 */
export const costBearers = [BillParty.project, BillParty.house, BillParty.employee, BillParty.other].map(id => ({
  id,
  name: partyNames[id],
}))

const required: FieldSetting = { required: 1 }
const optional: FieldSetting = { required: 0 }

/**
 * The settings that hold until others are given. The casts widen the types, as without them
 * `dimension` would accept no other party than the project.
 */
export const claimFieldDefaults = {
  dimension: { default: BillParty.employee as BillParty },
  reimbursementVoucher: required,
  costDescription: optional,
  remark: optional,
  voucher: optional,
  receivePaymentName: required,
  receivePaymentPhone: optional,
  receivePaymentIdType: { required: 0, default: CertificateKind.identityCard, unEditable: 0 } as FieldSetting<number>,
  receivePaymentIdNo: optional,
  receivePaymentNoType: required,
  receivePaymentNo: required,
  reimbursementNo: optional,
}
export type ClaimFields = typeof claimFieldDefaults

/**
 * Translates the claim's field names into those of the payee form. The order of the pairs is kept
 * in the result; the defaults above yield name, accountType and accountNo.
 */
export function requiredOfPayee(fields: ClaimFields): PayeeField[] {
  const settings: [PayeeField, FieldSetting][] = [
    ['name', fields.receivePaymentName],
    ['phone', fields.receivePaymentPhone],
    ['idNo', fields.receivePaymentIdNo],
    ['accountType', fields.receivePaymentNoType],
    ['accountNo', fields.receivePaymentNo],
  ]
  return settings.flatMap(([field, setting]) => (isRequired(setting) ? [field] : []))
}

/**
 * Starts from the payer's layout and overrides two labels; the spread must come first, or the
 * payer's own words would win.
 */
export const claimPayeeLayout: PayeeLayout = {
  keys: payerLayout.keys,
  idTypes: certificateKinds,
  labels: { ...payerLayout.labels, phone: '手机号', branch: '所属支行' },
  scansName: true,
  unknownCard: '银行卡号输入错误',
  emptyNo: '请输入证件号',
  messages: {
    name: '请输入姓名',
    phone: '请选择手机号！',
    badPhone: '手机号码输入错误!',
    idNo: '请输入身份证号',
    accountType: '请选择账号类型',
    accountNo: '请输入账号',
    bank: '请输入所属银行',
    branch: '请输入所属支行',
  },
  checks: {
    // One that came masked is the one on record.
    idNo: ({ idType, idNo }) =>
      idNo && !idNo.includes('*') && idType === CertificateKind.identityCard && !isIdCardNo(idNo)
        ? '请输入正确身份证号'
        : undefined,
  },
}

/**
 * Drops an empty part together with its slash, so a project without a city reads as its bare name.
 */
export const projectText = ({ cityName, projectName }: Partial<ClaimRecord>) =>
  [cityName, projectName].filter(Boolean).join('/')

/** What the cost is booked on, while nothing is chosen: left out of a claim made anew, the former would stay. */
export const noObject = {
  ...{ projectId: '', projectName: '', bizId: '', maintainerId: '' },
  ...{ houseId: '', housePid: '', houseAlias: '', fullAddress: '' },
}

/**
 * Built on the keys of `noObject`, so that what is cleared and what is copied can't drift apart.
 * `Object.keys` returns plain strings, hence the cast.
 */
export const partyFields = [
  ...Object.keys(noObject),
  'bizType',
  'applyDeptId',
  'applyDeptName',
  'applyId',
  'applyEmpName',
] as (keyof ClaimParties)[]

/** What the forms take over from a stored claim. */
export const partiesOf = (claim: ClaimRecord): ClaimParties => ({
  ...pick(claim, partyFields),
  projectName: projectText(claim),
})

/** An expense without a period of its own lies on its day. */
export const withPeriod = (expense: Expense): Expense =>
  expense.beginTime ? expense : { ...expense, beginTime: expense.expendTime, endTime: expense.expendTime }

/**
 * Takes `fileList` out of the rest, so just the ids of the files are sent and not their records.
 */
export const toSentExpense = ({ fileList, ...expense }: Expense): SentExpense => ({
  ...expense,
  fileIdList: fileList.map(({ id }) => id),
})
