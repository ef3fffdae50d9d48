import type { PushMessageConfig } from '@/areas/messages/api'
import type { Store } from '../../store'
import { messageTypes, type KeptMessage } from './messages'

export const createMessageData = () => ({
  all: [] as KeptMessage[],
  /** By employee. */
  configs: new Map<string, PushMessageConfig>(),
})

export type MessageData = ReturnType<typeof createMessageData>

const HOUR = 3_600_000

/** Hours ago, kind, what it says. */
const greetings: [hours: number, type: keyof typeof messageTypes, title: string, content: string][] = [
  [3, 'systemBulletin', '欢迎使用', '在“更多”里可以找到全部功能，点“重新排序”可以调整底部菜单。'],
  [30, 'systemBulletin', '安全提醒', '请勿向他人透露登录密码和短信验证码。'],
]

export function seedMessages({ accounts, messages, now, newId }: Store): void {
  for (const { empId } of accounts.employees)
    for (const [hours, type, title, content] of greetings) {
      messages.all.push({
        id: newId(),
        empId,
        type: messageTypes[type],
        subType: 0,
        title,
        content,
        createTime: now() - hours * HOUR,
        isRead: hours > 24 ? 1 : 0,
        extraParam: '{}',
      })
    }
}
