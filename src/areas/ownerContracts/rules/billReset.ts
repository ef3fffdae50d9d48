import type { ContractFee } from '@/areas/billPlan/api'
import type { Payday } from '@/areas/billPlan/rules/payday'
import { hasDays, type Stage } from '@/areas/billPlan/rules/stages'
import { LARGEST_AMOUNT, type Fen } from '@/core/money'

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
