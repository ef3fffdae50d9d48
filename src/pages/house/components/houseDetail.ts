import { configGet } from '@/core/api/configuration'
import { Brand } from '@/areas/devices/rules/brands'
import { getHouseBizInfoById, housePopRoom, type HouseBusiness } from '@/areas/houses/api/houses'
import type { RoomPlace } from '@/areas/houses/api/records'
import type { HouseView } from '@/areas/houses/api/view'
import { HouseType, RoomStatus } from '@/areas/houses/codes'
import { isTheirs } from '@/areas/houses/flows/ownership'
import { isOk, okReply, type Envelope } from '@/core/request'
import { defaultTagRule, type TagRule } from '@/areas/houses/rules/afterRentTags'
import { isCentralized, isLetByRoom, isPublicPlace } from '@/areas/houses/rules/identity'
import { listCentralizedHouseDoorLocks, listHouseDoorLocks } from '@/areas/locks/api/locks'
import { MAIN_DOOR } from '@/areas/locks/rules/locks'
import { hasMark } from '@/core/session'
import type { HouseKind } from './kinds'

/** A house with all that decides what may be done with it, as of one moment. */
export interface HouseDetail {
  house: HouseView
  /** The house is the person's to change. */
  mayEdit: boolean
  /** The contracts in force. */
  business: HouseBusiness
  /** Somebody lives there without a contract. */
  isLivedIn: boolean
  /** There is a lock on the way into it. */
  hasDoorLock: boolean
  /** What the company asks of after-rent tags. */
  tagRule: (name: string) => TagRule
}

const PARTNER = 1

async function tagRules({ moduleMark }: HouseKind, { deptId }: HouseView): Promise<HouseDetail['tagRule']> {
  const reply = await configGet({ moduleMark, deptId }, { silent: true })
  const fields = reply.data?.fieldsObj ?? {}
  return name => ({ ...defaultTagRule, ...(fields[name] as TagRule | undefined) })
}

/** A room keeps the state of one that is lived in on the day on which it falls vacant. */
async function isLivedIn({ id, status, vacantDays }: HouseView): Promise<boolean> {
  if (status !== RoomStatus.livedIn || vacantDays > 0) return false
  const reply = await okReply(housePopRoom({ houseId: id }, { silent: true }))
  return !reply || !!reply.data?.checkInInfo?.houseCheckInId
}

/** A plain lock has one password and takes no others. */
const takesKeys = (lock: { id: string; brand?: number } | undefined) => !!lock?.id && lock.brand !== Brand.plain

/** The record of a room may not tell of its lock; the list of the house's doors does. Only those who may open them are told. */
async function hasLock(house: HouseView): Promise<boolean> {
  if (takesKeys(house.doorLock)) return true
  if (!isLetByRoom(house) || !hasMark('mk_smartDevices_doorLoc_ck') || !hasMark('mk_smartDevices_doorLoc_sqmm'))
    return false
  const listDoors = isCentralized(house) ? listCentralizedHouseDoorLocks : listHouseDoorLocks
  const reply = await okReply(listDoors({ id: house.housePid }, { silent: true }))
  // The screen of its keys loads the doors itself, and says when it can't.
  if (!reply) return true
  // Of the doors of a project's suite only the names are told.
  return (reply.data ?? []).some(
    ({ houseId, roomName, doorLock }) =>
      takesKeys(doorLock) && (houseId === house.id || roomName === house.roomName || roomName === MAIN_DOOR),
  )
}

/**
 * Loads everything anew, so that nothing acts on the contracts of yesterday or of another room. Rejects where the reply
 * about its contracts, rights or rules is lost: what was known of them holds then, and without it the user tries again.
 * The contracts that are `known` also hold where the service refuses to tell.
 */
export async function loadHouse(
  kind: HouseKind,
  houseId: string,
  isPartner: boolean,
  known: HouseBusiness = {},
): Promise<Envelope<HouseDetail>> {
  if (isPartner) {
    const { data, ...reply } = await kind.partnerView({ houseId, scene: PARTNER })
    const seen = { mayEdit: false, hasDoorLock: false, isLivedIn: false, business: {}, tagRule: () => defaultTagRule }
    return isOk(reply) && data ? { ...reply, data: { house: { ...data, isCooperation: PARTNER }, ...seen } } : reply
  }
  const asked = getHouseBizInfoById({ id: houseId }, { silent: true })
  // Nobody waits for it where the house itself doesn't come.
  asked.catch(() => {})
  const { data: house, ...reply } = await kind.view({ houseId })
  if (!isOk(reply) || !house) return reply
  const [business, livedIn, mayEdit, hasDoorLock, tagRule] = await Promise.all([
    isPublicPlace(house) ? undefined : asked,
    isLivedIn(house),
    isTheirs(house),
    hasLock(house),
    tagRules(kind, house),
  ])
  const contracts = isOk(business) ? (business?.data ?? {}) : known
  return { ...reply, data: { house, mayEdit, hasDoorLock, isLivedIn: livedIn, business: contracts, tagRule } }
}

/** What forms take over of the house that they are opened for. */
export function placeOf(house: HouseView): RoomPlace {
  // A room of a shared house goes by the alias and the department of that house.
  const hasHome = house.houseType === HouseType.shared && !!house.houseInfo.deptId
  const { houseAlias, deptId } = hasHome ? house.houseInfo : house
  return {
    houseId: house.id,
    housePid: house.housePid,
    fullAddress: house.fullAddress,
    pubFullAddress: house.pubFullAddress,
    roomName: house.roomName,
    houseAlias,
    houseType: house.houseType,
    deptId,
    // Forms look up a name that is missing.
    deptName: deptId === house.deptId ? house.deptName : undefined,
    maintainerId: house.maintainerId,
    maintainerName: house.maintainerName,
    actualPrice: house.actualPrice,
    basePrice: house.basePrice,
    preferentialPrice: isCentralized(house) ? house.preferentialPrice : undefined,
    lockedType: house.lockedType,
    buildingInfoId: house.buildingInfoId,
    renterName: house.renterContractInfo?.renterName,
    renterPhone: house.renterContractInfo?.renterPhone || house.renterContractInfo?.renterManagerPhone,
  }
}
