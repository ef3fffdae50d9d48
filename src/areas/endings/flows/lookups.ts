import { applyEndpoints, type AfterRentApply } from '@/areas/afterRent/api/applications'
import { applyKinds, ApplyStatus } from '@/areas/afterRent/codes'
import { listCheckIns } from '@/areas/checkIns/api'
import { CheckInModel, CheckInStatus } from '@/areas/checkIns/codes'
import { getContractBillSnapshot } from '@/areas/tenantContracts/api/afterQuit'
import { listContractHouses } from '@/areas/tenantContracts/api/contracts'
import { getRenterContractStatusCount } from '@/areas/tenantContracts/api/list'
import { ContractModel, SigningKind } from '@/areas/tenantContracts/codes'
import type { CallOptions } from '@/core/request'
import { hasMark } from '@/core/session'
import { viewSettlement, type QuitBill, type QuitLine } from '../api'
import { settledSide, type Settled } from '../rules/lineChanges'
import type { QuitView } from '../rules/views'

// What a form of an ending wants to know besides its record. What it can't do without rejects where the connection is lost.

const ALL = { current: 1, size: 500 } as const

export type Applied = AfterRentApply & { quitTime: number }

/** The tenant's application for leaving: that with this id, or one that was passed and still waits to be carried out. */
export async function findApplication(
  { id, houseId, name, isRoom }: QuitView,
  applicationId: string | undefined,
): Promise<Applied | undefined> {
  const isDated = (one: AfterRentApply | undefined): one is Applied => Boolean(one?.quitTime)
  const { list, view } = applyEndpoints.quit
  async function whole(applyId: string) {
    const { data } = await view({ id: applyId }, { silent: true })
    return data && { ...data, id: applyId }
  }
  if (applicationId) return [await whole(applicationId)].find(isDated)
  if (!houseId || !hasMark(applyKinds.quit.mark)) return undefined
  const { data: passed } = await list({ ...ALL, houseId, status: ApplyStatus.passed }, { silent: true })
  const found = passed?.records
    .filter(one => (isRoom ? one.name === name : [one.contractId, one.checkInId].includes(id)))
    .filter(one => !one.processingStatus)
    .find(isDated)
  // A list needn't tell where the refund is to go.
  return found && { ...found, ...(await whole(found.id)) }
}

/** The room's row in its contract, where the quit that waits or was refused last is that of one room. */
export async function findLeavingRoom(
  { id, contratBreakId }: Pick<QuitView, 'id' | 'contratBreakId'>,
  options?: CallOptions,
) {
  if (!contratBreakId) return undefined
  const query = { ...ALL, contractId: id, isIncludeReduceLease: 1 } as const
  const { data } = await listContractHouses(query, { silent: true, ...options })
  return data?.records.find(row => row.id === contratBreakId)
}

/** A gateway may tell of lines without saying what they are for. */
const linesOf = ({ quitBillInfoList = [] }: Partial<QuitBill> = {}): QuitLine[] =>
  quitBillInfoList.every(line => line.feeSubjectId) ? quitBillInfoList : []

/** Some views of the contract leave the lines out. */
const ownSide = ({ stored }: QuitView, sent: QuitBill | undefined, worked?: readonly QuitLine[]) =>
  settledSide(linesOf(sent).length ? linesOf(sent) : stored?.billDetails, worked, sent?.renterPayMethodType)

/** How a tenant's quit that stands or was refused settles what. */
export async function settledByContract(view: QuitView): Promise<Settled> {
  const { id, stored } = view
  const query = { contractId: id, signType: SigningKind.other, contractType: 2 } as const
  // The snapshot may be that of the quit that stands, where another one was refused.
  const told = stored?.originalQuitBill ? stored : (await getContractBillSnapshot(query, { silent: true })).data
  return {
    own: ownSide(view, told?.actualQuitBill, linesOf(told?.originalQuitBill)),
    owner: settledSide(stored?.ownerBillDetails),
  }
}

/** The same for an owner's contract and for a stay. */
export const settledAlone = async (view: QuitView): Promise<Settled> => ({
  own: ownSide(view, (await viewSettlement({ id: view.id })).data),
})

/** How many people live there who were checked in under the contract, and leave with it. */
export async function countOccupants(
  { id, houseId }: Pick<QuitView, 'id' | 'houseId'>,
  keptHouseIds: readonly string[],
): Promise<number> {
  if (!hasMark('mk_house_chec_in_ck')) return 0
  const scope = houseId ? { houseId } : { contractId: id }
  const query = { ...ALL, ...scope, status: CheckInStatus.checkedIn }
  const { data } = await listCheckIns(query, { silent: true })
  return (data?.records ?? []).filter(
    stay => stay.contractId && stay.modelType !== CheckInModel.ofContract && !keptHouseIds.includes(stay.houseId),
  ).length
}

/** How many contracts go on under the framework that ends. */
export async function countContractsUnder({ id, modelType }: QuitView): Promise<number> {
  if (modelType !== ContractModel.framework) return 0
  const { data } = await getRenterContractStatusCount({ frameworkId: id }, { silent: true })
  return data?.inRentQuantity ?? 0
}
