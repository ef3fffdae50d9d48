// What the handlers ask before they show or change a bill.
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { parseDate, startOfDay, type DateValue } from '@/core/date'
import type { Mark } from '@/core/marks'
import { today } from '../../clock'
import { fail, ownRecord, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Store } from '../../store'
import { approvalOf, wasRefused } from '../approvals/state'
import type { Bill, BillSource } from './model'

export const listMarks: Mark[] = ['mk_fin_bill', 'mk_fin_bill_detail']
/** Also whoever sees what was paid sees the bills of a house, a contract or a stay. */
export const recordMarks: Mark[] = [...listMarks, 'mk_fin_bill_flow']

const ownMarks: Partial<Record<BillSource, Mark>> = {
  reservation: 'mk_contract_reserve_tjyd',
  checkIn: 'mk_house_chec_in_ck',
}
/** Whoever works with reservations or stays sees their bills, but no others. */
export const marksToRead = (source: BillSource): Mark[] => [...recordMarks, ownMarks[source] ?? []].flat()

export const findBill = (context: Context, id: string | undefined): Bill =>
  ownRecord(context, context.store.bills.get(id), '账单不存在')

const signings: AuditScene[] = [AuditScene.tenantContract, AuditScene.ownerContract, AuditScene.checkIn]

const moves: AuditScene[] = [AuditScene.roomChange, AuditScene.sublet]

/** A refusal takes these bills out of the books, which it couldn't do with money that has gone through a wallet. */
export function awaitsMove(store: Store, { sourceId }: Bill): boolean {
  const approval = approvalOf(store, sourceId)
  return !!approval && moves.includes(approval.scene) && approval.status === AuditStatus.running
}

/** A contract's bills wait until the contract is approved. */
export function awaitsContract(store: Store, bill: Bill): boolean {
  if (awaitsMove(store, bill)) return true
  const approval = approvalOf(store, bill.sourceId)
  return !!approval && signings.includes(approval.scene) && approval.status !== AuditStatus.passed
}

/** It was entered by hand and refused: it can only be voided or submitted anew. */
export function isRefusedEntry(store: Store, bill: Bill): boolean {
  const approval = approvalOf(store, bill.id)
  return approval?.scene === AuditScene.billEntry && wasRefused(approval)
}

export function refuseStale({ updateTime }: Bill, originUpdateTime: string | number): void {
  if (updateTime !== originUpdateTime) fail('账单已发生变更，请返回核对后重试')
}

/** Midnight of a day that a form has sent. */
export const requireDay = (value: DateValue | null | undefined, name: string): number =>
  startOfDay(value) ?? fail(`请选择${name}`)

export function requirePeriod(beginTime: DateValue | undefined, endTime: DateValue | undefined, name = '账单周期') {
  const [begin, end] = [requireDay(beginTime, name), requireDay(endTime, name)]
  return begin <= end ? { begin, end } : fail(`${name}的结束日期不能早于开始日期`)
}

/** When money was paid: today without an hour means now. */
export function requirePaidTime(store: Store, value: DateValue | undefined): number {
  const day = value ? requireDay(value, '支付日期') : today(store)
  if (day > today(store)) fail('支付日期不能晚于今天')
  const time = parseDate(value)?.getTime() ?? day
  return time === day && day === today(store) ? store.now() : Math.min(time, store.now())
}

export const payMethods = dictionaryEntries('payMethod')
export const tagOfMethod = (id: string | undefined) => payMethods.find(method => method.id === id)?.tag ?? ''

export function requireMethod(id: string | undefined, refusedTags: readonly string[]): string {
  const method = payMethods.find(one => one.id === id)
  return method && !refusedTags.includes(method.tag ?? '') ? method.id : fail('请选择支付途径')
}

export const requireReason = (reason: string | undefined, message: string): string => reason?.trim() || fail(message)
