import type { ContractFee, PlanGroup } from '@/areas/billPlan/api'
import { earlier, later } from '@/areas/billPlan/rules/dates'
import type { Payday } from '@/areas/billPlan/rules/payday'
import { changeRent, fitStages, hasDays, type Stage } from '@/areas/billPlan/rules/stages'
import { AmountRule } from '@/areas/fees/codes'
import { pick } from '@/core/copy'
import { formatDate } from '@/core/date'
import { LARGEST_AMOUNT, type Fen } from '@/core/money'
import type { BillResetInfo, ContractChange, ResetGroup } from '../api/changes'

const NO_AMOUNT = '应为0-9999999.99元，最多两位小数'
const isAmount = (fen: Fen | undefined) => Number.isInteger(fen) && fen! >= 0 && fen! <= LARGEST_AMOUNT

export interface ResetDraft extends Payday {
  beginTime: string
  endTime: string
  price?: Fen
  contractDeposit?: Fen
  stagedList: Stage[]
  otherExpenses: ContractFee[]
}

/** Why no bills can be worked out yet; empty when they can. An owner's rent stands in the stages alone. */
export function resetProblem(draft: ResetDraft, asks: { rent: boolean; deposit: boolean }): string {
  if (asks.rent && !isAmount(draft.price)) return `房屋租金${NO_AMOUNT}`
  if (asks.deposit && !isAmount(draft.contractDeposit)) return `房屋押金${NO_AMOUNT}`
  const unpriced = draft.stagedList.findIndex(({ price }) => !isAmount(price))
  if (unpriced >= 0) return `账单阶段${unpriced + 1}月租金${NO_AMOUNT}`
  if (!hasDays(draft) || !draft.stagedList.every(hasDays)) return '合同时段不完整，请核实后提交'
  return draft.payPattern && Number(draft.payPatternValue) ? '' : '请完善付款日设置'
}

/** What a reset begins with: the days that it can cover, and the contract's rent on them. */
export interface ResetStart {
  beginTime: string
  endTime: string
  price: Fen
  stagedList: Stage[]
}

/** The gateway proposes the present terms. A change that is saved with the reset is made in them here. */
export function startOf(
  { price, periodMonth, stagedList, ...info }: BillResetInfo,
  change?: ContractChange,
  thirtyDays = false,
): ResetStart {
  let [beginTime, endTime] = [formatDate(info.resetBeginTime), formatDate(info.resetEndTime)]
  if (change) {
    const [newBegin, newEnd] = [formatDate(change.newBeginTime), formatDate(change.newEndTime)]
    // What has been paid at either end stays out of the reset.
    beginTime = beginTime > formatDate(info.beginTime) ? later(beginTime, newBegin) : newBegin
    endTime = endTime < formatDate(info.endTime) ? earlier(endTime, newEnd) : newEnd
  }
  const terms = { beginTime, endTime, price, periodMonth, thirtyDays }
  const newPrice = change?.newPrice ?? price
  return {
    ...{ beginTime, endTime, price: newPrice },
    stagedList: changeRent(fitStages(stagedList, terms), price, newPrice, terms),
  }
}

/** The fees as a reset takes them: a share of the rent stands in both fields. */
export const feesToReset = (fees: readonly ContractFee[]): ContractFee[] =>
  fees.map(fee => ({
    ...pick(fee, ['feeSubjectId', 'feeSubjectName', 'pId', 'feeDirection', 'periodMonth', 'type']),
    ...(fee.type === AmountRule.percentOfRent ? { price: fee.percent, percent: fee.percent } : { price: fee.price }),
  }))

export const billsToReset = (groups: readonly PlanGroup[]): ResetGroup[] =>
  groups.map(group => ({
    ...group,
    bills: group.bills.map(bill => ({
      ...bill,
      billDateBefore: bill.billDate,
      beginDateBefore: bill.beginDate,
      endDateBefore: bill.endDate,
    })),
  }))
