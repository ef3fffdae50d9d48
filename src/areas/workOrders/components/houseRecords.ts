import type { RecordKind } from '@/areas/houses/components/recordList'
import { stateLook } from '@/core/codes'
import { formatDay } from '@/core/date'
import { open } from '@/core/navigation'
import { orDash } from '@/core/text'
import { orderApi } from '../api/orders'
import type { WorkOrderEntry } from '../api/records'
import { orderStates, type JobKind } from '../codes'
import { kinds } from '../rules/kinds'

/** By the number of their list on a house. */
export const kindOfTab: Record<number, JobKind> = { 1: 'repair', 2: 'clean', 3: 'distribution', 4: 'universal' }

/** When an order is wanted, with its label. */
export function dueOf(kind: JobKind, order: WorkOrderEntry, dashes = false) {
  const write = (day: number | undefined) => orDash(formatDay(day, { dashes }))
  return kind === 'distribution'
    ? (['期望完成日期', write(order.expectCompleteDate)] as const)
    : (['期望上门时间', `${write(order.visitDate)} ${order.visitTimePart ?? ''}`.trim()] as const)
}

/** The orders of a house; with `bizSceneId`, those that an inspection has raised. */
export const houseOrders = (kind: JobKind, bizSceneId?: string): RecordKind<WorkOrderEntry> => ({
  fetch: ({ houseId, housePid, ...page }) =>
    bizSceneId
      ? orderApi[kind].list({ ...page, bizSceneIdList: [bizSceneId] })
      : orderApi[kind].listForHouse({ ...page, houseId, housePid }),
  describe(order) {
    const [label, due] = dueOf(kind, order, true)
    return {
      roomName: order.roomName,
      name: order.applyName,
      phone: order.applyPhone,
      phoneMark: kinds[kind].phoneMark,
      tag: stateLook(orderStates, order.status, order.statusName),
      lines: [[`${label}：`, due]],
    }
  },
  open: ({ id }) => void open(kinds[kind].detailRoute, { goType: 'house', id }),
  emptyText: `无${kinds[kind].name}信息`,
})
