/*
 * Decides what can be done with a bulletin and converts it for the editor and back. The menu
 * depends on the status and on the marks that the user holds. A bulletin is edited as a draft,
 * either new or made by toDraft, and toBulletinForm turns it into the form to send, comparing it
 * with the saved one to find cleared fields and removed files. Both directions share goesAtOnce,
 * so they agree on when a release time counts.
 */
import type { ChosenBuilding } from '@/areas/houses/api/floors'
import { withEmptied } from '@/core/copy'
import { addMonthsWithinMonth, DAY, formatMoment, startOfDay } from '@/core/date'
import type { HeldMarks } from '@/core/marks'
import { buildMenu, isOneOf, type MenuEntry } from '@/core/menu'
import type { Bulletin, BulletinForm, BulletinHouse, SavedBuilding } from '../api/bulletins'
import { Audience, bulletinKindName, BulletinScope, BulletinStatus, EjectMode, Readers, type SaveAs } from '../codes'

export type BulletinOperation = 'release' | 'edit' | 'remove' | 'republish' | 'withdraw'

type Standing = Pick<Bulletin, 'status'>
const isOut = ({ status }: Standing) => status === BulletinStatus.released
/**
 * A draft is not ready: it can be edited or removed, but not released from the menu.
 */
const isReady = ({ status }: Standing) => isOneOf<number>(status, BulletinStatus.waiting, BulletinStatus.withdrawn)

/**
 * The sort numbers repeat because released and unreleased bulletins share no entry. A waiting one
 * offers release, edit and remove, a released one republish and withdraw.
 */
const entries: readonly MenuEntry<Standing, BulletinOperation>[] = [
  { type: 'release', name: '立即发布', icon: 'send', sort: 1, marks: ['mk_bulletin_fb'], when: isReady },
  { type: 'edit', name: '编辑', icon: 'pencil', sort: 2, marks: ['mk_bulletin_bj'], when: one => !isOut(one) },
  { type: 'remove', name: '删除', icon: 'trash-2', sort: 3, marks: ['mk_bulletin_sc'], when: one => !isOut(one) },
  { type: 'republish', name: '修改重新发布', icon: 'pencil', sort: 1, marks: ['mk_bulletin_cxfb'], when: isOut },
  { type: 'withdraw', name: '撤回', icon: 'undo-2', sort: 2, marks: ['mk_bulletin_ch'], when: isOut },
]
export const bulletinOperations = (bulletin: Standing, marks: HeldMarks) => buildMenu(entries, bulletin, marks)

/**
 * Editing and republishing have no question here, so look up only the three operations below.
 */
export function bulletinQuestions({ type, releaseTime }: Bulletin) {
  const kind = `「${bulletinKindName(type)}」公告吗？`
  return {
    release: { title: `确定要发布此${kind}`, tips: '发布后，通知对象将会收到一条消息公告', done: '发布成功' },
    remove: { title: `确定要删除此${kind}`, tips: '删除后，不可恢复，请谨慎操作', done: '删除成功' },
    withdraw: {
      title: `确定要撤回于${formatMoment(releaseTime) || '-'}发布的${kind}`,
      tips: '撤回后，通知对象将不可见',
      done: '撤回成功',
    },
  }
}

export const toChoice = ({ floorList, ...building }: SavedBuilding): ChosenBuilding => ({
  ...building,
  floorList: floorList.map(({ roomList, ...floor }) => ({
    ...floor,
    roomList: roomList.map(room => ({ ...room, id: room.houseId })),
  })),
})

/** A bulletin in the editor. */
export type BulletinDraft = Omit<Bulletin, 'id' | 'status' | 'bulletinBuildingExtraList' | 'bulletinExtraList'> &
  Partial<Pick<Bulletin, 'id' | 'status'>> & { buildings: ChosenBuilding[]; houses: BulletinHouse[] }

/**
 * A function, so that drafts do not share their arrays.
 */
const blank = () => ({ type: 1, title: '', summary: '', content: '', fileList: [], buildings: [], houses: [] })
/**
 * Midday of the given day, whatever its hour: 09:30 and 23:00 both give 12:00. The day must be one
 * that startOfDay can read.
 */
const noonOf = (day: string | number) => startOfDay(day)! + DAY / 2

export const newStaffDraft = (): BulletinDraft => ({ ...blank(), userType: Readers.staff, isScheduled: 0 })

export const newTenantDraft = (now: number): BulletinDraft => ({
  ...blank(),
  userType: Readers.tenants,
  isAll: BulletinScope.all,
  notifyPersonnelList: [Audience.tenant],
  ejectMode: EjectMode.once,
  beginTime: noonOf(now),
  endTime: noonOf(addMonthsWithinMonth(now, 1)),
})

/**
 * A staff bulletin without isScheduled counts as immediate. One for tenants never does, so its
 * releaseTime is left alone.
 */
const goesAtOnce = ({ userType, isScheduled }: Pick<Bulletin, 'userType' | 'isScheduled'>) =>
  userType === Readers.staff && isScheduled !== 1

export function toDraft({ bulletinBuildingExtraList, bulletinExtraList, ...bulletin }: Bulletin): BulletinDraft {
  // A house list that is not empty sets the scope to houses, whatever isAll was saved.
  const houses = bulletinExtraList ?? []
  return {
    ...bulletin,
    // The moment of the last release is no time for the next.
    ...(goesAtOnce(bulletin) && { isScheduled: 0, releaseTime: undefined }),
    isAll: houses.length ? BulletinScope.houses : bulletin.isAll,
    buildings: (bulletinBuildingExtraList ?? []).map(toChoice),
    houses,
  }
}

/** Only what the chosen scope means is sent: the rest would widen the audience unseen. */
export function toBulletinForm(draft: BulletinDraft, operateType: SaveAs, saved?: Bulletin): BulletinForm {
  const { buildings, houses, fileList, ...text } = draft
  const fileIdList = fileList.map(({ id }) => id)
  // Empty for a new bulletin, as there is nothing saved to remove.
  const rmFileIdList = (saved?.fileList ?? []).map(({ id }) => id).filter(id => !fileIdList.includes(id))
  const { status, fileList: savedFiles } = saved ?? {}
  // The time is blanked before withEmptied compares with the saved bulletin, so that an old time
  // is sent as null. The second spread comes last because the saved status must win over the
  // draft's.
  const form = {
    ...withEmptied({ ...text, ...(goesAtOnce(draft) && { releaseTime: undefined }) }, saved ?? {}),
    ...{ status, operateType, fileList: savedFiles, fileIdList, rmFileIdList },
  }
  // The audience lists belong to tenants' bulletins, so a staff form goes without them.
  if (draft.userType === Readers.staff) return form
  // Both lists are present whatever the scope: houses sends room ids and an empty building list,
  // and all sends two empty lists.
  return {
    ...form,
    bulletinBuildingExtraList: draft.isAll === BulletinScope.projects ? buildings : [],
    roomIdList: draft.isAll === BulletinScope.houses ? houses.map(({ houseId }) => houseId) : [],
  }
}

/**
 * Turns <p>停水</p> into 停水. Entities such as &nbsp; stay as they are written.
 */
export const withoutTags = (html: string): string => html.replace(/<[^>]*>/g, '').trim()
