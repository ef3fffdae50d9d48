import { apiChange, apiPost, type Page, type PageQuery } from '@/core/request'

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
export const listEntranceGuardsOfHouse = (houseId: string) =>
  apiPost<EntranceGuard[]>('/app2b/sd/entrance/guard/list_by_house_pid', { id: houseId })
export const viewEntranceGuard = (id: string) => apiPost<EntranceGuard>('/app2b/sd/entrance/guard/view', { id })
export const removeEntranceGuardAuth = (change: AuthChange) => apiChange('/app2b/sd/entrance/guard/auth/remove', change)
export const freezeEntranceGuardAuth = (change: AuthChange) => apiChange('/app2b/sd/entrance/guard/auth/frozen', change)
export const unfreezeEntranceGuardAuth = (change: AuthChange) =>
  apiChange('/app2b/sd/entrance/guard/auth/unfrozen', change)
/** Asks a person for their face; `forceCover` deletes the one that they gave before. */
export const inviteEntranceGuardFace = (body: { id: string; forceCover?: true }) =>
  apiChange('/app2b/sd/entrance/guard/face_invite', body)
export const listPullDahuaEntranceGuards = (query: VendorEntranceQuery) =>
  apiPost<Page<VendorEntrance>>('/app2b/sd/entrance/guard/list_pull_dahua_entrance_guard', query)
export const listPullLifangEntranceGuards = (query: VendorEntranceQuery) =>
  apiPost<Page<VendorEntrance>>('/app2b/sd/entrance/guard/list_pull_lifang_entrance_guard', query)
export const listCheckInPersonsByHouse = (houseId: string) =>
  apiPost<{ id: string; name: string; phone: string }[]>('/app2b/house_check_in_person/get_list_by_house_id', {
    id: houseId,
  })
