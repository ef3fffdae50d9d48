import type { CodeOf, StateLooks } from '@/core/codes'

export const PlatformCode = { website: 1, xianyu: 4, tmall: 7 } as const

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
export const platformName = (code: number) => platformNames[code] ?? '全部平台'

/** Those on which a single house is put from the app. */
export const listablePlatforms: readonly number[] = [1, 4, 6, 7, 8, 9, 10, 11]

/** The company's account with a platform. */
export const AccountStatus = { open: 1, frozen: 2, notActivated: 3 } as const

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
