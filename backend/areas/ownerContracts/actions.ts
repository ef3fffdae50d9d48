import { daysBetween } from '../../../src/core/date'
import { today } from '../../clock'
import type { Store } from '../../store'
import { addRentBills, dropOpenBills } from '../bills/bills'
import type { OwnerContract, OwnerEnd } from '../business/model'

const SOON = 60
const endStatus: Record<OwnerEnd, number> = { quit: 5, breach: 6, void: 7, renewed: 8 }

export const ownerStatusNames: Record<number, string> = {
  1: '待签字',
  2: '合约中',
  3: '即将到期',
  4: '已到期',
  5: '正常退',
  6: '违约退',
  7: '已作废',
  8: '已续约',
}

export function ownerStatus(store: Store, contract: OwnerContract): number {
  if (contract.ended) return endStatus[contract.ended.how]
  if (!contract.isSigned) return 1
  const days = daysBetween(today(store), contract.end)
  return days < 0 ? 4 : days < SOON ? 3 : 2
}

/** The one that holds the house now or held it last; void ones never did. */
export const latestOwnerContract = (store: Store, homeId: string): OwnerContract | undefined =>
  store.business.ownerContracts
    .by('home', homeId)
    .filter(({ ended }) => ended?.how !== 'void')
    .sort((one, other) => other.begin - one.begin)[0]

export type NewOwnerContract = Omit<OwnerContract, 'id' | 'number' | 'createTime' | 'isSigned' | 'mode'> &
  Partial<OwnerContract>

/** The company takes the house over from its owner, whom it then owes the rent. */
export function signOwnerContract(store: Store, contract: NewOwnerContract): OwnerContract {
  const id = store.newId()
  const signed: OwnerContract = {
    mode: 1,
    isSigned: true,
    ...contract,
    id,
    number: `YZ${id.slice(1)}`,
    createTime: store.now(),
  }
  store.business.ownerContracts.add(signed)
  if (signed.mode === 1) {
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
      direction: 2,
    })
  }
  return signed
}

export function endOwnerContract(store: Store, contract: OwnerContract, how: OwnerEnd, reason: string): void {
  contract.ended = { how, time: store.now(), reason }
  dropOpenBills(store, contract.id)
}
