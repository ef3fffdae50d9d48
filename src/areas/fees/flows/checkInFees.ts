import type { Column } from '@/components/configured/columns'
import { turning } from '@/components/form/turnTo'
import { update } from '@/core/copy'
import { getNowDay, parseDate, type DateValue } from '@/core/date'
import { depositGroup } from '@/core/dictionaries'
import { toast } from '@/core/feedback'
import { optionLists } from '@/core/options'
import { isOk, okReply } from '@/core/request'
import { editOtherFee, getContractFeeBearPercent, type CheckInFee, type WithSubject } from '../api'
import { DiscountType, FrameworkAmount, PayCycle, WHOLE_SHARE } from '../codes'
import { isDeposit } from '../rules/subjects'
import { amountColumn, cycleColumn, payOnce, periodColumns, subjectColumn } from './columns'
import { editFeeLines, type FeeEditor } from './editor'

// The editors for what occupants pay besides the rent.

/** What the fees of a check-in depend on. */
export interface FeeStay {
  beginTime?: DateValue
  endTime?: DateValue
  periodMonth?: number
  contractId?: string
  contractEndTime?: DateValue
  /** The house has contracts that the check-in could belong to. */
  hasContracts?: boolean
}

/** The fees of a check-in; `isSaved` for those of one that exists. */
export function checkInFeeEditor(stay: FeeStay, isSaved = false): FeeEditor<CheckInFee> {
  const { contractId, hasContracts = Boolean(contractId) } = stay
  const isPaidOnce = stay.periodMonth === PayCycle.once
  const firstDay = parseDate(stay.beginTime)?.getTime()
  const lastDay = stay.endTime || (contractId ? stay.contractEndTime : undefined)

  return {
    route: 'pages/checkin/addExpenses',
    titles: ['添加其他费用', '修改费用信息', '编辑其他费用'],
    checksBeforeAdding: true,
    subjects: { withoutRent: true },
    newLine: isFirst => (isFirst ? {} : { beginTime: firstDay, endTime: firstDay }),
    async onSubject(fee, subject) {
      payOnce(fee, fee.feeSubjectLable === depositGroup, isDeposit(subject))
      if (isPaidOnce) fee.periodMonth = PayCycle.once
      fee.feeSubjectLable = subject.parentLable
      if (!hasContracts) fee.bearPercent = WHOLE_SHARE
      if (!hasContracts || !contractId) return
      const query = { contractId, feeSubjectId: subject.id }
      const reply = await getContractFeeBearPercent(query, { silent: true }).catch(() => undefined)
      if (fee.feeSubjectId !== subject.id) return
      // The occupant would pay the share of another fee, or nothing.
      if (reply) fee.bearPercent = isOk(reply) ? reply.data : undefined
      else update(fee, { feeSubjectId: undefined, feeSubjectName: undefined })
    },
    columns(fee, context) {
      const isOnce = fee.periodMonth === PayCycle.once
      // Those that come from a reservation or a house don't name the group of their subject.
      const isOfDeposit = fee.feeSubjectLable === depositGroup || (isOnce && isDeposit(context.subject))
      const columns: Column<CheckInFee>[] = [
        subjectColumn(context),
        cycleColumn({
          options: optionLists.costPayData.filter(({ id }) => !isSaved || isPaidOnce || isOnce || id !== PayCycle.once),
          // A monthly fee that stood before the stay was to be paid at once can still follow it.
          disabled: Boolean(fee.periodMonth) && (isOfDeposit || fee.unEditable === 1 || (isPaidOnce && isOnce)),
        }),
        amountColumn('feeAmount', { unit: isOnce ? '元' : '元/月' }),
        ...periodColumns<CheckInFee>(
          ['beginTime', 'endTime'],
          { asTime: true, start: firstDay ?? getNowDay(), end: lastDay },
          [
            { name: '费用开始时间', message: '请选择费用开始时间' },
            { name: '费用结束时间', message: '请选择费用结束时间' },
          ],
        ),
        {
          prop: '_share',
          name: '入住人承担比例',
          type: 'link',
          text: `${(fee.bearPercent ?? 0) / 100}%`,
          disabled: true,
        },
      ]
      // What is paid once has been billed by now.
      const isBilled = isSaved && context.stored?.periodMonth === PayCycle.once
      return isBilled ? columns.map(column => ({ ...column, disabled: true, required: false })) : columns
    },
  }
}

/** Edits and saves the fees of a check-in that exists; true once they are saved. */
export async function editSavedCheckInFees(
  checkIn: FeeStay & { id: string; otherFeeList?: CheckInFee[] },
): Promise<boolean> {
  const saved = await editFeeLines(checkInFeeEditor(checkIn, true), checkIn.otherFeeList ?? [], async otherFeeList => {
    const reply = await okReply(editOtherFee({ checkInId: checkIn.id, otherFeeList }))
    if (reply) toast('编辑成功')
    return reply !== undefined
  })
  return saved !== undefined
}

/** A fee that every contract under a framework contract takes over. */
export interface FrameworkFee extends WithSubject {
  feeSubjectLable?: string
  periodMonth?: number
  amountType: number
  /** Both a hundred times what is typed, and an empty text for nothing. */
  amountValue?: number | ''
  discountType: DiscountType
  discountValue?: number | ''
  /** 0: fixed for the single contracts. */
  isModify: 0 | 1
  /** The cycle is fixed. */
  disabled?: boolean
}

const amountTypes = [
  { id: FrameworkAmount.fixed, name: '按固定金额' },
  { id: FrameworkAmount.percent, name: '按租金百分比' },
  { id: FrameworkAmount.setOnSigning, name: '签约时自定义' },
]
const discountTypes = [
  { id: DiscountType.tenths, name: '折扣' },
  { id: DiscountType.amountOff, name: '减免金额' },
]

const percentInput = {
  type: 'number',
  unit: '%',
  limits: { scale: 100, max: 100, dot: 2, tooLarge: '百分比只能在1-100之间', tooFine: '百分比最多2位小数' },
} as const
const tenthsInput = {
  type: 'number',
  unit: '折',
  limits: { scale: 100, max: 10, dot: 1, tooLarge: '折扣只能在0-10之间', tooFine: '折扣最多1位小数' },
} as const

function frameworkAmount({ amountType }: FrameworkFee): Column<FrameworkFee> {
  if (amountType === FrameworkAmount.setOnSigning)
    return { prop: '_later', name: '金额', type: 'link', text: '单房签约时配置金额', disabled: true }
  return amountColumn('amountValue', amountType === FrameworkAmount.percent ? { ...percentInput, required: false } : {})
}

export const frameworkFeeEditor = (): FeeEditor<FrameworkFee> => ({
  route: 'pages/contractSubcontract/tenant/checkInOtherFeeList',
  titles: ['添加其他费用', '修改费用信息'],
  checksBeforeAdding: true,
  subjects: { withoutRent: true },
  newLine: () => ({ amountType: FrameworkAmount.fixed, discountType: DiscountType.amountOff, isModify: 1 }),
  onOpen: fee => (fee.disabled = fee.feeSubjectLable === depositGroup),
  onSubject(fee, subject) {
    payOnce(fee, Boolean(fee.disabled), isDeposit(subject))
    update(fee, { feeSubjectLable: subject.parentLable, disabled: isDeposit(subject) })
  },
  onSave: fee => update(fee, { amountValue: fee.amountValue || '', discountValue: fee.discountValue || '' }),
  columns: (fee, context) => [
    subjectColumn(context),
    cycleColumn({
      name: '付款方式',
      options: optionLists.checkIntPayData,
      disabled: fee.disabled || isDeposit(context.subject),
    }),
    {
      prop: 'amountType',
      name: '计费方式',
      type: 'picker',
      required: true,
      options: amountTypes.filter(({ id }) => id !== FrameworkAmount.percent || id === context.stored?.amountType),
      cb: turning('amountType', { amountValue: '' }),
    },
    frameworkAmount(fee),
    {
      prop: 'discountType',
      name: '优惠方式',
      type: 'picker',
      required: true,
      options: discountTypes,
      cb: turning('discountType', { discountValue: '' }),
    },
    amountColumn('discountValue', {
      name: '优惠',
      message: '请输入优惠',
      ...(fee.discountType === DiscountType.tenths && tenthsInput),
    }),
    { prop: 'isModify', name: '不可修改', type: 'toggle', inverted: true },
  ],
})
