import { confirm, notice } from '@/components/overlay/dialogs'
import { liftCovers, toast } from '@/core/feedback'
import { isOk, okReply } from '@/core/request'
import { signedNewAddCheck, type WantedHouses } from '../api/contracts'
import { listHousesByIds } from '../api/houses'
import { allowsReset } from '../rules/contractReset'
import { refusalOf, type HouseClaim } from '../rules/newContract'
import { isOccupancyExceeded, type Newcomers } from '@/areas/checkIns/rules/occupancy'
import { getBizDecision } from '@/core/api/configuration'
import { checkUserLimit, type OccupancyQuery } from '@/areas/houses/api/houses'

// What contract forms ask before they go on: a request, and the rule that reads its answer.

/**
 * True, after telling why, when contracts or check-ins hold the houses; of several that the user has `chosen` it names
 * those. A failed question holds nobody up. A let house may be reserved all the same, where the company or staff say so.
 */
export async function isHouseTaken(
  claim: HouseClaim,
  houses: WantedHouses,
  chosen: readonly { houseId: string; fullAddress: string; renterContractId?: string }[] = [],
): Promise<boolean> {
  const reply = await signedNewAddCheck(houses).catch(() => undefined)
  const refusal = isOk(reply) ? refusalOf(claim, reply?.data ?? {}) : ''
  const { houseIdList = [], renterContractIdList = [], isAllowReserve } = reply?.data ?? {}
  // Rooms are reserved before they are free. Where nobody tells whether the company wants that, staff know.
  if (refusal && claim === 'reserveAdd' && isAllowReserve === undefined) {
    const coverAgain = liftCovers()
    const goesOn = await confirm({ tips: refusal.replace('无法添加预定', '确认继续预定？') })
    coverAgain()
    return !goesOn
  }
  // Somebody may have let one since it was chosen, and its row doesn't tell yet.
  const isKnown = renterContractIdList.every(id => chosen.some(house => house.renterContractId === id))
  const ids = chosen.map(({ houseId }) => houseId)
  const found =
    refusal && ids.length && !isKnown
      ? await okReply(listHousesByIds({ houseIdList: ids, current: 1, size: ids.length }))
      : undefined
  const held = (found?.data?.records ?? chosen).filter(
    ({ houseId, renterContractId = '' }) =>
      houseIdList.includes(houseId) || renterContractIdList.includes(renterContractId),
  )
  if (refusal && held.length) await notice({ title: refusal, list: held.map(({ fullAddress }) => fullAddress) })
  else if (refusal) toast(refusal)
  return refusal !== ''
}

export type OccupancyQuestion = Newcomers & Partial<OccupancyQuery> & Pick<OccupancyQuery, 'houseId'>

/** True, after telling so, when the house has no room for the people. A failed question holds nobody up. */
export async function isHouseFull(question: OccupancyQuestion): Promise<boolean> {
  const { houseId, tenantId = '', userId = '', contractId = '', houseCheckInId = '' } = question
  const reply = await checkUserLimit({ houseId, tenantId, userId, contractId, houseCheckInId }).catch(() => undefined)
  const limit = isOk(reply) ? reply?.data : undefined
  const isFull = isOccupancyExceeded(limit, question)
  if (isFull) toast(`此房源同一入住周期内最多入住${limit?.userLimit}人`)
  return isFull
}

const resetMarks = { tenant: 'RENTER_CONTRACT_APPROVED_ALLOW_RESET', owner: 'OWNER_CONTRACT_APPROVED_ALLOW_RESET' }

/** When it says no, the screen shows `CONTRACT_RESET_DECISION_TIP`. */
export async function canResetApprovedContractByDecision(
  contract: { auditStatus?: number; deptId?: string },
  kind: keyof typeof resetMarks,
): Promise<boolean> {
  const { deptId } = contract
  const { data } = await getBizDecision({
    bizPoint: 'CONTRACT_BASE_RULE',
    mark: resetMarks[kind],
    module: 'CONTRACT',
    deptId,
  })
  return allowsReset(contract, data)
}
