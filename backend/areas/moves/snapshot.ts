/*
 * Freezes the bills of a move request as they were confirmed, those of the settlement beside those
 * of the new contract, with the carried total in yuan.
 */
import type { PlanBill } from '@/areas/billPlan/api'
import { isCovered } from '@/areas/billPlan/rules/plan'
import type { MoveRequest } from '@/areas/moves/api'
import type { BillSnapshot, SnapshotBill } from '@/areas/tenantContracts/api/afterQuit'
import { carriedIn } from '@/areas/moves/rules/carryOver'
import { toYuan } from '@/core/money'

/**
 * Numbers start at 1 within a group, and a negative total means direction 2. A bill that the
 * carry-over covers counts as dealt with even if nobody ticked it.
 */
const toSnapshot = (bill: PlanBill, index: number, anotherName?: string): SnapshotBill => ({
  ...{ ...bill, anotherName, num: index + 1, feeDirection: bill.totalAmount < 0 ? 2 : 1 },
  isDealWith: bill.isDealWith || isCovered(bill) ? 1 : 0,
  billDetails: bill.billDetails.map(line => ({ ...line, payDate: bill.billDate })),
})

export function snapshotOf({ addInfo, quitInfo, payInfo }: MoveRequest): BillSnapshot {
  return {
    actualQuitBill: { ...quitInfo.actualQuitBill, quitBillInfoList: quitInfo.billDetails ?? [] },
    actualContractBill: {
      paymentMethod: payInfo?.paymentMethod,
      totalBreakDeductAmount: toYuan(carriedIn(addInfo.billInfos)),
      addBillInfoList: addInfo.billInfos.map(({ name, bills }) => ({
        name,
        bills: bills.map((bill, index) => toSnapshot(bill, index, bills.length > 1 ? undefined : name)),
      })),
    },
  }
}
