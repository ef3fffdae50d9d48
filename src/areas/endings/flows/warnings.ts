/*
 * Puts the last questions to staff before a quit is sent: one dialog for risks that are easily
 * overlooked, another that repeats a refund. Both checks resolve to true without a dialog when
 * there is nothing to ask, so a caller can await them in turn and stop at the first false.
 * `occupantsRisk` hands back its sentence for the caller to show.
 */
import { accountKinds } from '@/areas/people/rules/options'
import { askDecision } from '@/components/configured/useDecision'
import { confirm } from '@/components/overlay/dialogs'
import { formatDay } from '@/core/date'
import { withLoading } from '@/core/feedback'
import { formatYuan } from '@/core/money'
import type { QuitRequest } from '../api'
import { Handling } from '../codes'
import { confirmsRefund } from '../rules/decisions'
import { netOf } from '../rules/settlement'
import type { QuitView } from '../rules/views'
import { countContractsUnder, countOccupants } from './lookups'

const occupantsText = (count: number) => `还有${count}位入住人在住，将一并退房，其入住费用另行生成结算账单`

/** For rooms that a contract gives back in another way. Empty where nobody lives there, undefined when that isn't known. */
export async function occupantsRisk(
  contract: Parameters<typeof countOccupants>[0],
  keptHouseIds: readonly string[] = [],
): Promise<string | undefined> {
  const count = await withLoading(countOccupants(contract, keptHouseIds)).catch(() => undefined)
  if (count === undefined) return undefined
  return count ? occupantsText(count) : ''
}

/** What is easily overlooked and hard to mend. `linesDay`: the day for which the lines were worked out. */
export async function acceptsRisks(
  view: QuitView,
  { quiteDate }: QuitRequest,
  {
    countsOccupants,
    linesDay = quiteDate,
    keptHouseIds = [],
    nextBegin,
  }: { countsOccupants: boolean; linesDay?: string; keptHouseIds?: string[]; nextBegin?: string },
) {
  // The order must match the unpacking below. A count that isn't wanted is 0, which drops out of
  // the list like a real zero.
  const questions = [countsOccupants ? countOccupants(view, keptHouseIds) : 0, countContractsUnder(view)]
  const counts = await withLoading(Promise.all(questions)).catch(() => undefined)
  // Only a failed count ends here, since an array of zeros is truthy. Unknown risks stop the
  // sending.
  if (!counts) return false
  const [occupantCount, contractCount] = counts
  // Entries that don't apply are false, 0 or undefined, and `flatMap` removes them. Days compare
  // as texts; a new room charged from the leaving day itself already counts as an overlap.
  const list = [
    linesDay !== quiteDate && `费用是按${formatDay(linesDay)}计算的，与所填日期不一致`,
    contractCount && `该框架合同下还有${contractCount}份单房合同在租，不会一并退租，请另行办理`,
    nextBegin &&
      nextBegin <= quiteDate &&
      `新房从${formatDay(nextBegin)}起计费，原房计费至${formatDay(quiteDate)}，期间两处重复计费`,
    occupantCount && occupantsText(occupantCount),
  ].flatMap(risk => risk || [])
  return !list.length || confirm({ icon: 'warning', title: '请核对后再提交', list, confirmText: '继续提交' })
}

/** Where the company wants it, a refund is read back before it is sent. */
export async function acceptsRefund({ deptId, name }: QuitView, request: QuitRequest) {
  const { billDetails = [], renterPayMethodType, paymentName, paymentType, paymentNo } = request
  const net = netOf(billDetails)
  // A net below zero is a refund. The company's decision is looked up last, so it isn't asked for
  // when money comes in or the debt is written off.
  if (net >= 0 || renterPayMethodType === Handling.badDebt || !(await askDecision(confirmsRefund, deptId))) return true
  const kind = accountKinds.find(({ id }) => id === paymentType)?.name ?? ''
  return confirm({
    title: `确认退款${formatYuan(-net)}？`,
    tips: `收款人：${paymentName || name}\n收款账号：${paymentNo ? `${kind} ${paymentNo}` : '未填写'}`,
  })
}
