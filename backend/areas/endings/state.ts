// How endings stand. Nothing here changes anything.
import type { HolderKind } from '@/areas/handover/screens'
import type { Store } from '../../store'
import type { Bill } from '../bills/model'
import { stateOf, validFlows } from '../bills/state'
import type { QuitRequest } from '@/areas/endings/api'
import { parseDate } from '@/core/date'
import { filesByIds } from '../../core/files'
import type { Asked, Ending, Leaver } from './model'
import { confirmationPaths, quitScenes } from '@/areas/endings/codes'
import { joiningOf, roomShares } from '../tenantContracts/joining'
import type { TenantContract } from '../tenantContracts/model'
import { AuditStatus } from '@/areas/approvals/codes'
import { auditStatusOf } from '../approvals/state'

function leavingRoom(store: Store, contract: TenantContract, roomId: string, rowId: string): Leaver {
  const index = contract.roomIds.indexOf(roomId)
  const shareOf = (term: 'price' | 'deposit') =>
    roomShares(store, contract, term)[index] ?? store.endings.get(rowId)?.reduction?.[term] ?? 0
  return {
    ...contract,
    kind: 'tenantContract',
    rowId,
    joining: joiningOf(contract, roomId),
    roomIds: [roomId],
    price: shareOf('price'),
    deposit: shareOf('deposit'),
  }
}

export const endingOf = (store: Store, { id, rowId }: Pick<Leaver, 'id' | 'rowId'>) => store.endings.get(rowId ?? id)

/** `id`: of the record, or of one room's row in a contract. */
export function leaverOf(store: Store, kind: HolderKind, id: string): Leaver {
  if (kind === 'tenantContract') {
    const [contractId, roomId] = id.split('~')
    const contract = store.tenantContracts.get(contractId)!
    return roomId ? leavingRoom(store, contract, roomId, id) : { ...contract, kind }
  }
  if (kind === 'checkIn') {
    const stay = store.checkIns.get(id)!
    return { ...stay, kind, roomIds: [stay.roomId] }
  }
  const contract = store.ownerContracts.get(id)!
  return { ...contract, kind, roomIds: contract.homeIds }
}

/** The quit that waits or was refused, of the whole record or of one of its rooms. */
export function askedRequest(store: Store, { id, kind }: Pick<Leaver, 'id' | 'kind'>): QuitRequest | undefined {
  const asked = store.approvals
    .by('record', id)
    .findLast(({ scene, isSetAside }) => scene === quitScenes[kind] && !isSetAside)
  const isOpen = asked && asked.status !== AuditStatus.passed
  return isOpen ? (asked.data as Asked).request : undefined
}

/** What a contract tells its approvers of the quit that they decide on. */
export function askedQuitOf(store: Store, leaver: Pick<Leaver, 'id' | 'kind'>) {
  const request = askedRequest(store, leaver)
  return (
    request && {
      quiteDate: parseDate(request.quiteDate)?.getTime(),
      quiteReason: request.cancelArrVal,
      quiteComment: request.quiteComment,
      breakFileDTOList: filesByIds(store, request.fileIds),
      contratBreakId: request.id === leaver.id ? undefined : request.id,
    }
  )
}

export const billsOfEnding = (store: Store, id: string): Bill[] => store.bills.among(store.endings.get(id)?.billIds)

/** Money has come or gone for the settlement, or is on its way: the quit can be neither changed nor taken back. */
export const hasSettledMoney = (store: Store, id: string): boolean =>
  billsOfEnding(store, id).some(bill => validFlows(store, bill).length || stateOf(store, bill).isUnderWay)

/** Undefined while nothing waits to be confirmed. */
export function quitLink(store: Store, ending: Ending | undefined): string | undefined {
  if (!ending?.confirmation || ending.confirmation.confirmedAt) return undefined
  const at = `${confirmationPaths[ending.kind]}?q=${ending.confirmation.key}`
  return `${store.origin}/gateway/isc/outside/site?at=${encodeURIComponent(at)}`
}

/** A payment is on its way, or money that was booked still waits for its approval: names the bill. Empty without one. */
export function moneyUnderWay(store: Store, sourceId: string): string {
  const bill = store.bills
    .by('source', sourceId)
    .find(
      one =>
        stateOf(store, one).isUnderWay ||
        validFlows(store, one).some(({ id }) => auditStatusOf(store, id) === AuditStatus.running),
    )
  return bill ? `账单“${bill.name}”存在处理中的收付款` : ''
}
