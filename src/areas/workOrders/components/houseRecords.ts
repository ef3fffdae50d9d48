import type { Mark } from '@/core/marks'
import { open } from '@/core/navigation'
import { stateLook } from '@/core/codes'
import { formatDay } from '@/core/date'
import type { RecordKind, RecordText } from '@/areas/houses/components/recordList'
import {
  cleanlistForHouse,
  distributionlistForHouse,
  repairlistForHouse,
  universallistForHouse,
  type WorkOrderEntry,
} from '../api'
import { orderStates } from '../codes'

type WorkOrderLine = (order: WorkOrderEntry) => RecordText['lines'][number]

const visit: WorkOrderLine = ({ visitDate, visitTimePart = '' }) => [
  '期望上门时间：',
  `${formatDay(visitDate, { dashes: true }) || '-'} ${visitTimePart}`.trim(),
]

const completion: WorkOrderLine = ({ expectCompleteDate }) => [
  '期望完成日期：',
  formatDay(expectCompleteDate, { dashes: true }),
]

const workOrder = (
  fetch: RecordKind<WorkOrderEntry>['fetch'],
  phoneMark: Mark,
  route:
    | 'pages/plugin/repairDetail'
    | 'pages/plugin/cleaningDetail'
    | `pages/workorder/${'distribution' | 'universal'}/detail`,
  emptyText: string,
  line = visit,
): RecordKind<WorkOrderEntry> => ({
  fetch,
  describe: order => ({
    roomName: order.roomName,
    name: order.applyName,
    phone: order.applyPhone,
    phoneMark,
    tag: stateLook(orderStates, order.status, order.statusName),
    lines: [line(order)],
  }),
  open: ({ id }) => void open(route, { goType: 'house', id }),
  emptyText,
})

/** Work that was ordered for a house, by the number of its list. */
export const workOrders: Record<number, RecordKind<WorkOrderEntry>> = {
  1: workOrder(repairlistForHouse, 'mk_workorder_repair_ckbxrdh', 'pages/plugin/repairDetail', '无维修信息'),
  2: workOrder(cleanlistForHouse, 'mk_workorder_clean_cksqrdh', 'pages/plugin/cleaningDetail', '无保洁信息'),
  3: workOrder(
    distributionlistForHouse,
    'mk_workorder_distribution_cksqrdh',
    'pages/workorder/distribution/detail',
    '无配货信息',
    completion,
  ),
  4: workOrder(
    universallistForHouse,
    'mk_workorder_universal_cksqrdh',
    'pages/workorder/universal/detail',
    '无工单信息',
  ),
}
