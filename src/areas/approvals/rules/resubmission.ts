import { CheckInStatus } from '@/areas/checkIns/codes'
import { OwnerStatus } from '@/areas/ownerContracts/codes'
import { BookStatus } from '@/areas/reservations/codes'
import { TenantStatus } from '@/areas/tenantContracts/codes'
import { OrderStatus } from '@/areas/workOrders/codes'
import type { HeldMarks } from '@/core/marks'
import { isOneOf } from '@/core/menu'
import type { RecordFacts, Resubmitted } from '../api'
import { AuditScene } from '../codes'

/** A business record under a refused approval. */
export interface RefusedRecord extends RecordFacts {
  bizId?: string
  bizScene?: number
  auditBizScene?: number
  submitterDeptId?: string
}

export const isResubmitted = ({ isReSubmit, isResubmit }: Resubmitted): boolean =>
  Number(isReSubmit ?? isResubmit) === 1

/** The states of a payment application, and of an expense claim, from which it can be made again. */
const REPEATABLE_PAYMENTS = [5]
const REPEATABLE_CLAIMS = [1, 4, 5]

type Condition = (record: RefusedRecord, marks: HeldMarks) => boolean

/** A gateway may name the scene of the record's present approval only where it is another one. */
const isPresent = ({ auditBizScene, bizScene }: RefusedRecord) => (auditBizScene ?? bizScene) === bizScene
const tenantContract: Condition = record =>
  !isOneOf(record.status, TenantStatus.void, TenantStatus.renewed) && isPresent(record)
const ownerContract: Condition = ({ status }) =>
  !isOneOf(status, OwnerStatus.void, OwnerStatus.renewed, OwnerStatus.extended)
const workOrder: Condition = ({ status }) => status === OrderStatus.waiting
const checkIn: Condition = ({ status, auditBizScene, bizScene, isSameAudit }) =>
  status !== CheckInStatus.void &&
  isOneOf(auditBizScene ?? bizScene, AuditScene.checkIn, AuditScene.checkOut) &&
  String(isSameAudit) !== '0'

const conditions: Partial<Record<number, Condition>> = {
  [AuditScene.tenantContract]: tenantContract,
  [AuditScene.tenantQuit]: tenantContract,
  [AuditScene.ownerContract]: ownerContract,
  [AuditScene.ownerQuit]: ownerContract,
  [AuditScene.paymentApply]: ({ status }, marks) =>
    isOneOf(status, ...REPEATABLE_PAYMENTS) && marks.has('mk_payment_apply_cxfq'),
  [AuditScene.reimbursement]: ({ status }, marks) =>
    isOneOf(status, ...REPEATABLE_CLAIMS) && marks.has('mk_fin_reimbursement_cxsqbx'),
  [AuditScene.billEntry]: () => true,
  [AuditScene.reservation]: ({ bookStatus }) => isOneOf(bookStatus, BookStatus.unpaid, BookStatus.awaited),
  [AuditScene.distribution]: workOrder,
  [AuditScene.repair]: workOrder,
  [AuditScene.clean]: workOrder,
  [AuditScene.universal]: workOrder,
  [AuditScene.checkIn]: checkIn,
  [AuditScene.checkOut]: checkIn,
}

/** Whether the record itself is in a state in which its form can be sent again. */
export const allowsResubmission: Condition = (record, marks) =>
  conditions[record.bizScene ?? 0]?.(record, marks) ?? false
