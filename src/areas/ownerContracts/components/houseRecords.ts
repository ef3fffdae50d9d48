/*
 * Supplies the owner-contract tab of a house's records: how to fetch the entries, word each one
 * and open it. Fetched entries pass through `describeOwnerContract`, which looks up the full
 * contract for those that came without a name. `fromPage` is held by the closure and decides both
 * whether the end date shows and what the detail page is told.
 */
import { jumpTo } from '@/core/navigation'
import { stateLook } from '@/core/codes'
import { filledOf, pick } from '@/core/copy'
import { formatPeriod } from '@/core/date'
import { formatRent } from '@/core/money'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { rentTermsText } from '@/areas/billPlan/rules/payment'
import { onePage, type RecordKind } from '@/areas/houses/components/recordList'
import { ownerlistContractSimpleForHouse, type OwnerContractEntry } from '../api/ofHouse'
import { viewOwnerContract } from '../api/record'
import { OwnerMode, ownerStates } from '../codes'
import { awaitsQuitSignature } from '../rules/ownerQuit'

/** Whoever came from the search for vacant rooms sees the contract's end only with a right of its own. */
export const maySeeOwnerEnd = (fromPage: string | undefined) =>
  fromPage !== 'vacantSearch' || hasMark('mk_house_vacantSearch_ckyzdqr')

/** A house's list of its owners' contracts may tell no more than which they are. */
export async function describeOwnerContract(entry: OwnerContractEntry): Promise<OwnerContractEntry> {
  // A name is taken as the sign that the list told enough, which saves a request for that entry.
  if (entry.name) return entry
  const view = (await okReply(viewOwnerContract({ id: entry.id }, { silent: true })))?.data
  // Without a view the entry stays as it was, so one failed lookup doesn't cost the row.
  if (!view) return entry
  const contract = view.ownerContractViewDTO
  const owner = pick(view.contractSigner, ['name', 'phone', 'managerName', 'managerPhone'])
  // The view calls these `contractMode` and `endTime`, while the rows read `ownerContractMode` and
  // `ownerEndTime`.
  const listed = { ownerContractMode: contract.contractMode, ownerEndTime: contract.endTime }
  // Later spreads win: the signer's details override the contract's, and whatever the list itself
  // had filled in overrides both.
  return { ...entry, ...filledOf({ ...contract, ...listed, ...owner }), ...filledOf(entry) }
}

export const ownerContracts = (fromPage?: string): RecordKind<OwnerContractEntry> => ({
  // An empty `housePid` falls back to the house's own id.
  fetch: ({ houseId, housePid }) =>
    onePage(ownerlistContractSimpleForHouse({ housePid: housePid || houseId }), describeOwnerContract),
  // A shared income shows no rent and reads "分成" as its payment terms, even if a price is stored.
  // A fixed rent of 0 or none leaves the rent blank. The signer's name and phone give way to the
  // manager's when they are empty.
  describe: contract => ({
    name: contract.name || contract.managerName,
    phone: contract.phone || contract.managerPhone,
    phoneMark: 'mk_contract_owner_yzdh',
    auditStatus: contract.auditStatus,
    tag: stateLook(ownerStates, contract.status, contract.statusName),
    lines: [
      [
        '托管期：',
        maySeeOwnerEnd(fromPage)
          ? formatPeriod(contract.beginTime, contract.ownerEndTime)
          : formatPeriod(contract.beginTime, undefined, { openEnd: '****' }),
        contract.price && contract.ownerContractMode !== OwnerMode.sharedRent
          ? formatRent(contract.price, { symbol: true })
          : '',
      ],
      ['付款方式：', contract.ownerContractMode === OwnerMode.sharedRent ? '分成' : rentTermsText(contract)],
      ...(awaitsQuitSignature(contract) ? [['退租：', '待业主签字'] as const] : []),
    ],
  }),
  open: ({ id }) => jumpTo('pages/ownerContract/detail', { goType: 'houseFul', id, fromPage }),
  emptyText: '无业主合同信息',
})
