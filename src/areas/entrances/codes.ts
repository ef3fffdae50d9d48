/*
 * Holds the codes that entrance guards, passes and passages carry, with the words and tones that
 * show them. Each set of codes is a constant object plus a type of the same name derived from it,
 * so one import serves both values and types. The tables of names are keyed by those constants,
 * never by bare numbers.
 */
import type { CodeOf, StateLooks } from '@/core/codes'

/** `locationType`: what an entrance guard stands in front of. */
export const GuardPlace = { community: 1, building: 2, unit: 3 } as const
export type GuardPlace = CodeOf<typeof GuardPlace>

export const guardPlaces = [
  { id: GuardPlace.community, name: '小区' },
  { id: GuardPlace.building, name: '楼栋' },
  { id: GuardPlace.unit, name: '单元' },
]

/**
 * A code outside the list reads as a unit: 2 gives 楼栋, while 3 and an unknown 7 both give 单元.
 */
export const guardPlaceName = (locationType: number): string =>
  guardPlaces.find(({ id }) => id === locationType)?.name ?? '单元'

/** `authStatus` */
export const PassStatus = { upcoming: 1, active: 2, expired: 3, frozen: 4, awaitsFace: 5 } as const
export type PassStatus = CodeOf<typeof PassStatus>

/**
 * Keyed by status, so a new one in `PassStatus` needs its look here too, and its place in the
 * conditions of the pass menu.
 */
export const passStates: StateLooks<PassStatus> = {
  [PassStatus.upcoming]: { text: '待生效', tone: 'info' },
  [PassStatus.active]: { text: '生效中', tone: 'let' },
  [PassStatus.expired]: { text: '已过期', tone: 'off' },
  [PassStatus.frozen]: { text: '已冻结', tone: 'overdue' },
  [PassStatus.awaitsFace]: { text: '待录入人脸', tone: 'due' },
}

export const UnlockMode = { face: 3, remote: 9 } as const
export type UnlockMode = CodeOf<typeof UnlockMode>
/**
 * Open to any number, but only 3 and 9 have a name; another mode yields undefined, which the
 * reader has to handle.
 */
export const unlockModeNames: Record<number, string> = {
  [UnlockMode.face]: '人脸识别',
  [UnlockMode.remote]: '远程开门',
}

/** `openDoorResult` */
export const OpenResult = { opened: 1, refused: 2 } as const
export type OpenResult = CodeOf<typeof OpenResult>
export const openResults: StateLooks<1 | 2> = {
  [OpenResult.opened]: { text: '成功', tone: 'let' },
  [OpenResult.refused]: { text: '失败', tone: 'overdue' },
}
