import { careOf, ownSignature } from '@/areas/people/flows/ownStaff'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import { listEnableDict } from '@/core/api/dictionaries'
import { filledOf, update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { dictionary } from '@/core/dictionaries'
import { toast } from '@/core/feedback'
import { getExtensionWish } from '../../api/drafting'
import { getTenantContractView, type ContractHouse, type ContractRecord } from '../../api/record'
import { ContractModel, SigningKind } from '../../codes'
import { fromView } from '../../rules/convert'
import { leadMonths, renewalOf, type Prospect } from '../../rules/entry'
import { hasEnded, noFramework } from '../../rules/framework'
import { lettingRefusal } from '../../rules/houses'
import type { ContractFormInput, ContractFormQuery } from '../../screens'
import { isHouseTaken } from '../checks'
import { ownersAllowTenants } from '../guards'
import { loadHouse } from '../houseSearch'
import type { ContractDraft } from './useContractForm'

// The ways into the form. Each answers false when what it starts from couldn't be loaded.

/** Lets the user take up a reservation of the form's house, where it has any. */
export async function offerReservations(draft: ContractDraft): Promise<void> {
  const house = draft.house.value
  const reservation = house?.houseId ? await pickReservation(house, 'sign') : undefined
  // Another house may have been chosen meanwhile.
  if (draft.house.value?.houseId !== house?.houseId) return
  // The present one again leaves what was agreed since.
  if (reservation && reservation.id === draft.form.reservation?.id) return
  if (reservation) await draft.takeReservation(reservation)
  else if (reservation === null) draft.rent.leaveReservation()
}

/** The same as the form opens: what was typed before the session ended may go on with one already. */
export async function offerFirstReservations(draft: ContractDraft, whole?: Promise<void>): Promise<void> {
  await whole
  if (!draft.form.reservation) await offerReservations(draft)
}

/** The months that the tenant has asked to stay on for. Rejects where the connection is lost. */
async function wishedMonths(query: ContractFormQuery): Promise<number | undefined> {
  if (query.roomExtendApplyId) return Number(query.renewalPeriod) || undefined
  const { data: wish } = await getExtensionWish({ id: query.id! }, { silent: true })
  return wish?.isExtend === 1 ? 12 * (wish.year ?? 0) + (wish.month ?? 0) : undefined
}

/** What a renewal that is made anew goes on from. Rejects where the connection is lost. */
async function contractBefore({ signType, contractPid }: ContractRecord): Promise<ContractRecord | undefined> {
  if (signType !== SigningKind.renewal || !contractPid) return undefined
  return (await getTenantContractView({ id: contractPid }, { silent: true })).data?.renterContractViewDTO
}

async function fromContract(draft: ContractDraft, query: ContractFormQuery): Promise<boolean> {
  const id = query.id!
  const isRenewal = !draft.variant.isMadeAnew
  const asked = Promise.all([getTenantContractView({ id }), isRenewal ? wishedMonths(query) : undefined])
  // Without the wish, it would be renewed for another time than the tenant has asked for.
  const [reply, months] = (await asked.catch(() => undefined)) ?? []
  if (!reply?.data) return false
  const stored = fromView(reply.data)
  const { renterContractViewDTO: contract } = reply.data
  const { frameworkContract: framework } = contract
  const renewed = isRenewal ? contract : await contractBefore(contract)
  if (hasEnded(framework)) update(stored, noFramework(), { discount: undefined, discountType: undefined })
  await draft.begin(
    isRenewal ? { ...renewalOf(stored, id, getNowDay(), months), ...ownSignature() } : stored,
    reply.data,
    { renewed },
  )
  if (isRenewal) draft.term.followHouse(true)
  // The framework contract may have been amended since. What is signed now stands under its present terms.
  if (isRenewal && framework && stored.frameworkId)
    await draft.rent.linkFramework({ ...framework, id: stored.frameworkId })
  return true
}

async function takeProspect({ term, tenant }: ContractDraft, prospect: Prospect, isOnline: boolean): Promise<boolean> {
  const { name, phone, gender, sourceChannelId } = prospect
  const sources = await listEnableDict({ pid: dictionary.customerSource }, { silent: true }).catch(() => undefined)
  if (!sources) return false
  const source = sources.data?.find(one => (isOnline ? one.name === '网络获取' : one.id === sourceChannelId))
  tenant.takeOver(filledOf({ name, phone, gender, customerResource: source?.id }))
  if (!isOnline) term.wanted = leadMonths(prospect)
  return true
}

/** A reservation or a lead may name a house that can't be let by now. */
async function tellObstacle(house: ContractHouse): Promise<void> {
  const refusal = lettingRefusal(house)
  if (refusal) toast(refusal)
  else if (!(await isHouseTaken('contractAdd', { houseId: house.houseId })))
    await ownersAllowTenants(house.housePid || house.houseId)
}

export async function openForm(
  draft: ContractDraft,
  query: ContractFormQuery,
  input: ContractFormInput = {},
  modelType: ContractModel = ContractModel.oneHouse,
  whole?: Promise<void>,
): Promise<boolean> {
  if (query.id) return fromContract(draft, query)
  const { reservation, prospect } = input
  const houseId = input.house?.houseId ?? query.houseId ?? reservation?.houseId ?? prospect?.houseId
  const { housePid, actualPrice, basePrice, houseAddress = prospect?.fullAddress } = reservation ?? {}
  const found: ContractHouse | undefined =
    input.house ??
    (houseId ? await loadHouse(houseId, { housePid, actualPrice, fullAddress: houseAddress }) : undefined)
  if (houseId && !found) return false
  const house = found && { ...found, ...filledOf({ housePid, basePrice }) }
  const ofLead = prospect?.deptId &&
    query.type === 'sourceTenant' && { deptId: prospect.deptId, deptName: prospect.deptName ?? '' }
  const fullAddress = house ? '' : (houseAddress ?? '')
  const isOnline = query.type === 'onlineResDetail'
  // Whoever takes up a booking from the web looks after its contract. A reservation may be in other hands than its house.
  const care = { ...(house && !isOnline && careOf(house)), ...(reservation && careOf(reservation)) }
  if (house) void tellObstacle(house)
  await draft.begin({ ...ofLead, ...care, houses: house ? [house] : [], fullAddress })
  if (modelType !== ContractModel.oneHouse) await draft.switchModel(modelType)
  if (prospect && !(await takeProspect(draft, prospect, isOnline))) return false
  if (reservation) await draft.takeReservation(reservation)
  // Whoever brings the house has offered its reservations already.
  else if (!input.house) void offerFirstReservations(draft, whole)
  return true
}
