import type { CodeOf, StateLooks } from '@/core/codes'

/** Whom a lead is about: somebody who wants to rent, or who offers houses. */
export type ClueKind = 'renter' | 'owner'
/** What people ask for through outside channels: a viewing, or that the company takes their house. */
export type EnquiryKind = 'online' | 'delegate'
export const clueKindOf = { online: 'renter', delegate: 'owner' } as const

/** `clueType` */
export const Pool = { private: 1, public: 2 } as const
export type Pool = CodeOf<typeof Pool>
export const poolNames = { renter: { 1: '私客', 2: '公客' }, owner: { 1: '私盘', 2: '公盘' } } as const

export const ClueStatus = { open: 1, won: 2, lost: 3, void: 4 } as const
export type ClueStatus = CodeOf<typeof ClueStatus>
export const clueStates: StateLooks<ClueStatus> = {
  [ClueStatus.open]: { text: '正常', tone: 'info' },
  [ClueStatus.won]: { text: '关闭（我签）', tone: 'off' },
  [ClueStatus.lost]: { text: '关闭（他签）', tone: 'off' },
  [ClueStatus.void]: { text: '已作废', tone: 'off' },
}

export const urgencies: StateLooks<number> = {
  1: { text: '紧急', tone: 'overdue' },
  2: { text: '一般', tone: 'due' },
  3: { text: '暂缓', tone: 'let' },
  4: { text: '更久', tone: 'info' },
}

export const EnquiryStatus = { pending: 1, handled: 2, cancelled: 3 } as const
export type EnquiryStatus = CodeOf<typeof EnquiryStatus>
export const enquiryStates: StateLooks<EnquiryStatus> = {
  [EnquiryStatus.pending]: { text: '待处理', tone: 'overdue' },
  [EnquiryStatus.handled]: { text: '已处理', tone: 'info' },
  [EnquiryStatus.cancelled]: { text: '已取消', tone: 'off' },
}

export type Choices = readonly { id: number; name: string }[]
const numbered = (...names: string[]): Choices => names.map((name, index) => ({ id: index + 1, name }))
export const choicesOf = (looks: StateLooks<number>): Choices =>
  numbered(...Object.values(looks).map(({ text }) => text))
export const nameIn = (choices: Choices, code: number | undefined) => choices.find(({ id }) => id === code)?.name

export const genders = numbered('男', '女')
export const leasePeriods = {
  renter: numbered('一个月', '三个月', '半年', '一年', '一年以上'),
  owner: numbered('1年', '3年', '6年', '12年'),
}
export const followStatuses = numbered('来电', '来访')
export const channels: Choices = [...numbered('官网', '微信小程序', '微信公众号', '租客App'), { id: 9, name: '其他' }]
export const viewedHouseTypes = numbered('整租', '合租', '独栋')
export const delegationTypes = numbered('整租', '独栋')
export const clueHouseTypes = numbered('分散式房源', '集中式项目')
export const SCATTERED = 1

/** What an offered house's rent is typed in. */
export const PriceUnit = { yuan: 1, tenThousand: 2 } as const
export type PriceUnit = CodeOf<typeof PriceUnit>

/** How somebody was in touch, where a note tells its kind by a number. */
export const contactTypes = numbered('带看', '来电', '去电', '来访', '到访')

export const REMINDER = '添加提醒'
export const VIEWING = '带看'
