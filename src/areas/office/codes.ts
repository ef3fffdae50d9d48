/*
 * Holds the codes that to-dos, bulletins and feedback use, together with the labels shown for
 * them. A code object and its type share one name, so an import serves both as value and as type.
 * The label lists refer back to the codes where these have names.
 */
import type { CodeOf, StateLooks } from '@/core/codes'

/**
 * `as const` keeps the literal numbers, without which the type derived below could not tell the
 * codes apart.
 */
export const TodoStatus = { open: 1, done: 2 } as const
export type TodoStatus = CodeOf<typeof TodoStatus>
export const RemindWay = { sms: 1, message: 2 } as const
export type RemindWay = CodeOf<typeof RemindWay>

export const BulletinStatus = { waiting: 1, draft: 2, released: 3, withdrawn: 4 } as const
export type BulletinStatus = CodeOf<typeof BulletinStatus>
/**
 * The codes in the type argument are written out by hand, so a new status has to be added here as
 * well as above.
 */
export const bulletinLooks: StateLooks<1 | 2 | 3 | 4> = {
  [BulletinStatus.waiting]: { text: '待发布', tone: 'due' },
  [BulletinStatus.draft]: { text: '草稿', tone: 'due' },
  [BulletinStatus.released]: { text: '已发布', tone: 'info' },
  [BulletinStatus.withdrawn]: { text: '已撤回', tone: 'off' },
}

/**
 * Bulletin declares userType as a plain string, so the compiler does not catch a misspelt code
 * there. Compare with these constants.
 */
export const Readers = { staff: 'EMP', tenants: 'PLA' } as const
export const bulletinCategories = [
  { id: Readers.staff, name: '员工公告' },
  { id: Readers.tenants, name: '租客公告' },
]

/** The kinds that staff can write. */
export const bulletinKinds = [
  { id: 1, name: '通知' },
  { id: 2, name: '奖励' },
  { id: 3, name: '惩罚' },
]
/**
 * Also names kind 4, which can be shown but is not among the kinds to choose from. So 2 gives 奖励
 * and 4 gives 升级公告, while undefined or an unknown number gives an empty string.
 */
export const bulletinKindName = (type: number | undefined): string =>
  [...bulletinKinds, { id: 4, name: '升级公告' }].find(({ id }) => id === type)?.name ?? ''

/**
 * projects is 0 and therefore falsy: compare with the constant, since a truth test would take it
 * for no scope.
 */
export const BulletinScope = { projects: 0, all: 1, houses: 2 } as const
export type BulletinScope = CodeOf<typeof BulletinScope>
export const bulletinScopes = [
  { id: BulletinScope.all, name: '全部房源' },
  { id: BulletinScope.projects, name: '指定项目' },
  { id: BulletinScope.houses, name: '指定合整租房源' },
]

export const Audience = { tenant: 1, coResident: 2, occupant: 3, manager: 4 } as const
export type Audience = CodeOf<typeof Audience>
export const audiences = [
  { id: Audience.tenant, name: '承租人' },
  { id: Audience.coResident, name: '同住人' },
  { id: Audience.occupant, name: '入住人' },
  { id: Audience.manager, name: '管理人' },
]

export const EjectMode = { once: 1, always: 2, counted: 3 } as const
export type EjectMode = CodeOf<typeof EjectMode>
export const ejectModes = [
  { id: EjectMode.once, name: '仅弹窗一次' },
  { id: EjectMode.always, name: '每次都弹' },
  { id: EjectMode.counted, name: '自定义弹窗次数' },
]

export const SaveAs = { draft: 1, release: 2 } as const
export type SaveAs = CodeOf<typeof SaveAs>

export const FeedbackStatus = { sent: 1, answered: 2, closed: 3 } as const
export type FeedbackStatus = CodeOf<typeof FeedbackStatus>
/**
 * Sent and answered look the same on purpose of the table: a reply that is still unseen shows in
 * Feedback.isNewMessage instead.
 */
export const feedbackLooks: StateLooks<1 | 2 | 3> = {
  [FeedbackStatus.sent]: { text: '处理中', tone: 'due' },
  [FeedbackStatus.answered]: { text: '处理中', tone: 'due' },
  [FeedbackStatus.closed]: { text: '已关闭', tone: 'off' },
}
export const FeedbackEvent = { closed: 3, reply: 4 } as const
export type FeedbackEvent = CodeOf<typeof FeedbackEvent>
export const problemTypes = [
  { id: 1, name: 'BUG缺陷' },
  { id: 2, name: '困惑与建议' },
]
/**
 * The ids do not follow the positions (the second entry is 3), so find an entry by id and not by
 * index.
 */
export const terminalTypes = [
  { id: 1, name: 'PC端' },
  { id: 3, name: '微信小程序' },
  { id: 2, name: '租客小程序' },
]
