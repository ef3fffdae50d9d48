/*
 * Adds the smaller records around a room that already has its history: work orders, applications,
 * devices, notes, appointments and entrance guards, and puts bills into various states. Each
 * function takes a `Stage`, which names the room and carries the store and the shared source of
 * chance. Those that depend on a tenant look up the current contract, so they have to run after
 * the stories that sign contracts. Dates are counted back from the store's clock, which keeps the
 * data recent whenever it is seeded.
 */
import { addDays, at, today } from '../../../clock'
import { logChange } from '../../houses/log'
import { collectBill } from '../../bills/bills'
import { customerOf } from '../../people/customers'
import { currentContract } from '../../tenantContracts/actions'
import type { ApplicationKind, Flow, WorkOrderKind } from '../model'
import type { Stage } from './stories'

const HOUR = 3_600_000
const lockBrands = [
  [1, '科技侠'],
  [2, '果加'],
  [8, '云丁'],
] as const
const visitTimes = ['上午', '下午', '晚上']

const contents: Record<WorkOrderKind, string[]> = {
  repair: ['空调不制冷', '水龙头漏水', '门锁没电', '马桶堵塞', '灯不亮'],
  clean: ['入住前保洁', '深度保洁', '公区日常保洁'],
  distribution: ['申请更换床垫', '申请加一把椅子'],
  universal: ['协助搬家', '快递代收', '抄表'],
  complaint: ['楼上噪音', '维修不及时'],
}

export function addWorkOrder(
  { store, chance, people, room }: Stage,
  kind: WorkOrderKind,
  daysAgo: number,
  status: 1 | 2 | 3 | 4 | 5,
): void {
  // The current tenant is the one who asks; for a room without a contract a new person is made up.
  const contract = currentContract(store, room.id)
  const { name, phone } = contract ? customerOf(store, contract) : people.person()
  // With `daysAgo` 2 and 3 hours drawn, the order was made 51 hours ago and the visit is due
  // yesterday. With 0 the visit is tomorrow.
  store.business.workOrders.add({
    id: store.newId(),
    tenantId: room.home.tenantId,
    kind,
    roomId: room.id,
    applyName: name,
    applyPhone: phone,
    content: chance.pick(contents[kind]),
    status,
    createTime: store.now() - daysAgo * 24 * HOUR - chance.between(1, 9) * HOUR,
    visitDate: addDays(today(store), 1 - daysAgo),
    visitTimePart: chance.pick(visitTimes),
  })
}

/**
 * The type that a room's tag carries for each kind of application.
 */
const tagOf = { quit: 1, sublet: 2, change: 3, extend: 4 } as const

/** An application that waits marks the room, as if the tenant had told the steward. */
export function addApplication(
  { store, room }: Stage,
  kind: ApplicationKind,
  daysAgo: number,
  status: 1 | 2 | 3 | 9,
  targetRoomId?: string,
): void {
  const contract = currentContract(store, room.id)
  // Only a tenant can apply, so a vacant room is skipped without an error and callers need not
  // check first.
  if (!contract) return
  // The date lies 20 days after the application: one made 5 days ago is for 15 days from today.
  const time = addDays(today(store), 20 - daysAgo)
  store.business.applications.add({
    id: store.newId(),
    tenantId: room.home.tenantId,
    kind,
    contractId: contract.id,
    roomId: room.id,
    status,
    time,
    months: 12,
    targetRoomId,
    createTime: store.now() - daysAgo * 24 * HOUR,
  })
  // A room holds one tag, so a later waiting application replaces the tag of an earlier one.
  // Passed, rejected and void ones leave it alone.
  if (status === 1) room.tag = { type: tagOf[kind], time }
}

/**
 * The remainders of `number` decide what a room gets, which gives a fixed mix. Ids are built from
 * the room's id, so calling this twice for one room would repeat them.
 */
export function addDevices({ store, chance, room }: Stage, number: number): void {
  const { doorLocks, meters } = store.business
  const [brand, brandName] = chance.pick(lockBrands)
  // Three rooms in four have a lock. Numbers 4, 13 and 22 get one at 12 power, and 5 and 16 one
  // that is offline.
  if (number % 4 !== 3) {
    const power = number % 9 === 4 ? 12 : chance.between(35, 100)
    doorLocks.add({
      id: `lock_${room.id}`,
      roomId: room.id,
      brand,
      brandName,
      sn: `SN${100_000 + number * 37}`,
      isOnline: number % 11 !== 5,
      power,
    })
  }
  // Two rooms in three have an electricity meter; number 7 is the first whose supply is cut off.
  if (number % 3 !== 2)
    meters.add({
      id: `electric_${room.id}`,
      roomId: room.id,
      isOnline: true,
      isCutOff: number % 23 === 7,
      reading: chance.between(200, 9000),
    })
  if (number % 5 < 2)
    meters.add({
      id: `water_${room.id}`,
      roomId: room.id,
      water: 1,
      isOnline: true,
      isCutOff: false,
      reading: chance.between(10, 400),
    })
  // A number that ends in 1 also leaves 1 when divided by 5, so a room with a hot water meter has
  // a cold one too.
  if (number % 10 === 1)
    meters.add({
      id: `hot_${room.id}`,
      roomId: room.id,
      water: 2,
      isOnline: true,
      isCutOff: false,
      reading: chance.between(5, 90),
    })
}

const notes = [
  '电话沟通，客户周末来看房',
  '已带看，客户对采光满意',
  '提醒租客按时交租',
  '房间窗帘已更换',
  '客户嫌价格偏高，可谈',
]

export function addNotes({ store, chance, room, signEmpId }: Stage, count: number): void {
  // Counts down so that the oldest note is added first. Notes lie three days apart, so the extra
  // one to nine hours cannot change their order.
  for (let index = count; index > 0; index--) {
    const createTime = store.now() - index * 3 * 24 * HOUR - chance.between(1, 9) * HOUR
    store.houses.followUps.add({
      id: store.newId(),
      roomId: room.id,
      content: chance.pick(notes),
      fileIds: [],
      createTime,
      empId: signEmpId,
      isManual: true,
    })
  }
  // The price is in fen, hence the division: 350000 logs a change from 3600 to 3500 yuan. Only the
  // log entry is written here; the room's price stays as it is.
  logChange(
    at(store, store.now() - 60 * 24 * HOUR),
    room,
    1,
    `租金由${room.price / 100 + 100}元/月调整为${room.price / 100}元/月`,
    signEmpId,
  )
}

/** The bills that are still to come, one in each state that a bill can be in. */
export function spreadBillStates({ store, room, accountantId }: Stage): void {
  // The room has to have a current contract; there is no fallback here.
  const contract = currentContract(store, room.id)!
  // Takes the first five bills due after today. With fewer, the last names are undefined and their
  // states are left out.
  const [partlyPaid, underWay, locked, badDebt, dropped] = store.business.bills
    .by('source', contract.id)
    .filter(bill => bill.due > today(store))
  if (partlyPaid) collectBill(store, { billId: partlyPaid.id, money: 50_000, empId: accountantId })
  // Status 0 means the flow still waits to be entered. It is written onto the object that
  // `collectBill` returns, so this relies on getting the stored flow and not a copy.
  if (underWay)
    Object.assign(collectBill(store, { billId: underWay.id, empId: accountantId }), {
      status: 0,
    } satisfies Partial<Flow>)
  if (locked) locked.isLocked = true
  if (badDebt) badDebt.closed = 'badDebt'
  if (dropped) dropped.closed = 'void'
}

/**
 * A slot of two hours from ten o'clock; `inDays` 0 means today.
 */
export function addAppointment({ store, people, room }: Stage, inDays: number, status: 1 | 2 | 3 | 9): void {
  const begin = addDays(today(store), inDays) + 10 * HOUR
  const { tenantId } = room.home
  store.business.appointments.add({
    id: store.newId(),
    tenantId,
    roomId: room.id,
    customerId: people.person().id,
    status,
    begin,
    end: begin + 2 * HOUR,
  })
}

/** Gates on the way in: of the community, of a building and of one of its units. */
export function addEntranceGuards({ store, room }: Stage): void {
  const { tenantId, communityId, buildingNo, unit } = room.home
  // The fields that do not apply to a level stay empty: a community gate has neither building nor
  // unit, a building gate no unit.
  const places = [
    [1, '', ''],
    [2, buildingNo, ''],
    [3, buildingNo, unit],
  ] as const
  for (const [locationType, building, door] of places) {
    const id = store.newId()
    store.business.entranceGuards.add({
      id,
      tenantId,
      locationType,
      communityId,
      buildingNo: building,
      unit: door,
      brand: 1,
      brandName: '大华',
      sn: `MJ${id.slice(1)}`,
      uuid: `GUARD-${id}`,
    })
  }
}
