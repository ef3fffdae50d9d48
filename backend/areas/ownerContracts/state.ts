import type { OwnerQuitState } from '@/areas/ownerContracts/api/record'
import { QuitSync } from '@/areas/tenantContracts/codes'
import { OwnerMode, OwnerStatus } from '@/areas/ownerContracts/codes'
import { daysOfEndingSoon } from '@/areas/ownerContracts/rules/decisions'
import { daysBetween, formatDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { today } from '../../clock'
import { ownRecord, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { rentSubject } from '../bills/bills'
import { stateOf } from '../bills/state'
import type { Terms } from '../tenantContracts/model'
import type { OwnerContract, OwnerEnd } from './model'
import { shareOf } from './shares'

// How owner contracts stand. Nothing here changes anything.

const endStatus: Record<OwnerEnd, OwnerStatus> = {
  quit: OwnerStatus.quit,
  breach: OwnerStatus.breached,
  void: OwnerStatus.void,
}

export const findOwnerContract = (context: Context, id: string | undefined): OwnerContract =>
  ownRecord(context, context.store.ownerContracts.get(id), '合同不存在')

export function ownerStatus(store: Store, contract: OwnerContract): OwnerStatus {
  if (contract.ended) return endStatus[contract.ended.how]
  if (contract.renewedBy) return OwnerStatus.renewed
  if (!contract.isSigned) return OwnerStatus.toSign
  const days = daysBetween(today(store), contract.end)
  if (days < 0) return OwnerStatus.expired
  return days < decided(store, daysOfEndingSoon, contract.details.deptId) ? OwnerStatus.endsSoon : OwnerStatus.inForce
}

/** It binds both sides today or from a later day on, whether or not it has been renewed. */
export const isRunning = (store: Store, { ended, isSigned, end }: OwnerContract): boolean =>
  !ended && isSigned && end >= today(store)

export function quitStateOf({ quit }: OwnerContract): OwnerQuitState {
  const { auditBizId: _auditBizId, ...state } = quit ?? {}
  return { breakIsSyncTenant: QuitSync.notAsked, breakIsSign: 0, ...state }
}

/** The one that holds the house now or held it last; void ones never did. */
export const latestOwnerContract = (store: Store, homeId: string): OwnerContract | undefined =>
  store.ownerContracts
    .by('home', homeId)
    .filter(({ ended }) => ended?.how !== 'void')
    .sort((one, other) => other.begin - one.begin)[0]

/** The one that the company has the house by; nothing once it has ended, however long it was to run. */
export function heldOwnerContract(store: Store, homeId: string): OwnerContract | undefined {
  const contract = latestOwnerContract(store, homeId)
  return contract?.ended ? undefined : contract
}

export type Span = Pick<Terms, 'begin' | 'end'>

/** Another contract over one of the houses in that time. `exceptId`: the one that is being changed. */
export const rivalOf = (
  store: Store,
  homeIds: readonly string[],
  { begin, end }: Span,
  exceptId?: string,
): OwnerContract | undefined =>
  homeIds
    .flatMap(id => store.ownerContracts.by('home', id))
    .find(other => other.id !== exceptId && !other.ended && other.begin <= end && begin <= other.end)

/** Money has come or gone for a contract of either kind, or is on its way. */
export const hasMoneyMoved = (store: Store, contractId: string): boolean =>
  store.bills.by('source', contractId).some(bill => {
    const { isUnderWay, occurred } = stateOf(store, bill)
    return isUnderWay || occurred !== 0
  })

export const isSplitOn = ({ mode, splitSwitches }: OwnerContract): boolean =>
  mode === OwnerMode.sharedRent && (splitSwitches.at(-1)?.isOn ?? true)

/** What the owner gets a month for one of the houses, when its tenants pay so much. */
export function ownersRent(store: Store, contract: OwnerContract, money: Fen): Fen {
  if (contract.mode === OwnerMode.fixedRent) return Math.round(contract.price / contract.homeIds.length)
  if (!money || !isSplitOn(contract)) return 0
  const day = formatDate(store.now())
  const rent = { subjectId: rentSubject.id, subjectName: rentSubject.name, day, lastDay: day, money, part: 1 }
  return shareOf(contract.details, rent, [])?.share ?? 0
}
