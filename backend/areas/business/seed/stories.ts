/*
 * Gives a room its past and present by running the ordinary actions for signing, paying, quitting,
 * booking and checking in. `at` hands them a store whose clock stands at an earlier time, so the
 * records carry the dates they would have had. Most stories are a call to `lease` with another
 * first day, which signs the contract and then pays its bills up to today. `usualStory` draws one
 * of the names by weight, and the caller plays it on a `Stage`.
 */
import type { Fen } from '../../../../src/core/money'
import { addDays, addMonths, at, today } from '../../../clock'
import type { Store } from '../../../store'
import { dictionaryEntries } from '../../../core/dictionaries'
import type { Room } from '../../houses/model'
import type { Chance } from '../../houses/seed/chance'
import type { People } from '../../houses/seed/people'
import { collectBill } from '../../bills/bills'
import { checkIn } from '../../checkIns/actions'
import { quitTenantContract, signTenantContract, type NewTenantContract } from '../../tenantContracts/actions'
import type { Approval, TenantContract } from '../model'
import { book } from '../../reservations/actions'

/**
 * All that a story needs about one room and the company around it. `chance` and `people` are
 * shared between stages, so stories draw from the same source one after the other.
 */
export interface Stage {
  store: Store
  chance: Chance
  people: People
  room: Room
  signEmpId: string
  accountantId: string
}

const HOUR = 3_600_000
const methods = dictionaryEntries('payMethod')
  .slice(0, 4)
  .map(({ id }) => id)
/**
 * The lock stories read the first and the fifth reason, so the dictionary needs at least five.
 */
const lockReasons = dictionaryEntries('lockReason').map(({ id }) => id)

interface Lease {
  begin: number
  months?: number
  /** How many of the latest bills are still unpaid. */
  unpaid?: number
  /**
   * Laid over the contract's fields last, so it wins over the drawn period and any other default.
   */
  more?: Partial<NewTenantContract>
}

/**
 * Negative days lie in the past.
 */
const inDays = ({ store }: Stage, days: number) => addDays(today(store), days)

/** Everything that was due before today is paid on its day, but for the last ones. */
export function payBills(store: Store, chance: Chance, sourceId: string, empId: string, unpaid = 0): void {
  // A bill due today is left open. The unpaid ones are cut from the end, which takes the bills to
  // be in order of their due day: of 5 with `unpaid` 2, the first 3 are paid. `unpaid` must not
  // exceed the number due, since `slice` counts a negative end from the back.
  const due = store.business.bills.by('source', sourceId).filter(bill => bill.due < today(store))
  for (const bill of due.slice(0, due.length - unpaid)) {
    collectBill(at(store, bill.due + 10 * HOUR), { billId: bill.id, methodId: chance.pick(methods), empId })
  }
}

function lease(
  { store, chance, people, room, signEmpId, accountantId }: Stage,
  { begin, months = 12, unpaid, more }: Lease,
): TenantContract {
  // A lease that has begun was signed at eleven on the day before. One that begins today or later
  // is signed now, so no signature lies in the future.
  const signedAt = begin < today(store) ? addDays(begin, -1) + 11 * HOUR : store.now()
  const contract = signTenantContract(at(store, signedAt), {
    tenantId: room.home.tenantId,
    roomIds: [room.id],
    customerId: people.person().id,
    begin,
    end: addDays(addMonths(begin, months), -1),
    price: room.price,
    periodMonth: chance.pick([1, 1, 3]),
    signEmpId,
    ...more,
  })
  // The bills are found through the contract's id, so this has to follow the signing.
  payBills(store, chance, contract.id, accountantId, unpaid)
  return contract
}

/** Somebody lived here and left so many days ago. */
function formerTenant(stage: Stage, daysAgo: number): void {
  const { store, signEmpId } = stage
  // Begins a full year before the tenant left, so the term is just over by then: for 45 days ago
  // it starts 410 days ago.
  const { id } = lease(stage, { begin: inDays(stage, -daysAgo - 365) })
  const time = addDays(today(store), -daysAgo)
  quitTenantContract(at(store, time), { id, time, reason: '到期不续', empId: signEmpId })
}

function reserve({ store, people, room, signEmpId, accountantId }: Stage, isPaid: boolean): void {
  // Booking and payment both happen two days ago; without payment the bill stays open.
  const before = at(store, addDays(store.now(), -2))
  const money: Fen = 50_000
  const { id } = book(before, {
    tenantId: room.home.tenantId,
    roomId: room.id,
    customerId: people.person().id,
    money,
    signDate: addDays(today(store), 6),
    signEmpId,
  })
  if (isPaid)
    for (const bill of store.business.bills.by('source', id))
      collectBill(before, { billId: bill.id, empId: accountantId })
}

/**
 * Makes a new object with an id of its own on every call, so no two contracts share an approval.
 */
const approvalBy = ({ store, signEmpId, accountantId }: Stage, status: Approval['status']): Approval => ({
  instanceId: store.newId(),
  scene: 10,
  status,
  submitterId: signEmpId,
  approverIds: [accountantId],
})

/** What can have happened to a room. */
export const stories = {
  vacant: stage => formerTenant(stage, stage.chance.between(1, 45)),
  neverLet: () => {},
  let: stage => void lease(stage, { begin: inDays(stage, -stage.chance.between(20, 320)) }),
  // At least 100 days of monthly bills leave enough behind to keep one or two of them unpaid.
  overdue: stage =>
    void lease(stage, {
      begin: inDays(stage, -stage.chance.between(100, 300)),
      unpaid: stage.chance.between(1, 2),
      more: { periodMonth: 1 },
    }),
  // Three months back to the day, with monthly periods, makes a new period start today; `payBills`
  // leaves a bill due today open.
  dueToday: stage => void lease(stage, { begin: addMonths(inDays(stage, 0), -3), more: { periodMonth: 1 } }),
  // With 10 drawn the lease began 355 days ago and has about 9 days left.
  endsSoon: stage => void lease(stage, { begin: inDays(stage, -365 + stage.chance.between(3, 26)) }),
  // The term is over but nobody has quit, so the contract has no `ended`.
  expired: stage => void lease(stage, { begin: inDays(stage, -365 - stage.chance.between(2, 20)) }),
  movesIn: stage => void lease(stage, { begin: inDays(stage, stage.chance.between(2, 9)) }),
  signedToday: stage => void lease(stage, { begin: inDays(stage, 0) }),
  unsigned: stage => void lease(stage, { begin: inDays(stage, 1), more: { isSigned: false } }),
  toConfirm: stage => void lease(stage, { begin: inDays(stage, -1), more: { awaitsConfirmation: true } }),
  // The approval is set on the contract after `lease` has signed it and paid what was due; `void`
  // drops the value of the assignment.
  inApproval: stage => void (lease(stage, { begin: inDays(stage, 0) }).approval = approvalBy(stage, 1)),
  rejected: stage => void (lease(stage, { begin: inDays(stage, 0) }).approval = approvalBy(stage, 5)),
  approved: stage => void (lease(stage, { begin: inDays(stage, -12) }).approval = approvalBy(stage, 9)),
  // The first lease ends in about 14 days and the next begins in 18, so the two do not overlap.
  nextTenant: stage => {
    lease(stage, { begin: inDays(stage, -350) })
    lease(stage, { begin: inDays(stage, 18) })
  },
  /** Enough of everything for second pages. */
  busy: stage => {
    // The former tenant left 350 days ago, ten days before the present lease begins.
    formerTenant(stage, 350)
    lease(stage, { begin: inDays(stage, -340), unpaid: 1, more: { periodMonth: 1 } })
  },
  booked: stage => reserve(stage, true),
  bookedUnpaid: stage => reserve(stage, false),
  // Lives here without a contract: no `contractId` is passed. The stay began 15 days ago and
  // covers 60 days, counting the first and the last.
  lodger: ({ store, people, room, signEmpId }) => {
    const begin = addDays(today(store), -15)
    checkIn(at(store, begin), {
      tenantId: room.home.tenantId,
      roomId: room.id,
      customerId: people.person().id,
      begin,
      end: addDays(begin, 59),
      price: room.price,
      signEmpId,
    })
  },
  setLet: ({ room }) => void (room.setStatus = 3),
  configuring: ({ room }) => void (room.setStatus = 4),
  closed: ({ room }) => void (room.setStatus = 8),
  // Without `begin` and `end` the lock has no time limit, unlike the next one.
  locked: ({ room, signEmpId }) =>
    void (room.lock = { reasonId: lockReasons[0]!, comment: '卫生间漏水，维修后再出租', empId: signEmpId }),
  lockedForAWhile: ({ store, room, signEmpId }) => {
    const day = today(store)
    // The lock began two days ago and ends in five, so today falls within it.
    room.lock = {
      reasonId: lockReasons[4]!,
      comment: '为老客户预留',
      begin: addDays(day, -2),
      end: addDays(day, 5),
      empId: signEmpId,
    }
  },
} satisfies Record<string, (stage: Stage) => void>

/**
 * Taken from the keys, so a new story can be used in samples and weights as soon as it is written
 * above.
 */
export type Story = keyof typeof stories

/** How often each happens where nothing special is wanted. */
const usual: [Story, number][] = [
  ['let', 56],
  ['overdue', 6],
  ['endsSoon', 7],
  ['expired', 3],
  ['vacant', 12],
  ['neverLet', 2],
  ['booked', 2],
  ['configuring', 3],
  ['movesIn', 2],
  ['locked', 2],
  ['closed', 1],
  ['dueToday', 2],
  ['approved', 2],
]
/**
 * Repeats each name as often as its weight, so that an even pick follows the weights. They add up
 * to 100 and can be read as percentages.
 */
const usualStories = usual.flatMap(([story, times]) => Array.from({ length: times }, () => story))

export const usualStory = (chance: Chance): Story => chance.pick(usualStories)
