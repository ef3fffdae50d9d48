// Houses on outside platforms. The platforms are simulated: each house takes them a few seconds.
import {
  getFishPromotionNum,
  listOffShelf,
  listPromotionHistory,
  listPutOn,
  promotionListPlatform,
  type Platform,
} from '@/areas/marketing/api/promotion'
import { AccountStatus, platformNames, Shelving, ShelvingStatus } from '@/areas/marketing/codes'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { lockOf } from '../houses/roomLock'
import { addressOf, findRoom, isLettable } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { isOccupied, statusOf } from '../houses/state'

/** One request to one platform about one room. */
export interface ListingRecord {
  id: string
  tenantId: string
  roomId: string
  platform: number
  operate: Shelving
  isFishReal?: boolean
  isOffDelete?: boolean
  empId: string
  createTime: number
  /** When the platform's answer is there, and why it says no. */
  answerTime: number
  failReason?: string
}

const TIME_PER_HOUSE = 4000
/** The sample companies have no account with these. */
const notActivated = [10, 11]

const platforms: Platform[] = Object.keys(platformNames).map(code => ({
  platform: Number(code),
  status: notActivated.includes(Number(code)) ? AccountStatus.notActivated : AccountStatus.open,
}))

function statusOfRecord(store: Store, { answerTime, failReason }: ListingRecord): ShelvingStatus {
  if (answerTime > store.now()) return ShelvingStatus.waiting
  return failReason ? ShelvingStatus.refused : ShelvingStatus.done
}

export const isListed = (store: Store, roomId: string, platform: number): boolean =>
  store.listings
    .by('room', roomId)
    .findLast(record => record.platform === platform && statusOfRecord(store, record) === ShelvingStatus.done)
    ?.operate === Shelving.on

function refusalOf(store: Store, room: Room, platform: number, operate: Shelving): string | undefined {
  if (notActivated.includes(platform)) return '平台账号未开通'
  if (operate === Shelving.off) return isListed(store, room.id, platform) ? undefined : '房源未在该平台上架'
  if (isListed(store, room.id, platform)) return '房源已在该平台上架'
  if (isOccupied(statusOf(store, room))) return '房源已出租'
  return room.pictures.length ? undefined : '房源缺少图片'
}

type Request = Pick<ListingRecord, 'operate' | 'empId' | 'isFishReal' | 'isOffDelete'>

export function startJob(
  store: Store,
  rooms: readonly Room[],
  platformList: readonly number[],
  request: Request,
): void {
  const createTime = store.now()
  rooms.forEach((room, index) => {
    const ofRoom = {
      tenantId: room.home.tenantId,
      roomId: room.id,
      answerTime: createTime + (index + 1) * TIME_PER_HOUSE,
    }
    for (const platform of new Set(platformList)) {
      const failReason = refusalOf(store, room, platform, request.operate)
      store.listings.add({ id: store.newId(), ...request, ...ofRoom, platform, createTime, failReason })
    }
  })
}

/** The houses of the company's latest batch, and those of them that still wait for an answer. */
function jobOf({ store, me }: Context) {
  const records = store.listings.by('tenant', me.enterprise.tenantId)
  const batch = records.filter(({ createTime }) => createTime === records.at(-1)!.createTime)
  const countRooms = (some: readonly ListingRecord[]) => new Set(some.map(({ roomId }) => roomId)).size
  return {
    totalNum: countRooms(batch),
    lastNum: countRooms(batch.filter(({ answerTime }) => answerTime > store.now())),
  }
}

function shelve(context: Context, houseIds: string[], platformList: number[], request: Omit<Request, 'empId'>): void {
  const { store, me } = context
  if (!platformList.length || platformList.some(code => !Object.hasOwn(platformNames, code))) fail('请选择平台!')
  if (jobOf(context).lastNum) fail('有上下架任务正在处理，请稍后再试')
  const rooms = [...new Set(houseIds)].map(id => findRoom(context, id))
  if (!rooms.length || !rooms.every(isLettable)) fail('请选择房源!')
  if (rooms.some(room => lockOf(store, room))) fail('房源处于锁房状态，不可上下架')
  startJob(store, rooms, platformList, { ...request, empId: me.employee.empId })
}

export const listingHandlers = withRight(
  ['mk_extension_promotion', 'mk_extension_promotion_lsjl'],
  [
    answer(promotionListPlatform, () => platforms),
    answer(getFishPromotionNum, (_query, context) => jobOf(context)),
    answer(listPromotionHistory, (query, context) => {
      const { store } = context
      const room = findRoom(context, query.houseId)
      const rows = newestFirst(store.listings.by('room', room.id)).map(record => {
        const { id, platform, operate, createTime, empId } = record
        const status = statusOfRecord(store, record)
        const failReason = status === ShelvingStatus.refused ? record.failReason : undefined
        return { id, platform, operate, createTime, status, failReason, createrName: staffOf(store, empId).name }
      })
      const found = rows.filter(
        row =>
          (['platform', 'operate', 'status'] as const).every(key => !query[key] || Number(query[key]) === row[key]) &&
          [addressOf(store, room), row.createrName].some(text => text.includes(query.fuzzyKeyword ?? '')),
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
