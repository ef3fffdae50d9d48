import { applyEndpoints, type AfterRentApply } from '@/areas/afterRent/api/applications'
import { applyKinds, ApplyStatus } from '@/areas/afterRent/codes'
import { listCheckIns } from '@/areas/checkIns/api'
import { CheckInModel, CheckInStatus } from '@/areas/checkIns/codes'
import { getContractBillSnapshot, type BillSnapshot } from '@/areas/tenantContracts/api/afterQuit'
import { listContractHouses } from '@/areas/tenantContracts/api/contracts'
import { getRenterContractStatusCount } from '@/areas/tenantContracts/api/list'
import { ContractModel, SigningKind } from '@/areas/tenantContracts/codes'
import type { HolderKind } from '@/areas/handover/screens'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { viewSettlement, type QuitLine, type QuitRequest } from '../api'
import type { QuitView } from '../rules/views'

// What a form of an ending wants to know besides its record.

const ALL = { current: 1, size: 500 } as const

export type Applied = AfterRentApply & { quitTime: number }

/** The tenant's application for leaving: that with this id, or one that was passed and still waits to be carried out. */
export async function findApplication(
  { id, houseId, name, isRoom }: QuitView,
  applicationId: string | undefined,
): Promise<Applied | undefined> {
  const isDated = (one: AfterRentApply | undefined): one is Applied => Boolean(one?.quitTime)
  const { list, view } = applyEndpoints.quit
  if (applicationId) return [(await okReply(view({ id: applicationId })))?.data].find(isDated)
  if (!houseId || !hasMark(applyKinds.quit.mark)) return undefined
  const passed = await okReply(list({ ...ALL, houseId, status: ApplyStatus.passed }))
  return passed?.data?.records
    .filter(one => (isRoom ? one.name === name : [one.contractId, one.checkInId].includes(id)))
    .filter(one => !one.processingStatus)
    .find(isDated)
}

/** The room's row in its contract, where the quit that waits or was refused last is that of one room. */
export async function findLeavingRoom({ id, contratBreakId }: Pick<QuitView, 'id' | 'contratBreakId'>) {
  if (!contratBreakId) return undefined
  const rows = (await okReply(listContractHouses({ ...ALL, contractId: id, isIncludeReduceLease: 1 })))?.data?.records
  return rows?.find(row => row.id === contratBreakId)
}

const quitSnapshot = async ({ id }: QuitView) =>
  (await okReply(getContractBillSnapshot({ contractId: id, signType: SigningKind.other, contractType: 2 })))?.data
const linesOf = ({ actualQuitBill }: BillSnapshot = {}): QuitLine[] => {
  const lines = actualQuitBill?.quitBillInfoList ?? []
  return lines.every(line => line.feeSubjectId) ? lines : []
}

/** The lines with which a contract's quit was settled, for a gateway whose view of the contract leaves them out. */
export const findSettledLines = async (view: QuitView): Promise<QuitLine[]> => linesOf(await quitSnapshot(view))

/** How a refused ending wanted to settle what; without lines where the gateway doesn't say. */
export async function findRefusedSettlement(
  view: QuitView,
  holder: HolderKind,
): Promise<Pick<QuitRequest, 'billDetails' | 'originalQuitBill' | 'renterPayMethodType'>> {
  const billDetails = view.stored?.billDetails
  if (view.isRoom) return { billDetails }
  const ofContract = holder === 'tenantContract' ? await quitSnapshot(view) : undefined
  const bill =
    holder === 'tenantContract' ? ofContract?.actualQuitBill : (await okReply(viewSettlement({ id: view.id })))?.data
  const lines = linesOf({ actualQuitBill: bill })
  return {
    billDetails: lines.length ? lines : billDetails,
    originalQuitBill: ofContract?.originalQuitBill,
    renterPayMethodType: bill?.renterPayMethodType,
  }
}

/** How many people live there who were checked in under the contract, and leave with it. */
export async function countOccupants({ id, houseId }: QuitView, keptHouseIds: readonly string[]): Promise<number> {
  if (!hasMark('mk_house_chec_in_ck')) return 0
  const scope = houseId ? { houseId } : { contractId: id }
  const stays = await okReply(listCheckIns({ ...ALL, ...scope, status: CheckInStatus.checkedIn }))
  return (stays?.data?.records ?? []).filter(
    stay => stay.contractId && stay.modelType !== CheckInModel.ofContract && !keptHouseIds.includes(stay.houseId),
  ).length
}

/** How many contracts go on under the framework that ends. */
export async function countContractsUnder({ id, modelType }: QuitView): Promise<number> {
  if (modelType !== ContractModel.framework) return 0
  return (await okReply(getRenterContractStatusCount({ frameworkId: id })))?.data?.inRentQuantity ?? 0
}
