/*
 * Turns a submitted form into the stored fields of an order, for new orders and edits alike. Both
 * paths go through `fieldsFrom`, which settles the department, checks the room, contract, people
 * and phones, and stops at the first failure, before the order is added or changed. A new order
 * also gets its first history step. Rights and full visit slots are left to the callers.
 */
import type { OrderEntry, RequestedGoods } from '@/areas/workOrders/api/records'
import { OrderSource, OrderStatus, StepType, type OrderKind } from '@/areas/workOrders/codes'
import { mustRelate } from '@/areas/workOrders/rules/decisions'
import { requestOf } from '@/areas/workOrders/rules/entry'
import { kinds } from '@/areas/workOrders/rules/kinds'
import { parseDate } from '@/core/date'
import { isValidPhone, maskPhone } from '@/core/phone'
import { requireAmount } from '../../checks'
import { fail } from '../../context'
import { decided } from '../../core/companySettings'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import type { Employee } from '../accounts/model'
import { residents } from '../checkIns/actions'
import { contactOf, customerOf } from '../people/customers'
import { openContracts } from '../tenantContracts/actions'
import { recordStep } from './history'
import type { WorkOrder } from './model'
import { settingsDeptOf } from './state'

// What an entry form writes into an order.

export const colleagueOf = (
  store: Store,
  { tenantId }: { tenantId: string },
  empId: string | undefined,
  missing: string,
) => colleagues(store, tenantId).find(employee => employee.empId === empId) ?? fail(missing)

/** Only the company's own files can be attached. */
export const ownFileIds = (store: Store, { tenantId }: { tenantId: string }, ids: string[] = []) =>
  ids.filter(id => store.common.files.get(id)?.tenantId === tenantId)

/** Whoever may not see a number sends it back masked; it is then one that the order or its room has. */
function wholePhone(store: Store, phone: string, roomId: string, stored: string | undefined, name: string): string {
  if (!phone.includes('*')) return isValidPhone(phone) ? phone : fail(`${name}格式不正确`)
  // The room is the form's, so when an order moves, a masked number is looked up among the people
  // of the new room.
  const people = [...openContracts(store, roomId), ...residents(store, roomId)]
  // `find` takes the first match, so the stored number goes first: if two numbers look alike once
  // masked, an unchanged form keeps the one the order had.
  const known = [stored, ...people.map(record => contactOf(customerOf(store, record)).phone)]
  return known.find(number => maskPhone(number) === phone) ?? fail(`请输入完整的${name}`)
}

/**
 * A line that brings an id keeps it through an edit; a new line gets a fresh one. A missing
 * quantity becomes 0.
 */
function checkedGoods(store: Store, lines: RequestedGoods[] = []): RequestedGoods[] {
  return lines.map(({ id, goodsId, goodsName, goodsSubId, goodsSubName, quantity = 0, price, promotionDesc }) => {
    // Compared with undefined, not tested for truth, so that a price of 0 is checked and kept
    // while a missing one stays missing.
    const checked = price === undefined ? undefined : requireAmount(price, '物品单价', { min: 0 })
    return {
      id: id ?? store.newId(),
      goodsId,
      goodsName,
      goodsSubId,
      goodsSubName,
      quantity,
      price: checked,
      promotionDesc,
    }
  })
}

function fieldsFrom(store: Store, by: Employee, kind: OrderKind, entry: OrderEntry, stored?: WorkOrder) {
  const roomId = entry.houseId
  const home = store.houses.rooms.get(roomId)?.home
  const hasMoved = stored && roomId !== stored.roomId
  // The first non-empty value wins: the form's, then the new room's if the room has changed, then
  // the stored one, then the employee's. An order of d1 that moves to a room in d2 goes to d2
  // unless the form names a department; without a move it stays in d1.
  const deptId = entry.deptId || (hasMoved && home?.deptId) || stored?.deptId || by.deptId
  // An unknown room has no `home`, so it fails the same comparison as a room of another company.
  if (roomId && home?.tenantId !== by.tenantId) fail('房源不存在或已删除')
  if (!roomId && decided(store, mustRelate(kind), settingsDeptOf(store, { roomId, deptId })))
    fail('请在检索结果中选择相应房源')
  if (entry.maintainerId) colleagueOf(store, by, entry.maintainerId, '负责人不存在')
  // An unknown contract counts as a mismatch too, but the check applies just to orders whose
  // source is the tenant.
  if (
    entry.bizId &&
    !store.tenantContracts.get(entry.bizId)?.roomIds.includes(roomId) &&
    entry.sourceType === OrderSource.tenant
  )
    fail('租客合同与房源不符')
  const { applyPhone = '', userPhone } = entry
  // The raw request is spread first so that the checked values after it replace what the form
  // sent.
  return {
    ...requestOf(entry),
    roomId,
    deptId,
    applyPhone: wholePhone(store, applyPhone, roomId, stored?.applyPhone, `${kinds[kind].requester}电话`),
    userPhone: userPhone && wholePhone(store, userPhone, roomId, stored?.userPhone, '收货人电话'),
    dueDay: parseDate(entry.expectCompleteDate || entry.visitDate)?.getTime(),
    fileIds: ownFileIds(
      store,
      by,
      entry.picVideoList.map(({ id }) => id),
    ),
    goods: kind === 'distribution' ? checkedGoods(store, entry.distributionGoodsList) : [],
  }
}

export function enterOrder(store: Store, by: Employee, kind: OrderKind, entry: OrderEntry): WorkOrder {
  const order = store.workOrders.add({
    ...fieldsFrom(store, by, kind, entry),
    id: store.newId(),
    tenantId: by.tenantId,
    kind,
    status: OrderStatus.waiting,
    createTime: store.now(),
    createrId: by.empId,
    fees: [],
  })
  recordStep(store, order, by.empId, { type: StepType.raised, content: order.promotionDesc })
  return order
}

export function editOrder(store: Store, by: Employee, order: WorkOrder, entry: OrderEntry): void {
  const fields = fieldsFrom(store, by, order.kind, entry, order)
  // Fees have been charged to parties found through the old room, so the room is fixed once there
  // are any. This has to be compared before `change` writes the new one.
  if (fields.roomId !== order.roomId && order.fees.length) fail('工单已产生费用，不可更换房源')
  store.workOrders.change(order, fields)
}
