import type { PlanBill, PlanGroup } from '@/areas/billPlan/api'
import { billsOf, isOfLessee, totalOf } from '@/areas/billPlan/rules/plan'
import { FeeBearer } from '@/areas/fees/codes'
import { formatDate } from '@/core/date'
import type { StayFee } from '../api'

// The bills of a check-in that somebody moves into are listed fee by fee, each a bill of its own.

function toBill(fee: StayFee): PlanBill {
  // Whatever else a fee holds goes back with it.
  const { feeAmount: amount, feeBearer: _bearer, isOccur, couponIdList, couponAmount = 0, ...same } = fee
  const { beginDate = '', endDate = '', payDate: billDate = beginDate, ...rest } = same
  const line = { ...rest, beginDate, endDate, amount, isCarryOver: rest.occurredMoney ? (1 as const) : undefined }
  return {
    ...{ billDate, beginDate, endDate, totalAmount: totalOf([line]) },
    billDetails: [line],
    isDealWith: isOccur ? 1 : 0,
    couponInfo: couponIdList?.length ? { couponReceiveIdList: couponIdList, deductionAmount: couponAmount } : undefined,
  }
}

/** The bills of each fee together, as the screens show them. */
export function planOfFees(fees: readonly StayFee[]): PlanGroup[] {
  const groups = new Map<string, PlanGroup>()
  for (const fee of fees) {
    const { feeBearer, feeDirection } = fee
    const name = `${fee.feeSubjectName}${isOfLessee(fee) ? '（承租方承担）' : ''}`
    const group = groups.get(name) ?? { name, feeDirection, feeBearer, bills: [] }
    group.bills.push(toBill(fee))
    groups.set(name, group)
  }
  return [...groups.values()]
}

/** A new check-in's bills, which gateways list in groups or fee by fee. */
export function readPlan(sent: readonly (PlanGroup | StayFee)[]): PlanGroup[] {
  const groups = sent.filter(one => 'bills' in one)
  const fees = sent.filter(one => !('bills' in one)) as StayFee[]
  const dated = ({ beginDate, endDate, payDate, ...fee }: StayFee): StayFee => ({
    ...fee,
    ...{ beginDate: formatDate(beginDate), endDate: formatDate(endDate), payDate: formatDate(payDate) || undefined },
  })
  return [...groups, ...planOfFees(fees.map(dated))]
}

export function feesOfPlan(plan: readonly PlanGroup[]): StayFee[] {
  const fees = plan.flatMap(group =>
    billsOf([group]).flatMap(({ billDate, isDealWith, couponInfo, billDetails }) =>
      billDetails.map(({ amount, isCarryOver, unchangeable, ...line }) => ({
        ...line,
        feeAmount: amount,
        feeBearer: group.feeBearer ?? FeeBearer.occupant,
        payDate: billDate,
        unchangeable: isCarryOver || unchangeable ? 1 : 0,
        isOccur: isDealWith ?? 0,
        couponIdList: couponInfo?.couponReceiveIdList,
        couponAmount: couponInfo?.deductionAmount,
      })),
    ),
  )
  return fees.map((fee, index) => ({ ...fee, id: fee.id ?? String(index + 1) }))
}
