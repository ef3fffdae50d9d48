/*
 * Keeps each employee's personal to-dos, reminds of them in time and lets them be shared. Sharing
 * makes independent copies, tied together only by `originId`, so a later edit or deletion touches
 * one person's copy alone. `remindOfTodos` is run from outside with the store and notes on each
 * to-do which reminder has gone out. The handlers reach a single to-do through `ownTodo`, which
 * keeps employees to their own.
 */
import { NoticeSubType } from '@/areas/messages/codes'
import {
  changeTodoStatus,
  deleteTodo,
  insertTodo,
  listTodos,
  listTodosOfToday,
  shareTodo,
  updateTodo,
  viewTodo,
  type Todo,
  type TodoText,
  type TodoView,
} from '@/areas/office/api/todos'
import { RemindWay, TodoStatus } from '@/areas/office/codes'
import { showTime } from '@/areas/office/rules/todos'
import { answer, fail, type Context } from '../../context'
import { is, isWithinDays } from '../../queries'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import { notify, retract } from '../messages/messages'

export interface KeptTodo extends TodoView {
  empId: string
  /** The same in a to-do and in all copies that were shared of it. */
  originId: string
  /** The reminder that has gone out. */
  remindedOf?: number
}

/**
 * A missing time, 0 or a text that isn't a number all become undefined, and the ways of reminding
 * are then dropped, as they mean nothing without a time.
 */
function readText({ content, remindDate, remindWayList = [] }: TodoText) {
  const time = Number(remindDate) || undefined
  return { content, remindDate: time, remindWayList: time ? remindWayList : [] }
}

/**
 * An original takes its own id as `originId`. Only the text fields are read from `text`, so a
 * whole kept to-do can be passed in without its id, status or share history coming along.
 */
export function addTodo(store: Store, empId: string, text: TodoText, originId?: string): KeptTodo {
  const id = store.newId()
  const start = { status: TodoStatus.open, createTime: store.now(), shareRecordList: [] }
  return store.todos.add({ id, empId, originId: originId ?? id, ...readText(text), ...start })
}

function tell(store: Store, { id, empId, content }: KeptTodo, title: string): void {
  notify(store, [empId], { type: 'systemBulletin', subType: NoticeSubType.todo, title, content, about: { id } })
}

export function remindOfTodos(store: Store): void {
  for (const todo of store.todos.all()) {
    const { remindDate, remindWayList, status, remindedOf } = todo
    // Comparing with the time last reminded of, not with a plain flag, lets a changed time remind
    // again: moved from 10:00 to 11:00 it goes out once more, while an edit of the content alone
    // doesn't.
    if (!remindDate || remindDate > store.now() || remindDate === remindedOf || status === TodoStatus.done) continue
    // Noted even if no way of reminding is chosen, so the to-do is passed over on later runs.
    todo.remindedOf = remindDate
    if (remindWayList.includes(RemindWay.message)) tell(store, todo, '待办提醒')
    if (!remindWayList.includes(RemindWay.sms)) continue
    // The phone belongs to the sign-in account, so the way leads from the to-do to its employee
    // and on to the account.
    const { accountId } = store.accounts.employees.find(({ empId }) => empId === todo.empId)!
    const to = store.accounts.accounts.find(({ id }) => id === accountId)?.phone
    store.send({ to, text: `待办提醒：${todo.content}` })
  }
}

const toTodo = ({ id, content, status, remindDate, remindWayList, createTime }: KeptTodo): Todo => ({
  id,
  content,
  status,
  remindDate,
  remindWayList,
  createTime,
})

/** An employee's to-dos, the latest first. */
export const todosOf = (store: Store, empId: string): Todo[] =>
  store.todos
    .by('employee', empId)
    .map(toTodo)
    .sort((one, other) => showTime(other) - showTime(one))

/**
 * Someone else's to-do gives the same 404 as one that doesn't exist.
 */
function ownTodo({ store, me }: Context, id: string): KeptTodo {
  const todo = store.todos.get(id)
  return todo?.empId === me.employee.empId ? todo : fail('该待办不存在或已删除', 404)
}

export const todoHandlers = [
  answer(listTodos, ({ beginTime, endTime, fuzzyKeyword = '', status }, { store, me }) => {
    const found = todosOf(store, me.employee.empId).filter(
      todo =>
        todo.content.includes(fuzzyKeyword.trim()) &&
        is(status, todo.status) &&
        (!beginTime || showTime(todo) >= beginTime) &&
        // The last minute counts whole.
        (!endTime || showTime(todo) < endTime + 60_000),
    )
    const isDone = (todo: Todo) => todo.status === TodoStatus.done
    // Both lists come from the same sorted result, so each keeps the latest first.
    return { undoneList: found.filter(todo => !isDone(todo)), doneList: found.filter(isDone) }
  }),
  answer(listTodosOfToday, ({ size }, { store, me }) =>
    todosOf(store, me.employee.empId)
      .filter(todo => todo.status === TodoStatus.open && isWithinDays(showTime(todo), store.now(), store.now()))
      .slice(0, size),
  ),
  answer(viewTodo, ({ id }, context) => {
    const todo = ownTodo(context, id)
    return { ...toTodo(todo), shareRecordList: todo.shareRecordList }
  }),
  answer(insertTodo, (text, { store, me }) => void addTodo(store, me.employee.empId, text)),
  answer(updateTodo, ({ id, ...text }, context) => void Object.assign(ownTodo(context, id), readText(text))),
  answer(changeTodoStatus, ({ id, status }, context) => {
    // Any value other than done reopens the to-do.
    ownTodo(context, id).status = status === TodoStatus.done ? TodoStatus.done : TodoStatus.open
  }),
  answer(deleteTodo, ({ id }, context) => {
    context.store.todos.remove(ownTodo(context, id))
    // Takes back reminders and share notices alike, as both carry this id. Copies that colleagues
    // hold have ids of their own and stay.
    retract(context.store, NoticeSubType.todo, id)
  }),

  /** Each receiver gets a copy of their own. Whoever has one already, or can't sign in, gets none. */
  answer(shareTodo, ({ id, empIdList }, context) => {
    const { store, me } = context
    const todo = ownTodo(context, id)
    // Ids that belong to no colleague in the enterprise are left out here and appear in neither of
    // the returned lists.
    const chosen = colleagues(store, me.enterprise.tenantId).filter(({ empId }) => empIdList.includes(empId))
    // Checked by origin, not by id: if A shares with B, B can't share the copy back to A, who
    // holds the original with the same `originId`.
    const hasIt = (empId: string) => store.todos.by('employee', empId).some(one => one.originId === todo.originId)
    const receivers = chosen.filter(({ empId, isLocked }) => !isLocked && !hasIt(empId))
    const record = {
      shareFrom: me.employee.name,
      shareDate: store.now(),
      shareToList: receivers.map(({ name }) => name),
    }
    // With no receivers, no empty entry is added to the history.
    if (receivers.length) todo.shareRecordList.push(record)
    for (const { empId } of receivers) {
      const copy = addTodo(store, empId, todo, todo.originId)
      // If the reminder for this time has already gone out, the copy takes that over and doesn't
      // remind the receiver late. If it is still to come, `remindedOf` differs from the time and
      // the receiver gets a reminder of their own.
      Object.assign(copy, { remindedOf: todo.remindedOf, shareRecordList: [record] })
      tell(store, copy, `${me.employee.name}向您共享了一条待办`)
    }
    const named = (list: typeof chosen) => list.map(({ name }) => ({ name }))
    return { successShareList: named(receivers), failShareList: named(chosen.filter(one => !receivers.includes(one))) }
  }),
]
