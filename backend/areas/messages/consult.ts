/*
 * Lets an employee read and answer the chats that visitors have opened with them, and supplies the
 * unread figures for the message overview. A chat keeps its lines in one array together with the
 * time up to which it was read; the views are worked out from these two on each request. Lines may
 * be stored ahead of their time, so readers go through `arrived`, which hides them until the clock
 * gets there. Viewing and polling move the read mark, while listing the chats and sending leave it
 * alone.
 */
import {
  getConsultUsers,
  listProjectMessages,
  pollConsultMessages,
  sendConsultMessage,
  viewConsultMessages,
  type ConsultMessage,
} from '@/areas/messages/api'
import { CONSULT_PAGE } from '@/areas/messages/rules/consult'
import { timeTodate } from '@/core/date'
import { today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { flag, page } from '../../queries'
import type { Store } from '../../store'

type Line = Required<Pick<ConsultMessage, 'id' | 'content' | 'contentType' | 'createTime' | 'direction'>>

export interface Consultation {
  id: string
  empId: string
  userId: string
  name: string
  /** Oldest first. A line whose time is still to come is on its way. */
  lines: Line[]
  readUntil: number
}

export const FROM_STAFF = 1
export const FROM_VISITOR = 2
const PAUSE = 5 * 60_000
/** Nobody is at the other end here, so a few seconds after the staff have written this comes back. */
const ECHO = { after: 3000, text: '好的，收到，谢谢！' }

/**
 * `filter` makes a new array, so the sort leaves the stored lines in their own order.
 */
const arrived = (store: Store, { lines }: Consultation) =>
  lines.filter(line => line.createTime <= store.now()).sort((one, other) => one.createTime - other.createTime)

/**
 * Times from today show the hour alone, earlier ones the date as well.
 */
const timeText = (store: Store, time: number) => timeTodate(time >= today(store) ? 'H:i' : 'Y-m-d H:i', time)

/**
 * A line shows its time when more than five minutes lie between it and the one before: of lines at
 * 10:00, 10:04 and 10:10, the first and the third do. The first is compared with 0 and so shows
 * it.
 */
const messagesOf = (store: Store, chat: Consultation): (Line & ConsultMessage)[] =>
  arrived(store, chat).map((line, index, all) => ({
    ...line,
    sendTimeFormat: timeText(store, line.createTime),
    isShowTime: flag(line.createTime - (all[index - 1]?.createTime ?? 0) > PAUSE),
  }))

function conversationsOf(store: Store, empId: string) {
  const rows = store.messages.consultations.by('employee', empId).map(chat => {
    const lines = arrived(store, chat)
    // Needs at least one line that has arrived; a chat without any would fail here.
    const { content, contentType, createTime } = lines.at(-1)!
    return {
      id: chat.id,
      userId: chat.userId,
      name: chat.name,
      content: contentType === 'TEXT' ? content : '[卡片]',
      unReadCount: lines.filter(line => line.direction === FROM_VISITOR && line.createTime > chat.readUntil).length,
      sendTimeFormat: timeText(store, createTime),
      updateTime: createTime,
    }
  })
  return rows.sort((one, other) => other.updateTime - one.updateTime)
}

export function consultFigures(store: Store, empId: string) {
  // The rows come with the latest chat first, so `rows[0]` holds the newest text; without chats
  // the figures are 0 and ''.
  const rows = conversationsOf(store, empId)
  return {
    tamsinRentConsultUnreadQuantity: rows.reduce((sum, row) => sum + row.unReadCount, 0),
    tamsinRentConsultContent: rows[0]?.content ?? '',
  }
}

/**
 * Searches the employee's own chats alone, so the id of a colleague's chat gives the same 404 as
 * an unknown one.
 */
const findChat = ({ store, me }: Context, field: 'id' | 'userId', value: string): Consultation =>
  store.messages.consultations.by('employee', me.employee.empId).find(chat => chat[field] === value) ??
  fail('会话不存在', 404)

/** To be handed the messages is to have read them. */
function read(context: Context, chat: Consultation) {
  // An answer still on its way has a later time than this mark, so it counts as unread once it
  // arrives.
  chat.readUntil = context.store.now()
  return messagesOf(context.store, chat)
}

export const consultHandlers = [
  answer(listProjectMessages, ({ keyword = '', ...query }, { store, me }) =>
    page(
      conversationsOf(store, me.employee.empId).filter(row => row.name.includes(keyword)),
      query,
    ),
  ),
  answer(getConsultUsers, ({ id }, context) => {
    const { userId, name } = findChat(context, 'id', id)
    const { employee } = context.me
    return { currentUser: { id: employee.empId, name: employee.name }, receiverUser: { id: userId, name } }
  }),
  answer(viewConsultMessages, ({ id, createTime = Infinity }, context) =>
    read(context, findChat(context, 'id', id))
      .filter(line => line.createTime < createTime)
      .slice(-CONSULT_PAGE),
  ),
  answer(pollConsultMessages, ({ userId, createTime = 0 }, context) =>
    read(context, findChat(context, 'userId', userId)).filter(line => line.createTime > createTime),
  ),
  answer(sendConsultMessage, ({ content, receiverUser }, context) => {
    const { store } = context
    const chat = findChat(context, 'userId', receiverUser)
    if (!content?.trim()) fail('请输入消息内容')
    const line = { id: store.newId(), content, contentType: 'TEXT', createTime: store.now(), direction: FROM_STAFF }
    const createTime = line.createTime + ECHO.after
    // Both lines are stored at once. The answer is dated 3000 ms later, so `arrived` holds it back
    // until a poll after that time; no timer is needed.
    chat.lines.push(line, { ...line, id: store.newId(), content: ECHO.text, createTime, direction: FROM_VISITOR })
    // Looked up by id in the finished list, because whether it shows its time depends on the line
    // before it.
    return messagesOf(store, chat).find(({ id }) => id === line.id)
  }),
]
