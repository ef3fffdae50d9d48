import { OrderStatus } from '@/areas/workOrders/codes'
import { addDays, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import { BUSY_ROOM, inEveryRoom, inRoom, type Stage } from '../houses/seed/stage'
import { customerOf } from '../people/customers'
import { currentContract } from '../tenantContracts/actions'
import type { WorkOrderKind } from './model'

const visitTimes = ['上午', '下午', '晚上']

const contents: Record<WorkOrderKind, string[]> = {
  repair: ['空调不制冷', '水龙头漏水', '门锁没电', '马桶堵塞', '灯不亮'],
  clean: ['入住前保洁', '深度保洁', '公区日常保洁'],
  distribution: ['申请更换床垫', '申请加一把椅子'],
  universal: ['协助搬家', '快递代收', '抄表'],
  complaint: ['楼上噪音', '维修不及时'],
}

function addWorkOrder(
  { store, chance, people, room }: Stage,
  kind: WorkOrderKind,
  daysAgo: number,
  status: OrderStatus,
): void {
  const contract = currentContract(store, room.id)
  const { name, phone } = contract ? customerOf(store, contract) : people.person()
  store.workOrders.add({
    id: store.newId(),
    tenantId: room.home.tenantId,
    kind,
    roomId: room.id,
    applyName: name,
    applyPhone: phone,
    content: chance.pick(contents[kind]),
    status,
    handlerId: status === OrderStatus.waiting ? undefined : room.home.maintainerId,
    createTime: store.now() - daysAgo * 24 * HOUR - chance.between(1, 9) * HOUR,
    visitDate: addDays(today(store), 1 - daysAgo),
    visitTimePart: chance.pick(visitTimes),
  })
}

export function seedWorkOrders(store: Store): void {
  const { waiting, underWay, toAccept, done } = OrderStatus
  inEveryRoom(store, (stage, index) => {
    if (index % 7 === 1) addWorkOrder(stage, 'repair', index % 5, index % 2 ? waiting : underWay)
    if (index % 9 === 2) addWorkOrder(stage, 'clean', index % 4, waiting)
    if (index % 13 === 3) addWorkOrder(stage, 'distribution', index % 6, underWay)
    if (index % 17 === 4) addWorkOrder(stage, 'universal', index % 8, toAccept)
    if (index % 19 === 5) addWorkOrder(stage, 'complaint', index % 8, waiting)
  })
  const busy = inRoom(store, BUSY_ROOM)
  for (let daysAgo = 40; daysAgo > 26; daysAgo--) addWorkOrder(busy, 'repair', daysAgo, done)
}
