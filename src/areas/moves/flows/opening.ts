import type { NewRenter } from '@/areas/afterRent/api/applications'
import { dayAfterLeaving } from '@/areas/billPlan/rules/dates'
import { lostRentsText } from '@/areas/billPlan/rules/stages'
import type { CheckInRecord } from '@/areas/checkIns/api'
import type { HouseEntry } from '@/areas/houses/api/houses'
import { renterContrActauditView } from '@/areas/tenantContracts/api/audit'
import type { ContractHouse, ContractView } from '@/areas/tenantContracts/api/record'
import { ContractModel } from '@/areas/tenantContracts/codes'
import type { RoomChangeInput } from '@/areas/tenantContracts/flows/begin'
import { ownersAllowTenants } from '@/areas/tenantContracts/flows/guards'
import { ownSignature } from '@/areas/people/flows/ownStaff'
import { offerFirstReservations, offerReservations } from '@/areas/tenantContracts/flows/form/opening'
import type { ContractDraft } from '@/areas/tenantContracts/flows/form/useContractForm'
import { loadHouse } from '@/areas/tenantContracts/flows/houseSearch'
import { fromView } from '@/areas/tenantContracts/rules/convert'
import { formatDate, getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import type { MoveKind } from '../codes'
import { contractAfter, ofNewRenter, successorOf } from '../rules/successor'
import type { KeptSteps } from '../screens'

// The ways into the form of the new contract.

function following(kind: MoveKind, old: ContractView, leavingDay: string) {
  const stored = fromView(old)
  const beginTime = dayAfterLeaving(leavingDay, stored.beginTime)
  const contractPid = old.renterContractViewDTO.id
  return { ...successorOf(kind, stored, { contractPid, beginTime, today: getNowDay() }), ...ownSignature() }
}

async function loadTarget(target: HouseEntry | undefined): Promise<ContractHouse[] | undefined> {
  const house = target && (await loadHouse(target.houseId, target))
  if (house) void ownersAllowTenants(house.housePid || house.houseId)
  return house ? [house] : target ? undefined : []
}

/** False when what it starts from couldn't be loaded. */
export async function beginRoomChange(
  draft: ContractDraft,
  old: ContractView,
  { target: wanted, leavingHouseId, refused }: RoomChangeInput,
  whole?: Promise<void>,
): Promise<boolean> {
  if (refused) {
    const view = (await okReply(renterContrActauditView({ id: refused.newContractId })))?.data
    const contractPid = old.renterContractViewDTO.id
    if (view) await draft.begin({ ...fromView(view), contractPid, contractNo: '', delivery: refused.delivery }, old)
    return Boolean(view)
  }
  const target = await loadTarget(wanted)
  if (!target) return false
  const start = following('change', old, getNowDay())
  // Of several houses some usually stay, so their choice begins with those that the contract has.
  const present = start.modelType === ContractModel.severalHouses ? start.houses : []
  await draft.begin({ ...start, houses: present, fullAddress: '' }, old)
  if (!target.length) return true
  await draft.takeHouses([...present.filter(({ houseId }) => houseId !== leavingHouseId), ...target])
  void offerFirstReservations(draft, whole)
  return true
}

/** Somebody who is checked in signs a contract for the room that they move to. False as above. */
export async function beginAfterStay(
  draft: ContractDraft,
  stay: CheckInRecord,
  wanted?: HouseEntry,
  whole?: Promise<void>,
): Promise<boolean> {
  const target = await loadTarget(wanted)
  if (!target) return false
  await draft.begin(contractAfter(stay, dayAfterLeaving(getNowDay(), formatDate(stay.beginTime))))
  if (target.length) {
    await draft.takeHouses(target)
    void offerFirstReservations(draft, whole)
  }
  draft.tenant.screen()
  return true
}

/** `refused`: the contract that was drawn up for a sublet that is submitted anew. */
export async function beginSublet(
  draft: ContractDraft,
  old: ContractView,
  quiteDate: string,
  { renter, refused, kept }: { renter?: NewRenter; refused?: ContractView; kept?: KeptSteps['contract'] },
): Promise<void> {
  const next = following('sublet', old, quiteDate)
  const start = refused
    ? { ...fromView(refused), contractPid: next.contractPid, contractNo: '' }
    : { ...next, ...ofNewRenter(renter) }
  await draft.begin(start, old, { left: kept?.chosen })
  const house = draft.house.value
  if (house) void ownersAllowTenants(house.housePid || house.houseId)
  const { form, term, isChosen } = draft
  // A first day that was chosen stays, as long as the old contract is over by then.
  if (form.beginTime < next.beginTime) await term.pickBegin(next.beginTime)
  else if (kept?.quiteDate && !isChosen('beginTime'))
    await term.followBegin(following('sublet', old, kept.quiteDate).beginTime)
  if (kept?.quiteDate || refused) return
  if (renter?.certificateNo) draft.tenant.verifyCertificate()
  const { endTime: oldEnd, customizeInfoList } = fromView(old)
  // Where nothing was left of the old term, the new one may outlast the owner's contract.
  if (next.endTime > oldEnd) term.followHouse(true)
  const toCome = customizeInfoList.filter(({ endTime }) => endTime >= next.beginTime)
  const lost = lostRentsText(toCome)
  if (lost) toast(lost, 3000)
  void offerReservations(draft)
}
