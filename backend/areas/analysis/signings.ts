/*
 * Turns valid contracts into signings, credited to a person and a department, which can then be
 * counted and ranked. `signingsOf` picks the contracts by company, time span, scope and what the
 * asker may see, and works out the rooms of each. Its result feeds `roomCount`, `countSignings`
 * and `rankSignings`, which look up no contracts themselves. `rankSignings` groups the signings by
 * signer or department and lets `countSignings` weigh each group.
 */
import type { SigningCounts } from '@/areas/analysis/api/rankings'
import type { Scope } from '@/areas/analysis/api/scope'
import { Nature, SignBasis } from '@/areas/analysis/codes'
import { sumOf } from '@/areas/bills/rules/amounts'
import { ContractModel, SigningKind } from '@/areas/tenantContracts/codes'
import type { Context } from '../../context'
import { flag, isAmong } from '../../queries'
import type { Store } from '../../store'
import { colleagues, nameOfDepartment } from '../accounts/departments'
import { groupBy } from '../houses/boards'
import type { Room } from '../houses/model'
import { anyRoom, isLettable } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import type { OwnerContract } from '../ownerContracts/model'
import type { TenantContract } from '../tenantContracts/model'
import { isOfType, isValid, seesContract, within } from './scope'
import { dayOf, isIn, type Span } from './spans'

/** A valid contract, credited to who signed it and to their department. */
export interface Signing {
  contract: TenantContract | OwnerContract
  /** What it lets or takes in. A typed address counts as one room, which is undefined here. */
  rooms: (Room | undefined)[]
  /**
   * One of the known kinds; `signingsOf` turns any other value into `SigningKind.other`.
   */
  signType: number
  empId: string
  deptId: string
}

export interface SigningScope extends Scope {
  signTypeList?: readonly number[]
  /** A `SignBasis`. */
  signTimeType?: number
}

const knownKinds: readonly number[] = Object.values(SigningKind)

function roomsOf(store: Store, contract: Signing['contract']): Signing['rooms'] {
  // A framework contract adds no rooms, but still counts as one signing where no house type is
  // asked for.
  if ('modelType' in contract && contract.modelType === ContractModel.framework) return []
  // `leftRooms` are added to the present ones, so a room that moves there doesn't make the signing
  // smaller.
  const rooms =
    'homeIds' in contract
      ? contract.homeIds.flatMap(id => store.houses.rooms.by('home', id)).filter(isLettable)
      : [...contract.roomIds, ...(contract.leftRooms ?? []).map(({ roomId }) => roomId)].map(id => anyRoom(store, id))
  // The single undefined keeps the count at one where no room is found.
  return rooms.length ? rooms : [undefined]
}

export function signingsOf(context: Context, nature: number, span: Span, scope: SigningScope = {}): Signing[] {
  const { store, me } = context
  const { tenantId } = me.enterprise
  const [isWithin, sees] = [within(store, scope), seesContract(context)]
  const departments = new Map(colleagues(store, tenantId).map(({ empId, deptId }) => [empId, deptId]))
  const bySigningDay = Number(scope.signTimeType) === SignBasis.signing
  const contracts = Number(nature) === Nature.takeIn ? store.ownerContracts.all() : store.tenantContracts.all()

  // An empty array drops a contract; an object passes as the one signing it gives.
  return contracts.flatMap(contract => {
    const { details, signEmpId: empId } = contract
    if (contract.tenantId !== tenantId || !isValid(contract)) return []
    // A sign time that is no day falls back to the time of creation. Unless signing days are asked
    // for, the begin of the contract decides.
    if (!isIn(span, bySigningDay ? (dayOf(details.signTime) ?? contract.createTime) : contract.begin)) return []
    // The signer's present department goes first. The one in the contract serves for a signer who
    // isn't among the colleagues.
    const deptId = departments.get(empId) ?? details.deptId
    const signType = knownKinds.includes(details.signType) ? details.signType : SigningKind.other
    if (!isWithin(deptId, empId) || !isAmong(scope.signTypeList, signType)) return []
    if (!sees('homeIds' in contract ? contract.homeIds : contract.roomIds)) return []
    const all = roomsOf(store, contract)
    if (!Number(scope.houseType)) return { contract, rooms: all, signType, empId, deptId }
    // A typed address has no known house type, so it drops out here, and so does a contract that
    // is left without rooms.
    const rooms = all.filter(room => room && isOfType(scope, room))
    return rooms.length ? { contract, rooms, signType, empId, deptId } : []
  })
}

export const roomCount = (signings: readonly Signing[]): number => sumOf(signings, ({ rooms }) => rooms.length)

/** By the kind of signing; `weigh` says what some of them come to. */
export function countSignings(
  signings: readonly Signing[],
  weigh = (some: readonly Signing[]) => some.length,
): SigningCounts {
  // Each kind is weighed by the same function as the total, so passing `roomCount` gives rooms
  // where the default gives contracts.
  const of = (kind: number) => weigh(signings.filter(({ signType }) => signType === kind))
  return {
    newSignNum: of(SigningKind.fresh),
    extendNum: of(SigningKind.renewal),
    changeNum: of(SigningKind.change),
    subleaseNum: of(SigningKind.sublet),
    otherNum: of(SigningKind.other),
    total: weigh(signings),
  }
}

/** Employees or departments, the best first. New contracts decide between equals. */
export function rankSignings(
  { store, me }: Context,
  signings: readonly Signing[],
  by: 'emp' | 'dept',
  weigh?: (some: readonly Signing[]) => number,
) {
  // The signings and the employee who asks are both read by this key, which is how `isMySelf`
  // works for people and departments alike.
  const key = `${by}Id` as const
  return groupBy(signings, signing => signing[key])
    .map(own => {
      const id = own[0]![key]
      const name = by === 'emp' ? staffOf(store, id).name : nameOfDepartment(store, id)
      return { id, name, isMySelf: flag(id === me.employee[key]), ...countSignings(own, weigh), rooms: roomCount(own) }
    })
    .filter(({ total }) => total > 0)
    .sort(
      (one, other) => other.total - one.total || other.newSignNum - one.newSignNum || one.id.localeCompare(other.id),
    )
    .map((row, index) => ({ ...row, rank: index + 1 }))
}
