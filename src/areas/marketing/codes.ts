import { stateLook, type CodeOf, type StateLooks } from '@/core/codes'
import type { Fen } from '@/core/money'

export const PlatformCode = { website: 1, xianyu: 4, fang: 6, tmall: 7 } as const

export const platformNames: Readonly<Record<number, string>> = {
  1: '官网/官微',
  2: '58租房',
  3: '58公寓馆',
  4: '闲鱼租房',
  5: '贝壳租房',
  6: '房天下',
  7: '天猫好房',
  8: '高德租房',
  9: '聚多房',
  10: '诸葛找房',
  11: '建信住房',
}
/** Accounts know 58租房 as 18, the history as 2. */
export const platformName = (code: number) => platformNames[code === 18 ? 2 : code] ?? '全部平台'
export const accountPlatforms: readonly number[] = Object.keys(platformNames).map(code =>
  code === '2' ? 18 : Number(code),
)

/** Those that cost coins, by the name that ends their fields of a `ListingAllowance`. */
export const paidPlatforms: Readonly<Record<number, string>> = { 4: 'Fish', 6: 'Ftx', 7: 'Tmall', 8: 'Amap' }

/** Those on which a single house is put from the app. */
export const listablePlatforms: readonly number[] = [1, 4, 6, 7, 8, 9, 10, 11]

/** The company's account with a platform. */
export const AccountStatus = { open: 1, frozen: 2, notActivated: 3, underReview: 4 } as const
export type AccountStatus = CodeOf<typeof AccountStatus>

export const Shelving = { on: 1, off: 3 } as const
export type Shelving = CodeOf<typeof Shelving>
export const shelvingName = (code: number) => ({ [Shelving.on]: '上架', [Shelving.off]: '下架' })[code] ?? '操作'

/** What a platform has made of a request. */
export const ShelvingStatus = { waiting: 1, done: 2, refused: 3 } as const
export type ShelvingStatus = CodeOf<typeof ShelvingStatus>
export const shelvingStates: StateLooks<ShelvingStatus> = {
  [ShelvingStatus.waiting]: { text: '处理中', tone: 'due' },
  [ShelvingStatus.done]: { text: '成功', tone: 'let' },
  [ShelvingStatus.refused]: { text: '失败', tone: 'overdue' },
}

/** `onShelfStatus`: how a house stands on one platform. */
export const ShelfState = { all: 0, listed: 1, never: 2, waiting: 3, refused: 4, takenOff: 6 } as const
export type ShelfState = CodeOf<typeof ShelfState>
export const shelfStates: StateLooks<number> = {
  [ShelfState.listed]: { text: '已上架', tone: 'let' },
  [ShelfState.never]: { text: '未上架', tone: 'free' },
  [ShelfState.waiting]: { text: '处理中', tone: 'due' },
  [ShelfState.refused]: { text: '上架失败', tone: 'overdue' },
  [ShelfState.takenOff]: { text: '已下架', tone: 'off' },
}

export const EquityType = { deposit: 11, coins: 1 } as const
export type EquityType = CodeOf<typeof EquityType>
export const equityTypes = [
  { id: EquityType.deposit, name: '保证金' },
  { id: EquityType.coins, name: '推广币' },
]

export const ChangeType = { expense: 1, income: 2 } as const
export type ChangeType = CodeOf<typeof ChangeType>
export const signedAmount = ({ changeType, amount = 0 }: { changeType?: number; amount?: Fen }): Fen =>
  changeType === ChangeType.expense ? -amount : amount

export const AppealPlatform = { xianyu: 1, fang: 2 } as const
export type AppealPlatform = CodeOf<typeof AppealPlatform>
export const appealPlatforms = [
  { id: AppealPlatform.xianyu, name: '闲鱼', code: PlatformCode.xianyu },
  { id: AppealPlatform.fang, name: '房天下', code: PlatformCode.fang },
]

/** A reason's code begins with its platform's. */
const reasons = [
  ['微商骚扰', '同行骚扰', '非租房咨询', '不回复咨询'],
  ['中介同行', '无租房意向', '已租房', '微商推销', '其他'],
].map((names, platform) => names.map((name, index) => ({ id: `${platform + 1}${index + 1}`, name })))
export const reasonsOf = (platform: number) => reasons[platform - 1] ?? []
export const reasonName = (code: string | number) =>
  reasons.flat().find(({ id }) => id === String(code))?.name ?? '其他'

export const AppealStatus = { running: 1, handled: 2, cancelled: 3 } as const
export type AppealStatus = CodeOf<typeof AppealStatus>
/** `handleResult` */
export const AppealOutcome = { refunded: 1, rejected: 2 } as const
export type AppealOutcome = CodeOf<typeof AppealOutcome>
/** Who made it: the company itself, or the platform on its behalf. */
export const AppealSource = { own: 1, onBehalf: 2 } as const
export type AppealSource = CodeOf<typeof AppealSource>
/** A handled one counts as 20 and its outcome. */
export const appealStates: StateLooks<1 | 21 | 22 | 3> = {
  1: { text: '处理中', tone: 'due' },
  21: { text: '已退款', tone: 'let' },
  22: { text: '已驳回', tone: 'overdue' },
  3: { text: '已取消', tone: 'off' },
}
export const appealLook = ({ status, handleResult = 0 }: { status: number; handleResult?: number }) =>
  stateLook(appealStates, status === AppealStatus.handled ? 20 + handleResult : status)
