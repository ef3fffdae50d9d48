/*
 * Supplies the tenant contracts of a house as a list of records: it requests them, completes
 * sparse entries, turns an entry into the texts of its card and opens the detail page. The
 * asynchronous describe is handed over together with the request and may ask for a contract's
 * view. The describe inside the record kind is synchronous and merely formats the fields that it
 * is given.
 */
import { jumpTo } from '@/core/navigation'
import { stateLook } from '@/core/codes'
import { filledOf, pick } from '@/core/copy'
import { formatPeriod } from '@/core/date'
import { formatRent } from '@/core/money'
import { okReply } from '@/core/request'
import { CustomerType } from '@/areas/people/codes'
import { onePage, type RecordKind } from '@/areas/houses/components/recordList'
import { renterContractList, type ContractEntry } from '../api/ofHouse'
import { getTenantContractView } from '../api/record'
import { tenantStates } from '../codes'
import { contactPhone } from '../rules/record'
import { rentTermsText } from '@/areas/billPlan/rules/payment'

/** A house's list of contracts may tell no more than which they are. */
async function describe(entry: ContractEntry): Promise<ContractEntry> {
  // An entry with a name counts as complete and costs no further request. Without a view the entry
  // is kept as it came, so a failed lookup does not drop the contract.
  if (entry.name) return entry
  const view = (await okReply(getTenantContractView({ id: entry.id }, { silent: true })))?.data
  if (!view) return entry
  const tenant = pick(view.contractSigner, ['customerType', 'name', 'phone', 'gender', 'managerName', 'managerPhone'])
  // The order decides: the signer's fields override the contract's, and what the entry itself has
  // filled in overrides both.
  return { ...entry, ...filledOf({ ...view.renterContractViewDTO, ...tenant }), ...filledOf(entry) }
}

export const tenantContracts = (houseType: number): RecordKind<ContractEntry> => ({
  fetch: ({ houseId, housePid }) => onePage(renterContractList({ houseId, housePid }), describe),
  describe: contract => ({
    roomName: contract.roomName,
    gender: contract.customerType === CustomerType.enterprise ? undefined : contract.gender,
    name: contract.name || contract.managerName,
    phone: contactPhone(contract),
    phoneMark: 'mk_contract_tenant_zkdh',
    auditStatus: contract.auditStatus,
    tag: stateLook(tenantStates, contract.status, contract.statusName),
    lines: [
      [
        '租期：',
        formatPeriod(contract.beginTime, contract.endTime),
        contract.price ? formatRent(contract.price, { symbol: true }) : '',
      ],
      ['付款方式：', rentTermsText(contract)],
    ],
  }),
  // The houseType given when the record kind was made goes along to the detail page.
  open: ({ id }) => jumpTo('pages/contract/tenant/detail', { goType: 'houseFul', id, houseType }),
  emptyText: '无租客合同信息',
})
