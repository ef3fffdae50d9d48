import { randomBytes } from 'node:crypto'
import type { Store } from '../store'
import type { StoredFile } from './files'
import { messageTypes, type PushMessage } from '../areas/messages/messages'

const HOUR = 3_600_000

/** Hours ago, kind, what it says. */
const messages: [hours: number, type: keyof typeof messageTypes, title: string, content: string][] = [
  [3, 'systemBulletin', '欢迎使用', '在“更多”里可以找到全部功能，点“重新排序”可以调整底部菜单。'],
  [30, 'systemBulletin', '安全提醒', '请勿向他人透露登录密码和短信验证码。'],
]

export type CommonData = ReturnType<typeof seedCommon>

export function seedCommon({ now, newId }: Pick<Store, 'now' | 'newId'>, empIds: string[]) {
  return {
    files: new Map<string, StoredFile>(),
    signingKey: randomBytes(32),
    messages: empIds.flatMap(empId =>
      messages.map(([hours, type, title, content]): PushMessage => ({
        id: newId(),
        empId,
        type: messageTypes[type],
        subType: 0,
        title,
        content,
        createTime: now() - hours * HOUR,
        isRead: hours > 24 ? 1 : 0,
        extraParam: '{}',
      })),
    ),
    /** By employee. */
    messageConfigs: new Map<string, object>(),
    tabBars: new Map<string, { id?: string; bottomNavBar: string }>(),
    /** One-time tips, preferences and page settings, by owner and mark. */
    settings: new Map<string, string>(),
    /** People who asked to be called about the product. */
    trialRequests: [] as object[],
  }
}
