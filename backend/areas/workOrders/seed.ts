/*
 * Fills the store with sample orders by playing them through the same actions that real orders
 * take, instead of writing finished records. A `Story` says how old an order is and how far it
 * gets; `entryFor` makes up the request, and `play` enters, submits, dispatches, completes,
 * accepts and appraises it in that order, stopping at the wanted status. Each step runs on a clock
 * set back to its own moment. Everyday orders are spread over the rooms, rare states are staged in
 * two chosen rooms, and a year of finished orders can be added apart.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import { GoodsOwner } from '@/areas/goods/codes'
import type { ExpenseItem, OrderEntry } from '@/areas/workOrders/api/records'
import {
  AcceptingResult,
  ConsigneeType,
  GoodsChannel,
  OrderSource,
  OrderStatus,
  Undertaker,
  type OrderKind,
} from '@/areas/workOrders/codes'
import { hasVisit, kinds } from '@/areas/workOrders/rules/kinds'
import { usualSlots, wireHour } from '@/areas/workOrders/rules/visits'
import { formatDate } from '@/core/date'
import { at, DAY, HOUR } from '../../clock'
import { entriesBelow, feeSubjectGroups, goodsGroups } from '../../core/dictionaries'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import type { Employee } from '../accounts/model'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { addressOf } from '../houses/rooms'
import { BUSY_ROOM, inEveryRoom, stagesWithAPast, inRoom, MAIN_COMPANY, type Stage } from '../houses/seed/stage'
import { staffOf } from '../houses/staff'
import { contactOf, customerOf } from '../people/customers'
import { currentContract } from '../tenantContracts/actions'
import { acceptOrder, appraiseOrder, cancelOrder, completeOrder, dispatchOrder, submitOrder } from './actions'
import { enterOrder } from './entry'
import type { WorkOrder } from './model'

/** The type, what was asked for, and what was done. */
const cases: Record<OrderKind, [type: string, asked: string, done: string][]> = {
  repair: [
    ['家电', '空调不制冷，开机后只出自然风', '清洗滤网并补充制冷剂，试机正常'],
    ['水路', '洗手台水龙头漏水', '更换阀芯，已不再渗水'],
    ['门锁', '门锁提示电量低，按键没有反应', '更换电池并重新校时'],
    ['厨卫', '马桶堵塞', '已疏通，排水正常'],
    ['电路', '卧室顶灯不亮', '更换灯管和镇流器'],
  ],
  clean: [
    ['入住前保洁', '新租客周末入住，需全屋打扫', '全屋清洁完毕，已通风'],
    ['深度保洁', '厨房油污较重', '厨房、卫生间已深度清洁'],
    ['日常保洁', '每月例行保洁', '地面、台面已清洁，垃圾已带走'],
  ],
  distribution: [
    ['床垫', '原床垫塌陷，申请更换', '已送达并摆放到位'],
    ['椅子', '书桌缺一把椅子', '已送达'],
  ],
  universal: [
    ['搬家协助', '有两件大件行李，需要帮忙搬上楼', '已协助搬运'],
    ['快递代收', '出差期间有三个包裹需要代收', '包裹已放入房间'],
    ['抄表', '月底上门抄水电表', '读数已记录'],
  ],
  complaint: [
    ['邻里噪音', '楼上深夜经常有拖动家具的声音', '已上门沟通，对方同意23点后保持安静'],
    ['维修不及时', '报修三天了还没有人上门', '已致歉并安排师傅当天上门'],
  ],
}

/**
 * Used for the main company only. A kind that isn't listed, such as `universal`, goes to the
 * steward.
 */
const handlers: Partial<Record<OrderKind, string[]>> = {
  repair: ['e138010', 'e138011'],
  clean: ['e138011', 'e138014'],
  distribution: ['e138010'],
  complaint: ['e138014'],
}

/**
 * The name must stand in the fee dictionary exactly as written; an unknown one throws here.
 */
const subject = (name: string) => {
  const { id } = feeSubjectGroups.flatMap(group => group.metaList).find(entry => entry.name === name)!
  return { feeSubjectId: id, feeSubjectName: name }
}

/**
 * Looks for the group that holds the item, as an order line carries the ids of both. An unknown
 * name throws.
 */
function goodsNamed(name: string) {
  const group = goodsGroups.find(({ metaList }) => metaList.some(item => item.name === name))!
  const item = group.metaList.find(entry => entry.name === name)!
  return {
    goodsId: group.id,
    goodsName: group.name,
    goodsSubId: item.id,
    goodsSubName: name,
    quantity: 1,
    price: 26_000,
  }
}

/**
 * Without a status the order stays waiting, and without `by` the room's steward enters it.
 */
interface Story {
  daysAgo: number
  status?: OrderStatus
  by?: Employee
  /**
   * Passed both on completion and on acceptance, so that the two steps agree.
   */
  fees?: ExpenseItem[]
  /** Stars; a complaint with few of them comes back unsolved. */
  star?: number
  /** In place of the room's. */
  typedAddress?: string
}

function entryFor({ store, chance, room }: Stage, kind: OrderKind, [type, asked]: string[], day: number): OrderEntry {
  const contract = currentContract(store, room.id)
  // With a current contract the tenant is the applicant; an empty room's order comes from its
  // maintainer.
  const { name, phone } = contract ? contactOf(customerOf(store, contract)) : staffOf(store, room.home.maintainerId)
  const { types, sources } = kinds[kind]
  const slot = chance.pick(
    kind === 'clean'
      ? [
          { minValue: 8, maxValue: 12 },
          { minValue: 14, maxValue: 18 },
        ]
      : usualSlots,
  )
  const common = {
    ...{ applyName: name, applyPhone: phone, picVideoList: [] },
    ...{ houseId: room.id, housePid: room.home.id, fullAddress: addressOf(store, room) },
    ...{ maintainerId: room.home.maintainerId, deptId: room.home.deptId },
  }
  // Kinds without `types` are deliveries: the sample's type is then the name of a goods item, and
  // the request text goes on the goods line instead of on the order.
  if (!types) {
    const consignee = {
      userType: contract ? ConsigneeType.tenant : ConsigneeType.employee,
      userName: name,
      userPhone: phone,
    }
    const distributionGoodsList = [{ ...goodsNamed(type!), promotionDesc: asked }]
    return { ...common, ...consignee, gender: 0, expectCompleteDate: formatDate(day), distributionGoodsList }
  }
  // The sample's type and the source are turned into dictionary ids by name; a name that isn't
  // found leaves the field undefined. The source is the first whose name starts with the word for
  // tenant or, without a contract, for employee.
  return {
    ...common,
    sourceType: contract ? OrderSource.tenant : OrderSource.company,
    bizId: contract?.id,
    promotionDesc: asked,
    [types.field]: entriesBelow(types.pid).find(entry => entry.name === type)?.id,
    channelSourceId: entriesBelow(sources.pid).find(entry => entry.name.startsWith(contract ? '租客' : '员工'))?.id,
    ...(hasVisit(kind) && {
      visitDate: formatDate(day),
      visitBeginTime: wireHour(slot.minValue),
      visitEndTime: slot.maxValue,
    }),
  }
}

/** Plays an order through its steps, as far as `status`. */
function play(stage: Stage, kind: OrderKind, { daysAgo, status = OrderStatus.waiting, ...story }: Story): WorkOrder {
  const { store, chance, room } = stage
  // The maintainer must be among the colleagues of the room's company, since the later steps use
  // the steward without a check.
  const steward = colleagues(store, room.home.tenantId).find(({ empId }) => empId === room.home.maintainerId)!
  const by = story.by ?? steward
  // Even an order of 0 days ago began two to six hours back. With `daysAgo` 2 and a draw of 3 it
  // began 51 hours ago.
  const begun = store.now() - daysAgo * DAY - chance.between(2, 6) * HOUR
  // Steps are capped at one hour before now, so none lies in the future. An order begun 3 hours
  // ago has its `after(24)` at 1 hour ago, and later steps then share that moment.
  const after = (hours: number) => at(store, Math.min(begun + hours * HOUR, store.now() - HOUR))
  const example = chance.pick(cases[kind])
  // Spread over the entry below, this blanks the house and the contract, so that only the typed
  // address remains.
  const typed = story.typedAddress && { houseId: '', bizId: '', fullAddress: story.typedAddress }
  const order = enterOrder(after(0), by, kind, { ...entryFor(stage, kind, example, begun + DAY), ...typed })
  submitOrder(after(0), by, order)
  if (status === OrderStatus.void) cancelOrder(after(2), by.empId, order, '租客已自行解决')
  if (status === OrderStatus.waiting || status === OrderStatus.void) return order

  const handler = chance.pick((room.home.tenantId === MAIN_COMPANY && handlers[kind]) || [steward.empId])
  // Only a repair from one day ago is marked as expedited.
  dispatchOrder(after(1), steward.empId, order, { handler, isExpedited: Number(kind === 'repair' && daysAgo === 1) })
  if (status === OrderStatus.underWay) return order

  const { id } = order
  const bought = { houseId: room.id, distributionChannel: GoodsChannel.bought, ownerType: GoodsOwner.company }
  // Takes every field that some kind needs: the content goes under a key named after the kind,
  // complaints state liability where the others have fees, and the goods list is empty unless the
  // order has goods.
  completeOrder(after(24), handler, order, {
    id,
    ...{ finisherId: handler, completeDate: after(24).now(), completeIsSolve: 1, completePicIdList: [] },
    [`${kind}Content`]: example[2],
    ...(kind === 'complaint' ? { completeIsLiable: 0 } : { expenseBillFormList: story.fees }),
    actualGoodsList: order.goods.map(line => ({
      ...line,
      ...bought,
      ...subject('杂费'),
      undertaker: Undertaker.company,
      totalPrice: line.price!,
    })),
  })
  if (status === OrderStatus.toAccept) return order

  const acceptance = {
    id,
    acceptingResult: AcceptingResult.passed,
    acceptingPicIdList: [],
    expenseBillFormList: story.fees,
  }
  // Reads the status from the order, not from the story: acceptance is played only if completing
  // has left the order waiting for it.
  if (order.status === OrderStatus.toAccept) acceptOrder(after(28), steward, order, acceptance)
  const { star } = story
  // Three stars or more count as solved, one or two as unsolved; without stars there is no
  // appraisal.
  if (star) {
    const appraiseContent = star > 2 ? '上门及时，处理得很仔细' : '问题还是没有解决'
    appraiseOrder(after(30), steward.empId, order, { star, appraiseIsSolve: Number(star > 2), appraiseContent })
  }
  return order
}

/** The states that the everyday orders don't reach. */
function playRareStates(store: Store): void {
  const { underWay, toAccept, done } = OrderStatus
  const busy = inRoom(store, BUSY_ROOM)
  const agent = sampleEmployee(store, 'agent')
  // Gives one room fourteen finished repairs, from 40 to 27 days ago. The days divisible by 3 (39,
  // 36, 33, 30 and 27) stay without an appraisal.
  for (let daysAgo = 40; daysAgo > 26; daysAgo--)
    play(busy, 'repair', { daysAgo, status: done, star: daysAgo % 3 ? 5 : undefined })
  const elsewhere = inRoom(store, 'h2')
  const fees = [{ ...subject('维修费'), undertaker: Undertaker.company, money: 12_000 }]
  play(elsewhere, 'repair', { daysAgo: 2, status: toAccept, fees })
  play(elsewhere, 'repair', { daysAgo: 9, status: OrderStatus.void })
  play(elsewhere, 'repair', { daysAgo: 1, status: underWay, typedAddress: '文三路259号门店仓库' })
  for (const kind of ['clean', 'distribution', 'universal', 'complaint'] as const)
    play(elsewhere, kind, { daysAgo: 12, status: done, star: 4 })
  play(busy, 'complaint', { daysAgo: 3, status: toAccept })
  play(busy, 'complaint', { daysAgo: 6, status: done, star: 1 })
  play(elsewhere, 'distribution', { daysAgo: 0, by: agent })
  playApproval(
    store,
    play(elsewhere, 'clean', { daysAgo: 1, by: agent }).id,
    AuditStatus.rejected,
    '该房源上周刚做过保洁，请确认是否需要',
  )
}

export function seedWorkOrders(store: Store): void {
  const { waiting, underWay, toAccept } = OrderStatus
  // Remembers the messages that were there before, so that the loop at the end marks only those
  // made by playing these orders.
  const earlier = new Set(store.messages.all)
  inEveryRoom(store, (stage, index) => {
    // The remainders spread the kinds over the rooms, and one room may get several. Index 29 gets
    // a waiting repair from 4 days ago (29 % 7 is 1) and a cleaning from 1 day ago (29 % 9 is 2).
    if (index % 7 === 1) play(stage, 'repair', { daysAgo: index % 5, status: index % 2 ? waiting : underWay })
    if (index % 9 === 2) play(stage, 'clean', { daysAgo: index % 4 })
    if (index % 13 === 3) play(stage, 'distribution', { daysAgo: index % 6, status: underWay })
    if (index % 17 === 4) play(stage, 'universal', { daysAgo: 1 + (index % 8), status: toAccept })
    if (index % 19 === 5) play(stage, 'complaint', { daysAgo: index % 8 })
  })
  playRareStates(store)
  // Only what has happened since yesterday is still news.
  for (const message of store.messages.all)
    if (!earlier.has(message) && message.createTime < store.now() - DAY) message.isRead = 1
}

/** An order every few days, long since done; nobody is told of them any more. */
export function seedPastOrders(store: Store): void {
  // Keeps rooms with a current contract, which `wasLet` below takes for granted. At least one must
  // remain, as the first one's `chance` makes the choices.
  const stages = stagesWithAPast(store, 61).filter(({ room }) => currentContract(store, room.id))
  const { chance } = stages[0]!
  // A copy, put back at the end, which drops the messages that playing the orders adds.
  const messages = [...store.messages.all]
  // Goes from 360 days ago in steps of six down to 42, then in steps of two down to 2.
  for (let daysAgo = 360; daysAgo > 1; daysAgo -= daysAgo > 45 ? 6 : 2) {
    // A room takes part only from the time its contract had begun, so no order is older than the
    // lease of its tenant.
    const wasLet = ({ room }: Stage) => currentContract(store, room.id)!.begin < store.now() - daysAgo * DAY
    // Repeated kinds are drawn more often: repairs hold three of the seven places.
    const kind = chance.pick(['repair', 'repair', 'repair', 'clean', 'clean', 'universal', 'complaint'] as const)
    play(chance.pick(stages.filter(wasLet)), kind, { daysAgo, status: OrderStatus.done, star: chance.pick([4, 5, 5]) })
  }
  store.messages.all = messages
}
