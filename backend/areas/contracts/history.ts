import type { ChangedField, DiffValues, PastBill } from '@/areas/contracts/api'
import { ChangeType, type Party } from '@/areas/contracts/codes'
import { parties } from '@/areas/contracts/rules/parties'
import { billStates } from '@/areas/bills/codes'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { payerOf, stateOf } from '../bills/state'
import { addFollowUp } from '../followUps/actions'
import type { Change, Delay, Reset } from './model'

// What is written into a contract's records. Whoever changes a contract calls these.

type New<Entry> = Omit<Entry, 'id' | 'createTime'>

const stamp = (store: Store) => ({ id: store.newId(), createTime: store.now() })

/** A line among the contract's notes that nobody can remove. */
export function noteOnContract(
  store: Store,
  party: Party,
  { id, tenantId }: { id: string; tenantId: string },
  empId: string,
  content: string,
): void {
  addFollowUp(store, { tenantId, family: parties[party].followUps, bizId: id, empId, content })
}

const billsNow = (store: Store, contractId: string): PastBill[] =>
  store.bills
    .by('source', contractId)
    .filter(({ closed }) => closed !== 'void')
    .map(bill => {
      const { status, total } = stateOf(store, bill)
      const { payerName, payerPhone } = payerOf(store, bill)
      return {
        id: bill.id,
        billName: bill.name,
        billStatusName: billStates[status].text,
        payerName,
        payerPhone,
        totalMoney: total,
        beginTime: bill.begin,
        endTime: bill.end,
        predictTime: bill.due,
        comment: bill.comment,
      }
    })

/** Runs `reset`, and keeps the contract's bills as they were before and after it. */
export function recordReset(
  store: Store,
  entry: Pick<Reset, 'contractId' | 'empId' | 'comment' | 'valuesBefore'>,
  reset: () => void,
): Reset {
  const beforeBillList = billsNow(store, entry.contractId)
  reset()
  const afterBillList = billsNow(store, entry.contractId)
  return store.contractResets.add({ ...entry, ...stamp(store), beforeBillList, afterBillList })
}

/** The app tells of these whenever a record holds them, so those that stayed as they were are left out. */
const toldWhenPresent = [['beginTime', 'endTime'], ['price'], ['predictBeginTime', 'predictEndTime']]

/** `before` and `after` hold the same keys, by the names that `describeChange` reads. */
export function recordChange(
  store: Store,
  entry: Omit<New<Change>, 'fields' | 'changeType'> & { changeType?: ChangeType },
  before: DiffValues,
  after: DiffValues,
): Change {
  const all = Object.keys(after).map((key): ChangedField => {
    const [original, newValue] = structuredClone([before[key], after[key]])
    return { key, original, newValue, change: flag(JSON.stringify(original) !== JSON.stringify(newValue)) }
  })
  const untold = toldWhenPresent.filter(keys => !all.some(({ key, change }) => change && keys.includes(key))).flat()
  const fields = all.filter(({ key }) => !untold.includes(key))
  return store.contractChanges.add({ changeType: ChangeType.terms, ...entry, ...stamp(store), fields })
}

export const recordDelay = (store: Store, entry: New<Delay>): Delay =>
  store.contractDelays.add({ ...entry, ...stamp(store) })
