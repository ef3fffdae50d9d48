import { isRefused, isUnderApproval } from '@/areas/approvals/rules/audit'
import type { BillRecord } from '../api/bills'
import { BillStatus } from '../codes'
import { auditOf } from './billOperations'

type Standing = Pick<BillRecord, 'isLock' | 'billStatus'> & Parameters<typeof auditOf>[0]

/** Why a bill's period can't be changed; undefined where it can. */
export function periodRefusal(bill: Standing): string | undefined {
  const { isLock, billStatus } = bill
  const audit = auditOf(bill)
  const refusals: [boolean, string][] = [
    [isLock === 1, '锁定的账单不可修改账单周期'],
    [billStatus === BillStatus.settled, '账单处于已结算状态，不可修改账单周期'],
    [billStatus === BillStatus.void, '账单处于作废状态，不可修改账单周期'],
    [billStatus !== BillStatus.unsettled, '当前账单状态不可修改账单周期'],
    [isUnderApproval(audit), '账单处于审批中状态，不可修改账单周期'],
    [isRefused(audit), '账单处于审批驳回状态，不可修改账单周期'],
  ]
  return refusals.find(([holds]) => holds)?.[1]
}
