/*
 * Describes bulletins as they are read and as they are written, with the calls that list, save,
 * release, withdraw and remove them. Both shapes extend one common text. They differ in files and
 * audience: a saved bulletin carries whole records, while the form sends ids beside them.
 */
import type { ChosenBuilding } from '@/areas/houses/api/floors'
import type { FileRecord } from '@/core/api/files'
import type { Audience, BulletinScope, BulletinStatus, EjectMode, SaveAs } from '../codes'
import { change, post, type ById, type Page, type PageQuery, type Stamp } from '@/core/endpoint'

export interface BulletinHouse {
  houseId: string
  fullAddress: string
}

/** What is written, for either kind of reader. */
export interface BulletinText {
  /**
   * One of the Readers codes. It decides which of the two groups of optional fields below applies.
   */
  userType: string
  type: number
  title: string
  summary: string
  /** HTML. */
  content: string
  // For staff.
  targetIdList?: string[]
  targetName?: string
  /**
   * For staff, anything but 1 means release at once, and the form then carries no release time.
   */
  isScheduled?: 0 | 1
  releaseTime?: Stamp
  // For tenants.
  notifyPersonnelList?: Audience[]
  /**
   * A scope with three values in spite of its name: 0 is chosen projects, 1 all, 2 single houses.
   */
  isAll?: BulletinScope
  ejectMode?: EjectMode
  ejectCount?: number
  beginTime?: Stamp
  endTime?: Stamp
}

/** A saved choice calls a room's id `houseId`. */
export type SavedBuilding = Omit<ChosenBuilding, 'floorList'> & {
  /**
   * toChoice copies houseId to `id`, which the editor's ChosenBuilding needs.
   */
  floorList: { floor: number; isAll: 0 | 1; roomList: { doorplate: string; houseId: string }[] }[]
}

export interface Bulletin extends BulletinText {
  id: string
  status: BulletinStatus
  createrName?: string
  fileList: FileRecord[]
  bulletinBuildingExtraList?: SavedBuilding[]
  bulletinExtraList?: BulletinHouse[]
}

export interface BulletinForm extends BulletinText {
  id?: string
  status?: BulletinStatus
  operateType: SaveAs
  /** As loaded. */
  fileList?: FileRecord[]
  fileIdList: string[]
  /**
   * Saved files that the draft no longer holds. With a and b saved and b and c in the draft,
   * fileIdList is b, c and this is a.
   */
  rmFileIdList: string[]
  bulletinBuildingExtraList?: ChosenBuilding[]
  roomIdList?: string[]
}

export interface BulletinQuery extends PageQuery {
  id?: string
  status?: number | string
  userType?: string
  type?: number | string
  releaseTimeStart?: number
  releaseTimeEnd?: number
  /** Of the publisher. */
  deptId?: string
  maintainerId?: string
}

export const listBulletins = post<BulletinQuery, Page<Bulletin>>('/app2b/bulletin/list')
export const viewBulletin = post<ById, Bulletin>('/app2b/bulletin/view')
export const addBulletin = change<BulletinForm>('/app2b/bulletin/add')
export const updateAndReleaseBulletin = change<BulletinForm>('/app2b/bulletin/update_and_release')
export const releaseBulletin = change<ById>('/app2b/bulletin/release_now')
export const withdrawBulletin = change<ById>('/app2b/bulletin/withdraw')
export const removeBulletin = change<ById>('/app2b/bulletin/remove')
