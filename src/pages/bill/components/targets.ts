/*
 * Finds the contracts of a house and lets people choose whom a bill is made out to. Requests go
 * through `askContracts`, and their results are then narrowed to the contract in force today, to
 * those that aren't refused, or to a list that shows why some are. One table of refusals serves
 * all three, so a standing added there changes them together.
 */
import { listHouseContracts, type HouseContract } from '@/areas/bills/api/editing'
import { BillParty, ContractStanding, TargetSearch } from '@/areas/bills/codes'
import type { BillTarget } from '@/areas/bills/rules/targets'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { formatDate, formatPeriod, getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply, type CallOptions } from '@/core/request'

const refusals: Partial<Record<ContractStanding, string>> = {
  [ContractStanding.quit]: '合同已退租',
  [ContractStanding.void]: '合同已作废',
  [ContractStanding.unapproved]: '合同未审批通过',
}

export const noContractText = (party: BillParty) =>
  party === BillParty.owner ? '该房源下未检索到业主合同' : '该房源下未检索到租客合同'

type House = Pick<BillTarget, 'houseId' | 'housePid'>

/** Tenants rent a room, owners let the house that it belongs to. */
export function askContracts({ houseId = '', housePid }: House, bizType: BillParty, options?: CallOptions) {
  // Owners are looked up by `housePid`; a house without one is asked for by its own id.
  const id = bizType === BillParty.owner ? housePid || houseId : houseId
  return listHouseContracts({ houseId: id, bizType }, options)
}
const contractsOf = async (house: House, party: BillParty) => (await okReply(askContracts(house, party)))?.data

/** After a renewal the contract before may still count as running. */
export function presentOf(contracts: readonly HouseContract[] = []): HouseContract | undefined {
  const today = getNowDay()
  // Whole days are compared and both ends count, so a contract that ends today is still present.
  const isPresent = ({ beginTime, endTime, status }: HouseContract) =>
    !refusals[status] && formatDate(beginTime) <= today && formatDate(endTime) >= today
  // With none in force the first is proposed whatever its standing, and an empty list gives
  // undefined.
  return contracts.find(isPresent) ?? contracts[0]
}

/** The contracts of a house that bills can be made out to. */
export const runningContracts = async (house: House, party: BillParty): Promise<HouseContract[]> =>
  (await contractsOf(house, party))?.filter(({ status }) => !refusals[status]) ?? []

/** Something can still be advanced for those who have left: `takesAll`. */
export async function chooseContract(
  house: House,
  party: BillParty,
  { takesAll = false } = {},
): Promise<BillTarget | undefined> {
  const contracts = await contractsOf(house, party)
  // Without a reply `contracts` is undefined and nothing is said here; just an empty list brings
  // the toast.
  if (!contracts?.length) return void (contracts && toast(noContractText(party)))
  const choices = contracts.map(contract => ({
    value: contract,
    title: [contract.name, contract.phone].filter(Boolean).join('-'),
    lines: [formatPeriod(contract.beginTime, contract.endTime)],
    refusal: takesAll ? undefined : refusals[contract.status],
  }))
  return (
    (await chooseRecord({ title: party === BillParty.owner ? '选择业主合同' : '选择租客合同', choices })) ?? undefined
  )
}

/**
 * Any party but house and owner is searched for as a tenant.
 */
export const searchOf = (party: BillParty) =>
  party === BillParty.house ? TargetSearch.house : party === BillParty.owner ? TargetSearch.owner : TargetSearch.tenant

export function searchTarget(party: BillParty, present: BillTarget | undefined) {
  if (party === BillParty.project) return open('pages/bill/selectProject')
  if (party === BillParty.checkIn) return open('pages/bill/selectCheckIn')
  return open(
    'pages/bill/searchInfo',
    { bizType: searchOf(party), houseOnOff: 0 },
    { keyword: present?.name ?? present?.fullAddress },
  )
}
