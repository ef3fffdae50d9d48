/*
 * Declares the requests about entrance guards and the shapes they exchange: the devices
 * themselves, their binding from a vendor's account, the passes of people, and the records of
 * passages and alarms. Reads are made with `post` and name both request and answer, while writes
 * are made with `change` and name only what is sent. A device and a pass are each addressed by
 * `id`, but whatever is listed for one device asks for `entranceGuardId`. Codes for place, state
 * and mode come from `./codes`, so screens and requests share the same numbers.
 */
import type { OnlineStatus } from '@/areas/devices/codes'
import type { AuthType } from '@/areas/locks/codes'
import { change, post, type ById, type Day, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { GuardPlace, OpenResult, PassStatus, UnlockMode } from './codes'

/**
 * A bound device as lists and details show it. Brand, online status and maintainer come as a code
 * or id together with a name, so these need no lookup for display; `locationType` comes without
 * one and is named by `guardPlaceName`.
 */
export interface EntranceGuard {
  id: string
  brand: number
  brandName: string
  locationType: GuardPlace
  fullAddress: string
  custName: string
  sn: string
  uuid: string
  mac?: string
  remark?: string
  onlineStatus: OnlineStatus
  onlineStatusName: string
  maintainerId: string
  maintainerName: string
  bindTime: Stamp
}

/**
 * Shared by the list and its count, so that passing the same criteria to both keeps the totals in
 * step with the rows. `brand` and `locationType` also accept null, which lets a filter hold an
 * explicit empty choice.
 */
export interface GuardCriteria {
  id?: string
  fuzzyKeyword?: string
  fuzzyQueryType?: number
  brand?: number | null
  locationType?: GuardPlace | null
  bindTimeBegin?: Day
  bindTimeEnd?: Day
  onlineStatusType?: OnlineStatus
}

export const listEntranceGuards = post<GuardCriteria & PageQuery, Page<EntranceGuard>>('/app2b/sd/entrance/guard/list')
/**
 * Takes no page, since it counts over the criteria and not over the rows of one page.
 */
export const countEntranceGuards = post<GuardCriteria, { total: number; onlineTotal: number; offlineTotal: number }>(
  '/app2b/sd/entrance/guard/list_stat',
)
/** Those on the way to a house: of its community, its building and its unit. */
export const listEntranceGuardsOfHouse = post<ById, EntranceGuard[]>('/app2b/sd/entrance/guard/list_by_house_pid')
export const viewEntranceGuard = post<ById, EntranceGuard>('/app2b/sd/entrance/guard/view')

/**
 * Marked `repeatable`, like the two edits below, which send the whole new value: sending the same
 * one twice asks for the same result.
 */
export const syncEntranceGuard = change<ById>('/app2b/sd/entrance/guard/sync_info', { repeatable: true })
export const editGuardMaintainer = change<ById & { maintainerId: string }>('/app2b/sd/entrance/guard/edit', {
  repeatable: true,
})
export const editGuardRemark = change<ById & { remark: string }>('/app2b/sd/entrance/guard/edit_remark', {
  repeatable: true,
})
/**
 * Not marked `repeatable`: each call is a new request to open the door, so a second one is not the
 * same as the first.
 */
export const openEntranceGuard = change<ById>('/app2b/sd/entrance/guard/remote_open')
export const unbindEntranceGuard = change<ById>('/app2b/sd/entrance/guard/unbind')

// Binding

export interface GuardDevice {
  /**
   * Code and serial number are both kept, because binding sends the pair on as it was listed.
   */
  deviceCode: string
  deviceSn: string
}

/**
 * The device together with the account and brand under which it was found; `listVendorGuards`
 * needs the same two values to list it.
 */
export interface ChosenGuard {
  authAccountId: string
  brand: number
  entranceGuardData: GuardDevice
}

/**
 * Extends the chosen device with where it stands and who looks after it.
 */
export interface GuardBinding extends ChosenGuard {
  locationType: GuardPlace
  /**
   * All six keys are required whatever the `locationType`, so a guard of a whole community still
   * has to send `buildingNo` and `unit`.
   */
  houseInfo: Record<'cityId' | 'cityName' | 'communityId' | 'communityName' | 'buildingNo' | 'unit', string>
  custName: string
  remark: string
  maintainerId: string
  maintainerName: string
  /** The device once more, under the key of its vendor. */
  dahuaEntranceGuard?: GuardDevice
  lifangEntranceGuard?: GuardDevice
}

/**
 * Builds the request for one vendor's path. Account and brand are required; code and serial number
 * are optional and narrow the search. `isBound` comes with each row as a number, not a boolean.
 */
const pull = post<
  PageQuery & Partial<GuardDevice> & { authAccountId: string; brand: number },
  Page<GuardDevice & { isBound: number }>
>

/**
 * The vendors differ in path only, so a caller can pick by key and treat the pages alike. A new
 * vendor needs an entry here and, if it follows the same pattern, its own key in `GuardBinding`.
 */
export const listVendorGuards = {
  dahua: pull('/app2b/sd/entrance/guard/list_pull_dahua_entrance_guard'),
  lifang: pull('/app2b/sd/entrance/guard/list_pull_lifang_entrance_guard'),
}
/**
 * Binds one device per call, as `entranceGuardData` holds a single one.
 */
export const bindEntranceGuard = change<GuardBinding>('/app2b/sd/entrance/guard/single_bind')

// Who may pass

export interface NewPass {
  /**
   * A list, so one grant can cover several devices with the same person and term.
   */
  entranceGuardIdList: string[]
  brand?: number
  authType: AuthType
  personName: string
  personPhone: string
  startTime: Stamp
  endTime: Stamp
  /** 1: by face. */
  passModeTypeList: number[]
  comment: string
}

/**
 * Reuses the descriptive fields of `NewPass`, so a change of type there carries over. The list of
 * devices and `passModeTypeList` are left out, so a pass that was read can't be sent back as a new
 * one without them.
 */
export interface Pass extends Pick<
  NewPass,
  'authType' | 'personName' | 'personPhone' | 'startTime' | 'endTime' | 'comment'
> {
  id: string
  /**
   * Decides which operations `passOperations` offers.
   */
  authStatus: PassStatus
  /** `SyncStatus` */
  syncStatus?: number
  personImage?: string
  fullAddress: string
  createrName: string
  createTime: Stamp
}

/**
 * Kept apart from `ById` because in the requests about passes `id` means the pass, not the device.
 */
type OfGuard = { entranceGuardId: string }
/** `isAll`: on all devices of the person, not only on this one. */
export type PassChange = ById & { isAll: number }

/**
 * `status` may be null or absent as well as one of the `PassStatus` codes.
 */
export const listPasses = post<OfGuard & PageQuery & { status?: PassStatus | null }, Page<Pass>>(
  '/app2b/sd/entrance/guard/auth/list',
)
/**
 * `total` may be missing, so a reader needs a fallback.
 */
export const countPasses = post<OfGuard, { total?: number }>('/app2b/sd/entrance/guard/auth/list_stat')
export const viewPass = post<ById, Pass>('/app2b/sd/entrance/guard/auth/view')
export const addPass = change<NewPass>('/app2b/sd/entrance/guard/unlock_auth/add')
/**
 * Removing, freezing and unfreezing share one shape, so a caller has to settle `isAll` for each of
 * them.
 */
export const removeEntranceGuardAuth = change<PassChange>('/app2b/sd/entrance/guard/auth/remove')
export const freezeEntranceGuardAuth = change<PassChange>('/app2b/sd/entrance/guard/auth/frozen')
export const unfreezeEntranceGuardAuth = change<PassChange>('/app2b/sd/entrance/guard/auth/unfrozen')
/** Asks a person for their face; `forceCover` deletes the one that they gave before. */
export const inviteEntranceGuardFace = change<ById & { forceCover?: true }>('/app2b/sd/entrance/guard/face_invite')
/**
 * Names the pass by `authId` where its neighbours use `id`, and takes the id of a file, so the
 * picture has to be uploaded before this call.
 */
export const saveEntranceFace = change<{ authId: string; fileId: string }>('/app2b/sd/entrance/guard/auth/save_face', {
  repeatable: true,
})

// What has happened at the gate

export interface Passage {
  id: string
  time: Stamp
  personName: string
  personPhone: string
  unlockMode: UnlockMode
  openDoorResult: OpenResult
  /** The face that the person has given, and the one that the gate saw. */
  personImage?: string
  recordImage?: string
}

export interface GuardAlarm {
  id: string
  time: Stamp
  content: string
}

/** Days, in milliseconds. */
type Period = OfGuard & PageQuery & { beginTime?: Stamp; endTime?: Stamp }

/**
 * The period and the other filters are optional and can be combined; the mode and the result also
 * accept null.
 */
export const listPassages = post<
  Period & { unlockMode?: UnlockMode | null; openDoorResult?: OpenResult | null; fuzzyKeyword?: string },
  Page<Passage>
>('/app2b/sd/entrance/guard/list_unlock_record')
export const listGuardAlarms = post<Period, Page<GuardAlarm>>('/app2b/sd/entrance/guard/list_alarm_record')
