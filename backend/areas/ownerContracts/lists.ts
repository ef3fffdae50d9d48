/*
 * Turns stored owner contracts into list entries for a house and reports the period that its
 * latest contract covers. A request's house id is first resolved to a home, whose id then selects
 * contracts through the table's home key. Both list requests share that path and differ in the
 * rights they ask for.
 */
import {
  getOwnerContractPeriod,
  ownerContractList,
  ownerlistContractSimpleForHouse,
  type OwnerContractEntry,
} from '@/areas/ownerContracts/api/ofHouse'
import { ownerStates } from '@/areas/ownerContracts/codes'
import { withRight } from '../../checks'
import { answer, type Context } from '../../context'
import { newestFirst } from '../../queries'
import { auditOf } from '../approvals/state'
import { findRoom } from '../houses/rooms'
import { customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { latestOwnerContract, ownerStatus, quitStateOf } from './state'
import type { OwnerContract } from './model'

export function toOwnerContract({ store, me }: Context, contract: OwnerContract): OwnerContractEntry {
  const { id, begin, end, price, deposit, depositMonth, periodMonth, mode } = contract
  // Name and phones come from the customer's record, not from the contract's signer. Both numbers
  // pass through phoneFor with the current employee, so what is shown depends on who asks.
  const { name, phone, managerName, managerPhone } = customerOf(store, contract)
  const status = ownerStatus(store, contract)
  // Spread order matters: the fields named here win over those of auditOf, and those of
  // quitStateOf win over everything before them.
  return {
    ...auditOf(store, me, id),
    id,
    contractNo: contract.number,
    status,
    statusName: ownerStates[status].text,
    name,
    phone: phoneFor(me, 'owner', phone),
    managerName,
    managerPhone: phoneFor(me, 'owner', managerPhone),
    beginTime: begin,
    endTime: end,
    ownerEndTime: end,
    price,
    deposit,
    depositMonth,
    periodMonth,
    ownerContractMode: mode,
    ...quitStateOf(contract),
  }
}

function contractsOfHouse(housePid: string, context: Context): OwnerContractEntry[] {
  const { home } = findRoom(context, housePid)
  return newestFirst(context.store.ownerContracts.by('home', home.id)).map(contract =>
    toOwnerContract(context, contract),
  )
}

/** Tenants may come a little before the owner's contract begins, and never stay beyond it. */
const EARLY_DAYS = 7

export const ownerListHandlers = [
  ...withRight('mk_contract_owner', [
    answer(ownerlistContractSimpleForHouse, ({ housePid }, context) => contractsOfHouse(housePid, context)),
  ]),
  ...withRight(
    ['mk_contract_owner', 'mk_contract_owner_ck'],
    [answer(ownerContractList, ({ housePId }, context) => contractsOfHouse(housePId, context))],
  ),
  answer(getOwnerContractPeriod, ({ housePid }, context) => {
    const contract = latestOwnerContract(context.store, findRoom(context, housePid).home.id)
    // A home without an owner contract yields undefined instead of an error. Otherwise beginTime
    // stays the contract's own date and the 7 early days are sent beside it, not subtracted.
    if (!contract) return undefined
    return {
      beginTime: contract.begin,
      endTime: contract.end,
      isEarlyBegin: 1,
      earlyBeginDay: EARLY_DAYS,
      isLateEnd: 0,
    }
  }),
]
