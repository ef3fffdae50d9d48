import { daysBetween } from '@/core/date'
import { FeeDirection } from '@/areas/bills/codes'
import { OwnerMode, OwnerStatus } from '@/areas/ownerContracts/codes'
import { today } from '../../clock'
import type { Store } from '../../store'
import { addRentBills, dropOpenBills } from '../bills/bills'
import type { OwnerContract, OwnerEnd } from './model'

const SOON = 60
const endStatus: Record<OwnerEnd, OwnerStatus> = {
  quit: OwnerStatus.quit,
  breach: OwnerStatus.breached,
  void: OwnerStatus.void,
  renewed: OwnerStatus.renewed,
}

export function ownerStatus(store: Store, contract: OwnerContract): OwnerStatus {
  if (contract.ended) return endStatus[contract.ended.how]
  if (!contract.isSigned) return OwnerStatus.toSign
  const days = daysBetween(today(store), contract.end)
  return days < 0 ? OwnerStatus.expired : days < SOON ? OwnerStatus.endsSoon : OwnerStatus.inForce
}

/** The one that holds the house now or held it last; void ones never did. */
export const latestOwnerContract = (store: Store, homeId: string): OwnerContract | undefined =>
  store.ownerContracts
    .by('home', homeId)
    .filter(({ ended }) => ended?.how !== 'void')
    .sort((one, other) => other.begin - one.begin)[0]

export type NewOwnerContract = Omit<OwnerContract, 'id' | 'number' | 'createTime' | 'isSigned' | 'mode'> &
  Partial<OwnerContract>

/** The company takes the house over from its owner, whom it then owes the rent. */
export function signOwnerContract(store: Store, contract: NewOwnerContract): OwnerContract {
  const id = store.newId()
  const signed: OwnerContract = {
    mode: OwnerMode.fixedRent,
    isSigned: true,
    ...contract,
    id,
    number: `YZ${id.slice(1)}`,
    createTime: store.now(),
  }
  store.ownerContracts.add(signed)
  if (signed.mode === OwnerMode.fixedRent) {
    const { tenantId, homeId, customerId, begin, end, price, deposit, periodMonth } = signed
    addRentBills(store, {
      tenantId,
      customerId,
      begin,
      end,
      price,
      deposit,
      periodMonth,
      source: 'ownerContract',
      sourceId: id,
      roomIds: [homeId],
      direction: FeeDirection.pay,
    })
  }
  return signed
}

export function endOwnerContract(store: Store, contract: OwnerContract, how: OwnerEnd, reason: string): void {
  contract.ended = { how, time: store.now(), reason }
  dropOpenBills(store, contract.id)
}
