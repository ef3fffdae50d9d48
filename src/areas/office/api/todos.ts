/*
 * Declares an employee's to-dos and the calls that list, view, write, finish, delete and share
 * them. The types build on the text that a user enters: a stored to-do adds its id and state, and
 * the view adds who shared it with whom.
 */
import type { RemindWay, TodoStatus } from '../codes'
import { change, post, type ById, type Stamp } from '@/core/endpoint'

export interface TodoText {
  content: string
  /** Empty, or "0" when a reminder is taken away. */
  remindDate?: Stamp | '' | '0'
  remindWayList: RemindWay[]
}

export interface Todo extends TodoText {
  id: string
  status: TodoStatus
  remindDate?: Stamp | ''
  createTime: Stamp
}

export interface TodoView extends Todo {
  shareRecordList: { shareFrom: string; shareDate: Stamp; shareToList: string[] }[]
}

/**
 * No field is optional, so a filter that is not in use is passed as ''.
 */
export interface TodoQuery {
  beginTime: Stamp | ''
  endTime: Stamp | ''
  fuzzyKeyword: string
  status: TodoStatus | ''
}

/**
 * A share can succeed for some colleagues and fail for others, so a reply alone does not mean that
 * all were reached.
 */
export interface ShareOutcome {
  successShareList: { name: string }[]
  failShareList: { name: string }[]
}

const always = { tenantId: '', userId: '' }

export const listTodos = post<TodoQuery, { undoneList: Todo[]; doneList: Todo[] }>('/users/employee_todo_share/list')
export const listTodosOfToday = post<{ size: number }, Todo[]>('/users/employee_todo_share/list_today', { fresh: true })
export const viewTodo = post<ById & { t: number }, TodoView>('/users/employee_todo_share/view', { always })
export const insertTodo = change<TodoText>('/users/employee_todo_share/insert', { always: { id: '', empIdList: [] } })
export const updateTodo = change<TodoText & ById>('/users/employee_todo_share/update', { repeatable: true })
/**
 * Takes the state to reach, not a toggle. toggleTodo works out the opposite state first.
 */
export const changeTodoStatus = change<{ id: string; status: TodoStatus }>('/users/employee_todo_share/change_status', {
  repeatable: true,
})
export const deleteTodo = change<ById>('/users/employee_todo_share/del', { always })
export const shareTodo = change<TodoText & { id: string; empIdList: string[] }, ShareOutcome>(
  '/users/employee_todo_share/share',
)
