/*
 * Creates the empty message records and fills them with sample notices and chats. Each notice is
 * stored once and then told to all employees through `notify`, linked by its id. Chats are made
 * for some employees around a lettable room of their company, so accounts and houses must be there
 * first. Times are counted back from the store's clock, which keeps the samples recent whenever
 * the seed runs.
 */
import type { PushMessageConfig, SystemNotice } from '@/areas/messages/api'
import { NoticeSubType } from '@/areas/messages/codes'
import { toYuanText } from '@/core/money'
import { at, HOUR } from '../../clock'
import type { Store } from '../../store'
import { Table } from '../../table'
import type { Employee } from '../accounts/model'
import { addressOf, isLettable } from '../houses/rooms'
import { FROM_STAFF, FROM_VISITOR, type Consultation } from './consult'
import { notify, type KeptMessage } from './messages'

/**
 * `all` is a plain array, which `remove` replaces as a whole; the consultations have an index by
 * employee, since they are looked up that way.
 */
export const createMessageData = () => ({
  all: [] as KeptMessage[],
  /** By employee. */
  configs: new Map<string, PushMessageConfig>(),
  /** What the platform tells all companies. */
  notices: new Table<SystemNotice>({}),
  consultations: new Table<Consultation, 'employee'>({ employee: chat => chat.empId }),
})

/**
 * Derived from the function above, so a new record there needs no second declaration.
 */
export type MessageData = ReturnType<typeof createMessageData>

/**
 * The older notice comes first, so the messages are appended in the order of their times.
 */
const notices: [hoursAgo: number, title: string, summary: string, points: string[]][] = [
  [
    30,
    '安全提醒',
    '请勿向他人透露登录密码和短信验证码。',
    ['平台工作人员不会向您索要密码或验证码。', '付款前请核对收款人姓名与账号。', '手机遗失后请尽快修改登录密码。'],
  ],
  [
    3,
    '欢迎使用',
    '在“更多”里可以找到全部功能，点“重新排序”可以调整底部菜单。',
    ['工作台顶部可搜索房源、合同、账单和工单。', '需要您处理的审批和工单会出现在“消息”中。'],
  ],
]

export function seedMessages(store: Store): void {
  const { employees } = store.accounts
  const everybody = employees.map(({ empId }) => empId)
  for (const [hoursAgo, title, summary, points] of notices) {
    // The first notice is dated 30 hours back, the second 3.
    const releaseTime = store.now() - hoursAgo * HOUR
    const content = `<ul>${points.map(point => `<li>${point}</li>`).join('')}</ul>`
    const { id } = store.messages.notices.add({
      id: store.newId(),
      typeName: '通知',
      title,
      summary,
      releaseTime,
      content,
    })
    const subType = NoticeSubType.platform
    // `notify` dates its rows by the clock of the store it is given, hence the store set to the
    // release time.
    notify(at(store, releaseTime), everybody, {
      type: 'systemBulletin',
      subType,
      title,
      content: summary,
      about: { id },
    })
    // `notify` has just appended one row per employee, so the last `everybody.length` rows are
    // those of this notice. The one from 30 hours ago counts as read, the one from 3 hours ago
    // stays unread.
    if (hoursAgo > 24) for (const message of store.messages.all.slice(-everybody.length)) message.isRead = 1
  }
  // Chats go to letting agents, and to administrators who also have `isAdmin` set.
  for (const employee of employees)
    if (employee.roleId === 'lettingAgent' || (employee.roleId === 'administrator' && employee.isAdmin))
      seedConsultations(store, employee)
}

type Said = [direction: number, content: string, contentType?: string]

function seedConsultations(store: Store, { empId, name, tenantId }: Employee): void {
  // A company without a lettable room gets no chats, as the house card needs a real one.
  const room = store.houses.rooms.by('tenant', tenantId).find(isLettable)
  if (!room) return
  // Sent as JSON in the content of a house card; the price is turned into yuan text for it.
  const house = {
    houseId: room.id,
    fullAddress: addressOf(store, room),
    houseArea: room.area,
    room: room.room,
    livingRoom: room.livingRoom,
    rentalPrice: toYuanText(room.price),
  }
  const questions: [string, string][] = [
    ['可以养猫吗？', '可以的，退租时做一次深度保洁即可。'],
    ['押金怎么收？', '押一付三，也可以申请月付。'],
    ['水电是民用的吗？', '民水民电，按表结算。'],
    ['有停车位吗？', '小区有地面车位，每月200元。'],
    ['最短租多久？', '最短六个月。'],
    ['离地铁多远？', '步行八分钟左右。'],
    ['有电梯吗？', '有的，两梯四户。'],
    ['宽带包含吗？', '包含，已经开通。'],
    ['可以做饭吗？', '可以，厨房通天然气。'],
    ['能办居住证吗？', '可以，签约后我们协助备案。'],
  ]
  // `unread` counts from the end of `said`, so that many last lines should come from the visitor,
  // with more lines before them.
  const chats: [visitor: string, hoursAgo: number, unread: number, said: Said[]][] = [
    [
      '王女士',
      1,
      2,
      [
        ...questions.flatMap(([asked, told]): Said[] => [
          [FROM_VISITOR, asked],
          [FROM_STAFF, told],
        ]),
        [FROM_STAFF, JSON.stringify({ name, wechat: `guanjia_${empId}`, contactType: 2 }), 'HOUSEKEEPER_CARD'],
        [FROM_VISITOR, JSON.stringify(house), 'HOUSE_CARD'],
        [FROM_VISITOR, '这套周六上午可以看房吗？'],
      ],
    ],
    [
      '刘先生',
      26,
      0,
      [
        [FROM_VISITOR, '请问有两室一厅吗？预算五千左右。'],
        [FROM_STAFF, '有的，稍后我把房源发给您。'],
      ],
    ],
  ]
  for (const [visitor, hoursAgo, unread, said] of chats) {
    const lines = said.map(([direction, content, contentType = 'TEXT'], index) => {
      // Lines lie a minute apart and end a minute before `hoursAgo`. The first chat has 23 lines,
      // so they run from 83 to 61 minutes ago. All are in the past, which gives each chat the
      // arrived line that listing it needs.
      const createTime = store.now() - hoursAgo * HOUR - (said.length - index) * 60_000
      return { id: store.newId(), content, contentType, direction, createTime }
    })
    // Reads the time of the last line that counts as read: with 2 unread that is the third from
    // the end, the housekeeper card, and with 0 the very last.
    const readUntil = lines.at(-1 - unread)!.createTime
    store.messages.consultations.add({
      id: store.newId(),
      empId,
      userId: store.newId(),
      name: visitor,
      lines,
      readUntil,
    })
  }
}
