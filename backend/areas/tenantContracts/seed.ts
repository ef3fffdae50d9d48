import { FeeBearer } from '@/areas/fees/codes'
import { ContractMedium } from '@/areas/tenantContracts/codes'
import { AuditStatus } from '@/areas/approvals/codes'
import { addDays, addMonths, at, HOUR, today } from '../../clock'
import { submitForApproval } from '../approvals/actions'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { payBills } from '../bills/seed'
import type { Room } from '../houses/model'
import { inDays, type Stage, type Stories } from '../houses/seed/stage'
import { quitTenantContract, signTenantContract, type NewTenantContract } from './actions'
import { contractLines, signingScene } from './approvals'
import type { TenantContract } from './model'

interface Lease {
  begin: number
  months?: number
  /** How many of the latest bills are still unpaid. */
  unpaid?: number
  more?: Partial<NewTenantContract>
}

export function lease(
  { store, chance, people, room, signEmpId, accountantId }: Stage,
  { begin, months = 12, unpaid, more }: Lease,
): TenantContract {
  const signedAt = begin < today(store) ? addDays(begin, -1) + 11 * HOUR : store.now()
  const contract = signTenantContract(at(store, signedAt), {
    tenantId: room.home.tenantId,
    roomIds: [room.id],
    customerId: people.person().id,
    begin,
    end: addDays(addMonths(begin, months), -1),
    price: room.price,
    periodMonth: chance.pick([1, 1, 3]),
    signEmpId,
    ...more,
  })
  payBills(store, contract.id, accountantId, unpaid)
  return contract
}

/** Somebody lived here and left so many days ago. */
function formerTenant(stage: Stage, daysAgo: number, stayed = 365): void {
  const { store, signEmpId } = stage
  const { id } = lease(stage, { begin: inDays(stage, -daysAgo - stayed) })
  const time = addDays(today(store), -daysAgo)
  quitTenantContract(at(store, time), { id, time, reason: '到期不续', empId: signEmpId })
}

/** The letting agent signed it, so it went to approval. The other company has neither. */
function leaseForApproval(stage: Stage, daysAgo: number, outcome: AuditStatus, reason?: string): void {
  const { store, room } = stage
  const by = sampleEmployee(store, 'agent')
  const isMain = room.home.tenantId === by.tenantId
  const contract = lease(stage, { begin: inDays(stage, -daysAgo), more: isMain ? { signEmpId: by.empId } : {} })
  if (!isMain) return
  submitForApproval(at(store, contract.createTime), signingScene, {
    by,
    bizId: contract.id,
    lines: contractLines(store, contract),
  })
  playApproval(store, contract.id, outcome, reason)
}

export const leaseStories = {
  vacant: stage => formerTenant(stage, stage.chance.between(1, 45)),
  let: stage => void lease(stage, { begin: inDays(stage, -stage.chance.between(20, 320)) }),
  overdue: stage =>
    void lease(stage, {
      begin: inDays(stage, -stage.chance.between(100, 200)),
      unpaid: stage.chance.between(1, 2),
      more: { periodMonth: 1 },
    }),
  dueToday: stage => void lease(stage, { begin: addMonths(inDays(stage, 0), -3), more: { periodMonth: 1 } }),
  endsSoon: stage => void lease(stage, { begin: inDays(stage, -365 + stage.chance.between(3, 26)) }),
  expired: stage => void lease(stage, { begin: inDays(stage, -365 - stage.chance.between(2, 20)) }),
  movesIn: stage => void lease(stage, { begin: inDays(stage, stage.chance.between(2, 9)) }),
  signedToday: stage => void lease(stage, { begin: inDays(stage, 0) }),
  unsigned: stage =>
    void lease(stage, {
      begin: inDays(stage, 1),
      more: { isSigned: false, details: { contractMedium: ContractMedium.electronic } },
    }),
  toConfirm: stage => void lease(stage, { begin: inDays(stage, -1), more: { awaitsConfirmation: true } }),
  inApproval: stage => leaseForApproval(stage, 0, AuditStatus.running),
  rejected: stage => leaseForApproval(stage, 0, AuditStatus.rejected, '租金低于底价，请与租客重新确认'),
  approved: stage => leaseForApproval(stage, 12, AuditStatus.passed),
  nextTenant: stage => {
    lease(stage, { begin: inDays(stage, -350) })
    lease(stage, { begin: inDays(stage, 18) })
  },
  /** Enough of everything for second pages. */
  busy: stage => {
    formerTenant(stage, 350, 60)
    lease(stage, { begin: inDays(stage, -340), unpaid: 1, more: { periodMonth: 1 } })
  },
} satisfies Stories

/** One contract about a dozen rooms. */
export function letToCompany({ store, people, signEmpId, accountantId }: Stage, rooms: Room[]): void {
  const begin = addDays(today(store), -130)
  const contract = signTenantContract(at(store, begin), {
    tenantId: rooms[0]!.home.tenantId,
    roomIds: rooms.map(room => room.id),
    customerId: people.company().id,
    begin,
    end: addDays(addMonths(begin, 24), -1),
    price: rooms.reduce((sum, room) => sum + room.price, 0),
    depositMonth: 2,
    periodMonth: 3,
    signEmpId,
    details: { feeBearer: FeeBearer.occupant },
  })
  payBills(store, contract.id, accountantId)
}
