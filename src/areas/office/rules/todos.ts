/*
 * Words the time a to-do is listed under and gives the reason a choice of share recipients is
 * refused.
 */
import { formatDate, formatMoment, timeTodate } from '@/core/date'
import type { Todo } from '../api/todos'

/** The moment that a to-do is listed under. */
export const showTime = ({ remindDate, createTime }: Pick<Todo, 'remindDate' | 'createTime'>): number =>
  remindDate || createTime

export function todoTimeText(todo: Todo, now: number): string {
  const time = showTime(todo)
  // Equal formatted days count as today, whatever the hour, so a reminder later today also gets
  // the short form.
  return formatDate(time) === formatDate(now) ? `今天${timeTodate('H:i', time)}` : formatMoment(time)
}

export function shareRefusal(empIds: readonly string[], ownId: string | undefined): string | undefined {
  if (!empIds.length) return '共享接收人不能为空'
  // `every` is true of an empty list, so the length check must come first. With own id `a`, `['a',
  // 'a']` is refused and `['a', 'b']` passes.
  return empIds.every(id => id === ownId) ? '共享接收人不能是本人' : undefined
}
