import { change, post, type ById, type Page, type PageQuery } from '@/core/endpoint'

export interface EntranceGuard {
  id: string
  brand: number
  locationType: number
  fullAddress: string
  remark?: string
  brandName?: string
  sn?: string
  uuid?: string
}

export interface VendorEntranceQuery extends PageQuery {
  authAccountId: string
  brand: number
  deviceSn?: string
  deviceCode?: string
}

export interface VendorEntrance {
  deviceCode: string
  deviceSn: string
  /** 1: bound already. */
  isBound: number
}

/** `isAll`: on all devices of the person, not only on this one. */
type AuthChange = { id: string; isAll: 0 | 1 }

/** Those on the way to a house: of its community, its building and its unit. */
export const listEntranceGuardsOfHouse = post<ById, EntranceGuard[]>('/app2b/sd/entrance/guard/list_by_house_pid')
export const viewEntranceGuard = post<ById, EntranceGuard>('/app2b/sd/entrance/guard/view')
export const removeEntranceGuardAuth = change<AuthChange>('/app2b/sd/entrance/guard/auth/remove')
export const freezeEntranceGuardAuth = change<AuthChange>('/app2b/sd/entrance/guard/auth/frozen')
export const unfreezeEntranceGuardAuth = change<AuthChange>('/app2b/sd/entrance/guard/auth/unfrozen')
/** Asks a person for their face; `forceCover` deletes the one that they gave before. */
export const inviteEntranceGuardFace = change<{ id: string; forceCover?: true }>('/app2b/sd/entrance/guard/face_invite')
export const listPullDahuaEntranceGuards = post<VendorEntranceQuery, Page<VendorEntrance>>(
  '/app2b/sd/entrance/guard/list_pull_dahua_entrance_guard',
)
export const listPullLifangEntranceGuards = post<VendorEntranceQuery, Page<VendorEntrance>>(
  '/app2b/sd/entrance/guard/list_pull_lifang_entrance_guard',
)
