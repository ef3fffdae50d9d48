// What is the employee's own: messages, notices and to-dos.
import type { LatestNotices } from '@/areas/dashboard/api'
import { NoticeSubType } from '@/areas/messages/codes'
import { TodoStatus } from '@/areas/office/codes'
import { newestFirst } from '../../queries'
import type { Notice } from '../messages/messages'
import { todosOf } from '../office/todos'
import type { Figures, Question } from './question'

const messagesOf = ({ context: { store, me } }: Question) =>
  newestFirst(store.messages.all.filter(({ empId }) => empId === me.employee.empId))

export const deskFigures: Figures = {
  PUSH_MESSAGE(question) {
    const unread = messagesOf(question).filter(({ isRead }) => !isRead)
    return { list: unread.slice(0, 3), total: unread.length }
  },
  OTHER_CUSTOM_TODO: ({ context: { store, me } }) => ({
    list: todosOf(store, me.employee.empId).filter(({ status }) => status === TodoStatus.open),
  }),
  LATEST_BULLETIN(question): LatestNotices {
    const messages = messagesOf(question).filter(({ subType }) => subType === NoticeSubType.platform)
    const announcementList = messages.flatMap(({ id, isRead, extraParam }) => {
      const notice = question.context.store.messages.notices.get((JSON.parse(extraParam) as Notice['about'])?.id)
      return notice?.isPopup && !isRead
        ? { messageId: id, title: notice.title, content: notice.content, version: notice.version }
        : []
    })
    return { list: messages.slice(0, 1), announcementList }
  },
}
