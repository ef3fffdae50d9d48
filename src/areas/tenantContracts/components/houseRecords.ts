import { jumpTo } from '@/core/navigation'
import { stateLook } from '@/core/codes'
import { formatPeriod } from '@/core/date'
import { formatRent } from '@/core/money'
import { CustomerType } from '@/areas/people/codes'
import { onePage, type RecordKind } from '@/areas/houses/components/recordList'
import { renterContractList, type ContractEntry } from '../api/ofHouse'
import { tenantStates } from '../codes'
import { contactPhone } from '../rules/record'
import { rentTermsText } from '../rules/rentTerms'

export const tenantContracts = (houseType: number): RecordKind<ContractEntry> => ({
  fetch: ({ houseId, housePid }) => onePage(renterContractList({ houseId, housePid })),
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
  open: ({ id }) => jumpTo('pages/contract/tenant/detail', { goType: 'houseFul', id, houseType }),
  emptyText: '无租客合同信息',
})
