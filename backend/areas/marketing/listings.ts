// Houses on outside platforms. The platforms are simulated: each house takes them a few seconds.
import {
  getFishPromotionNum,
  listOffShelf,
  listPromotionHistory,
  listPutOn,
  promotionListPlatform,
  type Platform,
} from '@/areas/marketing/api/promotion'
import { HouseType } from '@/areas/houses/codes'
import {
  accountPlatforms,
  AccountStatus,
  ChangeType,
  EquityType,
  paidPlatforms,
  PlatformCode,
  platformName,
  Shelving,
  ShelvingStatus,
} from '@/areas/marketing/codes'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { lockOf } from '../houses/roomLock'
import { addressOf, findRoom, isLettable } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { isOccupied, statusOf } from '../houses/state'
import { balanceOf, book, DEPOSIT_PER_HOUSE, LISTING_PRICE } from './equity'

/** One request to one platform about one room. */
export interface ListingRecord {
  id: string
  tenantId: string
  roomId: string
  platform: number
  /**
   * Whether the request puts the room on the platform or takes it off.
   */
  operate: Shelving
  /**
   * Kept for Xianyu alone when a job starts, and can be set later on a standing listing by
   * markAsReal.
   */
  isFishReal?: boolean
  isOffDelete?: boolean
  empId: string
  /**
   * The same for all records of one job; jobOf recognises the latest batch by it.
   */
  createTime: number
  /** When the platform's answer is there, and why it says no. */
  answerTime: number
  /**
   * Already known when the record is made. Anything that shows it must first check that answerTime
   * has passed.
   */
  failReason?: string
}

const TIME_PER_HOUSE = 4000
/**
 * Larger jobs speed up to stay at about this many milliseconds in total.
 */
const LONGEST_JOB = 20_000
/** The sample companies have no account with these. */
const notActivated = [10, 11]

const platforms: Platform[] = accountPlatforms.map(platform => ({
  platform,
  status: notActivated.includes(platform) ? AccountStatus.notActivated : AccountStatus.open,
}))

/**
 * The status isn't stored but follows from the clock: a record turns from waiting to done or
 * refused without being written again.
 */
export function statusOfRecord(store: Store, { answerTime, failReason }: ListingRecord): ShelvingStatus {
  if (answerTime > store.now()) return ShelvingStatus.waiting
  return failReason ? ShelvingStatus.refused : ShelvingStatus.done
}

/** The request by which the room stands on the platform now. */
export function listingOf(store: Store, roomId: string, platform: number): ListingRecord | undefined {
  // Waiting and refused requests are passed over, so a room stays listed until a take-off has been
  // answered. This relies on the records being in the order they were added.
  const last = store.listings
    .by('room', roomId)
    .findLast(record => record.platform === platform && statusOfRecord(store, record) === ShelvingStatus.done)
  // If the last request carried out was a take-off, the room isn't on the platform.
  return last?.operate === Shelving.on ? last : undefined
}

export const isListed = (store: Store, roomId: string, platform: number): boolean =>
  !!listingOf(store, roomId, platform)

/** The deposit must vouch for all houses that are marked as real, or are about to be. */
export function requireDeposit(context: Context): void {
  const { store, me } = context
  // Counts marked requests that are still waiting and will succeed, and those by which a room is
  // listed now. Comparing with listingOf by identity leaves out older listings that were replaced
  // or taken off, which still carry their mark.
  const marked = store.listings
    .by('tenant', me.enterprise.tenantId)
    .filter(
      record =>
        record.isFishReal &&
        !record.failReason &&
        (record.answerTime > store.now() || record === listingOf(store, record.roomId, record.platform)),
    )
  // An exact match is enough: with 200,000 deposited, 40 marked houses pass and the 41st needs
  // 205,000 and fails.
  if (marked.length * DEPOSIT_PER_HOUSE > balanceOf(context, EquityType.deposit))
    fail('保证金余额不足，不可标记真实房源')
}

/** A paid platform takes its coins at once, and gives them back with a refusal. */
function charge(store: Store, room: Room, { tenantId, platform, failReason, answerTime }: ListingRecord): void {
  const entry = {
    tenantId,
    platform,
    equityType: EquityType.coins,
    amount: LISTING_PRICE,
    fullAddress: addressOf(store, room),
  }
  // Booked at the current time, so the balance falls before the platform has answered.
  book(store, { ...entry, changeType: ChangeType.expense, summary: `${platformName(platform)}上架` })
  // The refund is booked right away but dated to the answer, and entriesOf hides it until then. A
  // refused house thus ties up its 200 coins for the few seconds of the job.
  if (failReason)
    book(
      store,
      { ...entry, changeType: ChangeType.income, summary: `${platformName(platform)}上架失败退回` },
      answerTime,
    )
}

/**
 * Gives the first reason that applies, or nothing if the platform accepts. The answer is fixed
 * when the job starts, so later changes to the room don't alter it.
 */
function refusalOf(store: Store, room: Room, platform: number, operate: Shelving): string | undefined {
  if (notActivated.includes(platform)) return '平台账号未开通'
  // A take-off needs nothing but a standing listing, so let rooms and rooms without pictures can
  // still be removed.
  if (operate === Shelving.off) return isListed(store, room.id, platform) ? undefined : '房源未在该平台上架'
  // Looks at answered requests only; one that is still waiting doesn't count as listed.
  if (isListed(store, room.id, platform)) return '房源已在该平台上架'
  if (isOccupied(statusOf(store, room))) return '房源已出租'
  if (platform === PlatformCode.fang && room.home.houseType === HouseType.shared) return '该平台暂不接收合租房源'
  return room.pictures.length ? undefined : '房源缺少图片'
}

type Request = Pick<ListingRecord, 'operate' | 'empId' | 'isFishReal' | 'isOffDelete'>

export function startJob(
  store: Store,
  rooms: readonly Room[],
  platformList: readonly number[],
  request: Request,
): void {
  // Read once so that all records of the job share it.
  const createTime = store.now()
  // Three rooms take 4 seconds each and finish after 12; ten rooms take 2 seconds each and finish
  // after 20. With no rooms the division gives Infinity, the pace stays at 4000 and the loop does
  // nothing.
  const pace = Math.min(TIME_PER_HOUSE, Math.ceil(LONGEST_JOB / rooms.length))
  rooms.forEach((room, index) => {
    // Rooms are answered one after another, the first after one pace. All platforms of one room
    // answer at the same moment.
    const ofRoom = {
      tenantId: room.home.tenantId,
      roomId: room.id,
      answerTime: createTime + (index + 1) * pace,
    }
    // The set drops repeated codes, which would otherwise be recorded and charged twice.
    for (const platform of new Set(platformList)) {
      const failReason = refusalOf(store, room, platform, request.operate)
      const isFishReal = request.isFishReal && platform === PlatformCode.xianyu
      // The platform's own isFishReal comes after the request's fields and replaces them, so a
      // mark meant for Xianyu doesn't reach the other platforms.
      const record = store.listings.add({
        id: store.newId(),
        ...request,
        ...ofRoom,
        platform,
        isFishReal,
        createTime,
        failReason,
      })
      // Only putting on costs coins, and a listing bound to be refused is charged as well, since
      // charge also books its refund.
      if (request.operate === Shelving.on && paidPlatforms[platform]) charge(store, room, record)
    }
  })
}

/** The houses of the company's latest batch, and those of them that still wait for an answer. */
function jobOf({ store, me }: Context) {
  const records = store.listings.by('tenant', me.enterprise.tenantId)
  // With no records the callback doesn't run, so the missing last record isn't touched and both
  // counts are 0.
  const batch = records.filter(({ createTime }) => createTime === records.at(-1)!.createTime)
  // Counts rooms, not records: one room sent to three platforms is one house.
  const countRooms = (some: readonly ListingRecord[]) => new Set(some.map(({ roomId }) => roomId)).size
  return {
    totalNum: countRooms(batch),
    lastNum: countRooms(batch.filter(({ answerTime }) => answerTime > store.now())),
  }
}

export function shelve(
  context: Context,
  houseIds: string[],
  platformList: number[],
  request: Omit<Request, 'empId'>,
): void {
  const { store, me } = context
  // A request may name 58租房 by the history's code.
  const accounts = platformList.map(
    code => accountPlatforms.find(account => platformName(account) === platformName(code)) ?? fail('请选择平台!'),
  )
  // The company must wait until its latest batch is fully answered, so that refusals are judged on
  // settled listings.
  if (jobOf(context).lastNum) fail('有上下架任务正在处理，请稍后再试')
  // Repeated ids would stretch the job and charge the room again.
  const rooms = [...new Set(houseIds)].map(id => findRoom(context, id))
  if (!rooms.length || !rooms.every(isLettable)) fail('请选择房源!')
  if (rooms.some(room => lockOf(store, room))) fail('房源处于锁房状态，不可上下架')
  // The job is recorded before the two checks below, because they read the charges and marks it
  // adds.
  startJob(store, rooms, accounts, { ...request, empId: me.employee.empId })
  // The charges are already deducted, so a balance of exactly 0 passes. With 400 coins, three
  // houses on one paid platform leave -200 and fail. Refunds for refusals are dated later and
  // don't help here.
  if (balanceOf(context, EquityType.coins) < 0) fail('推广币余额不足')
  // The new requests are still waiting, and requireDeposit includes waiting ones that aren't going
  // to be refused.
  if (request.isFishReal) requireDeposit(context)
}

export const platformHandlers = [answer(promotionListPlatform, () => platforms)]

export const listingHandlers = withRight(
  ['mk_extension_promotion', 'mk_extension_promotion_lsjl'],
  [
    answer(getFishPromotionNum, (_query, context) => jobOf(context)),
    answer(listPromotionHistory, (query, context) => {
      const { store } = context
      const room = findRoom(context, query.houseId)
      const rows = newestFirst(store.listings.by('room', room.id)).map(record => {
        const { id, platform, operate, createTime, empId } = record
        const status = statusOfRecord(store, record)
        // Held back until the answer is due, though the record has it from the start.
        const failReason = status === ShelvingStatus.refused ? record.failReason : undefined
        return { id, platform, operate, createTime, status, failReason, createrName: staffOf(store, empId).name }
      })
      // A filter that is empty or 0 is ignored. Platforms are compared by name, so either of two
      // codes with the same name finds the row. The keyword is looked for in the platform's name,
      // the employee's name and the visible reason, so a pending refusal can't be found by its
      // text.
      const found = rows.filter(
        row =>
          (['operate', 'status'] as const).every(key => !query[key] || Number(query[key]) === row[key]) &&
          (!query.platform || platformName(Number(query.platform)) === platformName(row.platform)) &&
          [platformName(row.platform), row.createrName, row.failReason].some(text =>
            text?.includes(query.fuzzyKeyword ?? ''),
          ),
      )
      return page(found, query)
    }),
    answer(listPutOn, ({ houseIdList, platformList, isFishReal }, context) =>
      shelve(context, houseIdList, platformList, { operate: Shelving.on, isFishReal: !!isFishReal }),
    ),
    answer(listOffShelf, ({ houseIdList, platformList, isOffDelete }, context) =>
      shelve(context, houseIdList, platformList, { operate: Shelving.off, isOffDelete: !!isOffDelete }),
    ),
  ],
)
