/*
 * Answers requests for tenant contracts, as lists or one at a time, by turning each stored
 * contract into the same kind of entry. `toContract` joins the contract with its customer, status,
 * approval and first room; the handlers choose the contracts and override single fields. Lists
 * start from rooms, so where several rooms are asked for, a contract that holds more than one of
 * them has to be reduced to a single entry.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import {
  listNoBreakByHouseId,
  listNoBreakByHousePid,
  renterContractList,
  viewBaseInfo,
  type ContractEntry,
} from '@/areas/tenantContracts/api/ofHouse'
import { tenantStates } from '@/areas/tenantContracts/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { flag, newestFirst } from '../../queries'
import { auditOf, auditStatusOf } from '../approvals/state'
import { anyRoom, findRoom, scopeOf } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { findContract, openContracts, tenantStatus } from './actions'
import type { TenantContract } from './model'
import { addressOfContract } from './view'

/**
 * The result depends on who asks, since approval fields and phones are worked out for `me`. The
 * approval fields are spread first, so a field of the same name set further down wins.
 */
export function toContract(context: Context, contract: TenantContract): ContractEntry {
  const { store, me } = context
  const { id, begin, end, createTime, price, deposit, depositMonth, periodMonth, modelType, contractType } = contract
  const { name, phone, gender, type, managerName, managerPhone } = customerOf(store, contract)
  const status = tenantStatus(store, contract)
  // The first room alone gives the name and, where it is found, the department; otherwise the
  // department comes from the contract's details.
  const { roomName } = placeOf(store, contract.roomIds[0])
  return {
    ...auditOf(store, me, id),
    id,
    contractId: id,
    contractNo: contract.number,
    status,
    statusName: tenantStates[status].text,
    modelType,
    contractType,
    frameworkId: contract.details.frameworkId,
    auditingAllowObsolete: flag(auditStatusOf(store, id) === AuditStatus.passed),
    transitionType: flag(contract.renewedBy),
    deptId: anyRoom(store, contract.roomIds[0])?.home.deptId ?? contract.details.deptId,
    tenantId: contract.customerId,
    customerType: type,
    name,
    phone: phoneFor(me, 'tenant', phone),
    gender,
    managerName,
    managerPhone: phoneFor(me, 'tenant', managerPhone),
    roomName,
    fullAddress: addressOfContract(store, contract),
    beginTime: begin,
    endTime: end,
    createTime,
    price,
    deposit,
    depositMonth,
    periodMonth,
  }
}

export const tenantListHandlers = [
  ...withRight('mk_contract_renter', [
    answer(renterContractList, (query, context) => {
      const { store } = context
      const asked = scopeOf(context, query)
      // A contract with three of the rooms asked for comes up three times, and the set keeps it
      // once.
      const contracts = new Set(asked.flatMap(id => store.tenantContracts.by('room', id)))
      return newestFirst([...contracts]).map(contract => {
        // Replaces the first room's name: if a contract has rooms A, B and C and only B and C are
        // asked for, it reads `B、C`.
        const rooms = contract.roomIds.filter(id => asked.includes(id)).map(id => placeOf(store, id).roomName)
        return { ...toContract(context, contract), roomName: rooms.join('、') }
      })
    }),
  ]),
  answer(listNoBreakByHouseId, ({ id }, context) =>
    openContracts(context.store, findRoom(context, id).id).map(contract => ({
      ...toContract(context, contract),
      // The gateway names it by `id` alone, and not what it follows.
      contractId: '',
      frameworkId: undefined,
    })),
  ),
  answer(listNoBreakByHousePid, ({ id }, context) => {
    const contracts = scopeOf(context, { housePid: id }).flatMap(roomId => openContracts(context.store, roomId))
    // The set compares the records themselves, so it has to be applied before `toContract` makes a
    // new object of each.
    return [...new Set(contracts)].map(contract => toContract(context, contract))
  }),
  ...withRight(
    ['mk_contract_renter', 'mk_contract_tenant_ck'],
    [answer(viewBaseInfo, ({ id }, context) => toContract(context, findContract(context, id)))],
  ),
]
