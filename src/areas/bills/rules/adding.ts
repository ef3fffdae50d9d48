// The form that adds a bill, and the request that it becomes.
import { paidAt, toPayInfo, type PaymentRecord } from '@/areas/fees/rules/payment'
import type { FileRecord } from '@/core/api/files'
import { pick } from '@/core/copy'
import { formatDate, formatPeriod, type DateValue } from '@/core/date'
import { isOneOf } from '@/core/menu'
import type { Fen } from '@/core/money'
import { wholePhone } from '@/core/phone'
import type { Payer } from '../api/bills'
import type { BillAddForm, BillTerms, SentLine } from '../api/editing'
import type { MergeableBill } from '../api/merging'
import type { SelectRow } from '../api/pickers'
import { BillParty, FeeDirection } from '../codes'
import { signedSum } from './amounts'
import { accountOf, newPayer } from './payee'
import type { BillTarget } from './targets'

/** A fee line while it is being added or changed. */
export interface EditedLine {
  id?: string
  feeSubjectId?: string
  feeSubjectName?: string
  feeDirection: 1 | 2
  originalMoney?: Fen | null
  beginTime?: DateValue
  endTime?: DateValue
  comment?: string
  isOccur?: number
  /** What has been paid, waived or deducted of it already. */
  settledMoney?: Fen
}

/** The record whose bills the lines of a new one may join; its id is empty until it has been chosen. */
export interface MergeScope {
  bizType: BillParty
  bizId: string
}

/** The terms of a bill of its own. */
export interface Terms extends BillTerms {
  /** Those of the bill that its lines join instead, while the new one is made out to the same record. */
  joined?: BillTerms & { scope: MergeScope }
}

export interface AddingForm {
  bizType: BillParty
  isBatch: boolean
  target?: BillTarget
  batch: SelectRow[]
  /** Whom the batch bills, by the ids that the gateway gave for it. */
  batchIds: string[]
  payer: Partial<Payer>
  deptId: string
  deptName: string
  maintainerId: string
  maintainerName: string
  feeInfoList: EditedLine[]
  terms: Terms
  files: FileRecord[]
  payInfo: PaymentRecord
  advance: { isOn: boolean; bizType: BillParty; target?: BillTarget; terms: Terms }
}

type Addressed = Pick<AddingForm, 'bizType' | 'isBatch' | 'target'>

export const newTerms = (today: string): Terms => ({
  ascriptionBillId: '',
  ascriptionBillName: '',
  beginTime: today,
  endTime: today,
  predictTime: today,
  comment: '',
})

export const termsOf = ({ id, billName, beginTime, endTime, predictTime, comment = '' }: MergeableBill): BillTerms => ({
  ascriptionBillId: id,
  ascriptionBillName: `${billName}（${formatPeriod(beginTime, endTime)}）`,
  beginTime: formatDate(beginTime),
  endTime: formatDate(endTime),
  predictTime: formatDate(predictTime),
  comment,
})

export const isOfPerson = (party: BillParty) =>
  isOneOf<BillParty>(party, BillParty.tenant, BillParty.owner, BillParty.checkIn)
export const canBeBatch = (party: BillParty) =>
  isOneOf<BillParty>(party, BillParty.house, BillParty.tenant, BillParty.owner)

/** A contract or a stay brings its own payer. */
export const asksPayer = ({ bizType, isBatch, target }: Addressed): boolean =>
  !isOfPerson(bizType) || (!isBatch && !!target && !target.bizId)

export function mergeScope(bizType: BillParty, target: BillTarget | undefined): MergeScope | undefined {
  if (bizType === BillParty.house) return { bizType, bizId: target?.houseId ?? '' }
  return isOfPerson(bizType) ? { bizType, bizId: target?.bizId ?? '' } : undefined
}

/** The bill that the lines join, as long as it belongs to the record of the new one. */
export const joinedBill = ({ joined }: Terms, scope: MergeScope | undefined) =>
  scope && joined?.scope.bizType === scope.bizType && joined.scope.bizId === scope.bizId ? joined : undefined

/** The company can advance only what it has still to pay. Without a line the offer stays as it was `before`. */
export const offersAdvance = (
  { bizType, isBatch, feeInfoList }: Pick<AddingForm, 'bizType' | 'isBatch' | 'feeInfoList'>,
  before = false,
): boolean =>
  !isBatch &&
  isOneOf<BillParty>(bizType, BillParty.house, BillParty.other) &&
  (feeInfoList.length ? feeInfoList.every(line => line.feeDirection === FeeDirection.pay && !line.isOccur) : before)

export const settledTotal = (lines: readonly EditedLine[]): Fen =>
  signedSum(lines, line => (line.isOccur ? line.originalMoney : 0))

const phoneOf = ({ phone, managerPhone }: BillTarget) => phone || managerPhone

/** "张三-138… (2024.03.01 - 2025.02.28)" for a person, else the address or the name. */
export function targetText(target: BillTarget = {}, separator?: string): string {
  const { name, fullAddress, beginTime, endTime } = target
  if (!name) return fullAddress ?? ''
  const term = formatPeriod(beginTime, endTime, { separator })
  return [name, phoneOf(target)].filter(Boolean).join('-') + (beginTime ? ` (${term})` : '')
}

export const toSentLine = ({
  id = '',
  feeSubjectId = '',
  feeDirection,
  originalMoney,
  beginTime,
  endTime,
  comment,
  isOccur,
}: EditedLine): SentLine => ({
  id,
  feeSubjectId,
  feeDirection,
  originalMoney: originalMoney ?? 0,
  beginTime,
  endTime,
  comment,
  isOccur,
})

/** What an edited bill sends back as it stands. The rest of the record isn't the form's. */
export const editedFields = [
  ...(['id', 'billNumber', 'bizType', 'predictTime', 'comment', 'billAnnexList'] as const),
  ...(['deptId', 'deptName', 'maintainerId', 'maintainerName'] as const),
  ...(['payerName', 'payerPhone', 'payerIdType', 'payerIdNo'] as const),
  ...(['paymentAccountType', 'bankAccountType', 'paymentAccount', 'bankName', 'branchBankName'] as const),
]

const toTerms = (terms: Terms, scope: MergeScope | undefined): BillTerms =>
  pick(joinedBill(terms, scope) ?? terms, [
    ...(['beginTime', 'endTime', 'predictTime', 'comment'] as const),
    ...(['ascriptionBillId', 'ascriptionBillName'] as const),
  ])

/** A batch joins no bills. */
export const scopeOf = ({ bizType, isBatch, target }: Addressed): MergeScope | undefined =>
  isBatch ? undefined : mergeScope(bizType, target)

const partyOf = ({
  bizId = '',
  houseId = '',
  housePid = '',
  fullAddress = '',
  deptId = '',
  deptName = '',
}: BillTarget) => ({ bizId, houseId, housePid, fullAddress, deptId, deptName })

/** The customer of a contract or a stay. Owners may have their money go to somebody else. */
function customerOf(party: BillParty, target: BillTarget) {
  const { name = '', payeeName, payeePhone } = target
  const isOwner = party === BillParty.owner
  return {
    payerName: (isOwner && payeeName) || name,
    payerPhone: wholePhone((isOwner && payeePhone) || phoneOf(target)),
  }
}

/** Whatever the form doesn't show at present stays out of the request. */
export function toAddRequest(form: AddingForm): BillAddForm {
  const { bizType, isBatch, advance, feeInfoList, deptId, deptName, maintainerId, maintainerName } = form
  const target = (!isBatch && form.target) || {}
  const owing = advance.target ?? {}
  const isAdvanced = advance.isOn && offersAdvance(form)
  return {
    ...toTerms(form.terms, scopeOf(form)),
    ...partyOf(target),
    ...(asksPayer(form) ? accountOf(form.payer) : { ...newPayer(), ...customerOf(bizType, target) }),
    bizType: bizType === BillParty.tenant && target.rentContract === false ? BillParty.checkIn : bizType,
    bizIdList: isBatch ? form.batchIds : [],
    houseAlias: target.houseAlias ?? '',
    ...(bizType === BillParty.project && { projectId: target.bizId, projectName: target.name }),
    ...(bizType === BillParty.checkIn && { checkInName: targetText(target) }),
    deptId,
    deptName,
    maintainerId,
    maintainerName,
    fileIdList: form.files.map(({ id }) => id),
    feeInfoList: feeInfoList.map(toSentLine),
    payInfo: feeInfoList.some(line => line.isOccur)
      ? { ...toPayInfo(form.payInfo), practicalTime: paidAt(form.payInfo) }
      : {},
    replacePayment: isAdvanced ? 1 : 0,
    replaceInfo: isAdvanced
      ? {
          ...toTerms(advance.terms, mergeScope(advance.bizType, advance.target)),
          ...partyOf(owing),
          ...customerOf(advance.bizType, owing),
          bizType: advance.bizType,
          // The contracts of a house don't repeat its address.
          ...(bizType === BillParty.house
            ? { fullAddress: targetText(owing, '-') }
            : { currentfullAddress: targetText(owing) }),
        }
      : undefined,
  }
}
