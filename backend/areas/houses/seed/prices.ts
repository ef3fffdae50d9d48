/*
 * Plays through six requests for new prices, from the oldest to the newest. Each takes its rooms
 * off the end of one list, is filed through `adjustPrices` at a time in the past, and is then
 * brought to its outcome by `playApproval`. The request for many rooms also gets a comment and a
 * change of approver. The company's rooms must be seeded first.
 */
import { AuditStatus } from '@/areas/approvals/codes'
import type { Fen } from '@/core/money'
import { at, HOUR } from '../../../clock'
import type { Store } from '../../../store'
import { addComment } from '../../approvals/comments'
import { handOver } from '../../approvals/decisions'
import { playApproval, sampleEmployee, sampleStaff } from '../../approvals/seed'
import { approvalOf } from '../../approvals/state'
import { adjustPrices } from '../priceAdjustments'
import { isLettable } from '../rooms'
import { MAIN_COMPANY } from './stage'

/**
 * Changes are in hundredths of a yuan, so -60_000 takes 600 yuan off. The 14 rooms of the fourth
 * row also mark it as the one to be commented on and handed over.
 */
const wishes: [hoursAgo: number, rooms: number, change: Fen, comment: string, outcome: AuditStatus, reason?: string][] =
  [
    [240, 1, 10_000, '已更换全套家电', AuditStatus.passed, '同意'],
    [120, 1, -60_000, '客户议价', AuditStatus.rejected, '降幅过大，最多优惠200元'],
    [72, 1, -20_000, '客户议价', AuditStatus.withdrawn],
    [26, 14, 15_000, '年度统一调价', AuditStatus.running],
    [5, 1, -10_000, '周边同户型降价，跟随调整', AuditStatus.running],
    [2, 1, 20_000, '重新装修后上架', AuditStatus.running],
  ]

/** What the letting agent has asked for in the last rooms of the company, with one approval in each state. */
export function seedPriceAdjustments(store: Store): void {
  // `filter` makes a new array, so taking rooms out of it below leaves the store alone.
  const rooms = store.houses.rooms.by('tenant', MAIN_COMPANY).filter(isLettable)
  const { agent, administrator, deputy, chiefAccountant } = sampleStaff
  for (const [hoursAgo, count, change, comment, outcome, reason] of wishes) {
    const time = store.now() - hoursAgo * HOUR
    // Removes the last `count` rooms as it takes them, so no room is in two requests. If fewer are
    // left, it takes those. The request carries the new price, not the difference: 165000 with a
    // change of 15_000 becomes 180000.
    const prices = rooms.splice(-count).map(room => ({ room, price: room.price + change }))
    const { id } = adjustPrices(at(store, time), sampleEmployee(store, 'agent'), prices, comment)
    playApproval(store, id, outcome, reason)
    // What follows is for the request that covers several rooms, which is still running when the
    // comment and the handover are added.
    if (count === 1) continue
    const instance = approvalOf(store, id)!
    // One and two hours after a request made 26 hours ago, so both steps lie in the past and in
    // order.
    addComment(at(store, time + HOUR), instance, {
      empId: agent,
      content: '@林晓 下月起执行，请尽快确认',
      mentionedIds: [administrator],
    })
    handOver(at(store, time + 2 * HOUR), instance, {
      fromId: deputy,
      toId: chiefAccountant,
      byId: deputy,
      remark: '本周休假，请代为审批',
    })
  }
}
