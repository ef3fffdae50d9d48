/*
 * Records new rents for one or several rooms as a batch and carries them through approval.
 * adjustPrices stores the batch and submits it with the batch id as bizId; the scene's passed
 * callback uses that id to find the batch again and is what writes the rents here. The same id
 * leads to the audit status, which is how a second change to a room is held back while the first
 * is running. The two handlers read a stored batch back through findBatch, once as a summary and
 * once as a filtered page of rooms.
 */
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { auditView, listItem, type AdjustedPrice, type AdjustedPriceQuery } from '@/areas/houses/api/priceAdjustments'
import { ChangeType } from '@/areas/houses/codes'
import { formatRent, type Fen } from '@/core/money'
import { answer, fail, ownRecord, type Context } from '../../context'
import { page } from '../../queries'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { submitForApproval } from '../approvals/actions'
import { defineScene } from '../approvals/scenes'
import { auditStatusOf, takesPart } from '../approvals/state'
import { logChange } from './log'
import type { Room } from './model'
import { addressOf, anyRoom, communityOf } from './rooms'
import { staffOf } from './staff'

/**
 * One room's rent when the change was asked for, and the rent asked. The pair stays as it was
 * then, so the listing shows the old figure even after the room's price has changed.
 */
interface PriceLine {
  roomId: string
  before: Fen
  after: Fen
}

/** New rents for one or several rooms. They hold once they are approved. */
export interface PriceBatch {
  id: string
  tenantId: string
  lines: PriceLine[]
  comment: string
  empId: string
  createTime: number
  /**
   * Unset until the batch has passed.
   */
  effectiveTime?: number
}

const priceScene = defineScene(AuditScene.priceAdjustment, {
  passed(store, { bizId }) {
    const batch = store.priceBatches.get(bizId)!
    const note = batch.comment ? `，备注：${batch.comment}` : ''
    for (const { roomId, after } of batch.lines) {
      // A room may have been deleted while the approval ran.
      const room = store.houses.rooms.get(roomId)
      if (!room) continue
      // Logged before the assignment below, because the text needs the old room.price. That is the
      // rent at the moment of approval, which may differ from the line's `before`.
      logChange(
        store,
        room,
        ChangeType.rent,
        `租金由${formatRent(room.price)}调整为${formatRent(after)}${note}`,
        batch.empId,
      )
      // `after` is a monthly rent, so a rate per square meter would no longer fit it. Without that
      // rate a pricing counts as monthly.
      Object.assign(room, { price: after, squareMeterPrice: undefined })
    }
    batch.effectiveTime = store.now()
  },
})

const totalOf = (lines: PriceLine[], side: 'before' | 'after'): Fen => lines.reduce((sum, line) => sum + line[side], 0)

/** Changes the rents at once, or asks for their approval where the company wants one. */
export function adjustPrices(store: Store, by: Employee, prices: { room: Room; price: Fen }[], comment = '') {
  const isAwaited = ({ id }: PriceBatch) => auditStatusOf(store, id) === AuditStatus.running
  // One room with a running approval refuses the whole request, before anything is stored.
  if (prices.some(({ room }) => store.priceBatches.by('room', room.id).some(isAwaited)))
    fail('该房源已有调价在审批中，请等待审批结束')
  const lines = prices.map(({ room, price }) => ({ roomId: room.id, before: room.price, after: price }))
  // Stored before it is submitted, since passed looks the batch up by this id.
  const { id } = store.priceBatches.add({
    id: store.newId(),
    tenantId: by.tenantId,
    lines,
    comment,
    empId: by.empId,
    createTime: store.now(),
  })
  const isOne = lines.length === 1
  // Needs at least one price, as the first room's address stands for them all. With three rooms it
  // is followed by 等3套, and the rents shown are the totals of both sides: 200000, 250000 and
  // 150000 fen before count as 600000.
  const summary = [
    `房源：${addressOf(store, prices[0]!.room)}${isOne ? '' : `等${lines.length}套`}`,
    `${isOne ? '租金' : '租金合计'}：${formatRent(totalOf(lines, 'before'))} → ${formatRent(totalOf(lines, 'after'))}`,
    ...(comment ? [`备注：${comment}`] : []),
  ]
  return { id, ...submitForApproval(store, priceScene, { by, bizId: id, lines: summary }) }
}

function findBatch(context: Context, id: string): PriceBatch {
  const batch = ownRecord(context, context.store.priceBatches.get(id), '调价记录不存在')
  return takesPart(context, id) ? batch : fail('您无权查看该调价')
}

function isWanted(store: Store, room: Room, query: AdjustedPriceQuery): boolean {
  const { houseType, communityId, deptId, maintainerId } = room.home
  const { cityId, areaId } = communityOf(store, room.home)
  const facts = { houseType, communityId, deptId, maintainerId, cityId, areaId }
  // A filter that is unset, empty or 0 lets the room through. The others compare as text, so a 3
  // in the query matches a '3' on the room.
  return (
    (Object.keys(facts) as (keyof typeof facts)[]).every(
      key => !query[key] || String(query[key]) === String(facts[key]),
    ) && addressOf(store, room).includes(query.fuzzyKeyword ?? '')
  )
}

export const priceAdjustmentHandlers = [
  answer(auditView, ({ id }, context) => {
    const { lines, comment, empId, createTime } = findBatch(context, id)
    return {
      id,
      houseTotal: lines.length,
      comment,
      createrName: staffOf(context.store, empId).name,
      createTime,
      isDelete: 0,
    }
  }),
  answer(listItem, (query, context) => {
    const { store } = context
    const { id, lines } = findBatch(context, query.housePriceAdjustBatchId)
    // A line gives no row when its room can't be found or doesn't match the query, so there can be
    // fewer rows than the houseTotal of auditView.
    const rows = lines.flatMap(({ roomId, before, after }): AdjustedPrice[] => {
      const room = anyRoom(store, roomId)
      if (!room || !isWanted(store, room, query)) return []
      const steward = staffOf(store, room.home.maintainerId)
      return [
        {
          id: `${id}-${roomId}`,
          houseId: roomId,
          houseType: room.home.houseType,
          fullAddress: addressOf(store, room),
          maintainerName: steward.name,
          maintainerPhone: steward.phone,
          originalPrice: before,
          actualPrice: after,
        },
      ]
    })
    return page(rows, query)
  }),
]
