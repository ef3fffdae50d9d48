/*
 * Opens a popup for the room pressed on a board and then runs the way the user picked there.
 * `openQuickLinks` has `ask` merge the pressed cell with a newly fetched summary into one
 * `QuickRoom`, and the ways and actions are worked out from that object. Marks are checked while a
 * link is built, so one that the user has no mark for is left out instead of failing when pressed.
 * Signing, voiding and reminding load the house's record again when they run, because the room may
 * have changed or lacks the details they need.
 */
import { lazy } from '@/components/common/lazy'
import { WaterKind } from '@/areas/meters/codes'
import { CustomerType } from '@/areas/people/codes'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { HouseType, RoomStatus } from '@/areas/houses/codes'
import { houseCentralizedRoomView } from '@/areas/houses/api/projects'
import { getHouseBizInfoById, getWholeHouseData, housePopRoom, houseShareViewRoom } from '@/areas/houses/api/houses'
import type { RoomCell } from '@/areas/houses/api/board'
import type { RoomSummary } from '@/areas/houses/api/view'
import { lockHouse, unlockHouse } from '@/areas/houses/flows/houseLock'
import { openNote } from '@/areas/houses/flows/notes'
import { isTheirs } from '@/areas/houses/flows/ownership'
import { voidContract } from '@/areas/tenantContracts/flows/voidContract'
import { mayVoid } from '@/areas/tenantContracts/flows/guards'
import { shownPhone } from '@/areas/tenantContracts/flows/shownPhone'
import { openPopup } from '@/components/overlay/dialogs'
import { toast, whileWanted, withLoading } from '@/core/feedback'
import { openHouseDetail } from '@/areas/houses/flows/houseDetail'
import type { IconName } from '@/core/icons'
import type { Mark } from '@/core/marks'
import { open, openPlace, placeAt, type Place } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark, session } from '@/core/session'
import { isPublicPlace } from '@/areas/houses/rules/identity'
import { moduleMarkOf } from '@/areas/houses/rules/fields'
import { houseMark, mayEditRent } from '@/areas/houses/rules/rights'
import { signContract } from '../../components/startBusiness'

/** The pressed room as of now. */
export interface QuickRoom
  extends RoomSummary, Pick<RoomCell, 'status' | 'actualPrice' | 'isBook' | 'isBillOverdue' | 'isLocked'> {
  /** The house is the person's to change. */
  mayEdit: boolean
}

/** Where a quick link leads; the promise ends when the user is done there. */
export type Way = () => Promise<unknown>

export interface QuickLink {
  name: string
  icon: IconName
  run: Way
}

const QuickLinks = lazy(() => import('./QuickLinks.vue'))

const RENT_PLANS = 'pages/houseExd/index/rentAllocationEdit'

/**
 * `recordOf` looks the request up by house type through a cast, which hides a missing key from the
 * type checker. A further type that gets that far needs an entry here, or the call fails.
 */
const views = {
  [HouseType.whole]: getWholeHouseData,
  [HouseType.shared]: houseShareViewRoom,
  [HouseType.centralized]: houseCentralizedRoomView,
}
/**
 * Undefined means either a public place, for which no request is sent, or a reply without data.
 * Callers stop or fall back on it without telling the two apart.
 */
const recordOf = async ({ houseId, houseType }: Pick<RoomCell, 'houseId' | 'houseType'>, silent = false) =>
  isPublicPlace({ houseType })
    ? undefined
    : (await okReply(views[houseType as keyof typeof views]({ houseId }, { silent })))?.data
const viewOf = (room: QuickRoom) => withLoading(recordOf(room))

/** A link for holders of the mark only. */
const linkTo = (mark: Mark, place: Place): Way | undefined => (hasMark(mark) ? () => openPlace(place) : undefined)

export function tenantWay({ renterContract: contract, checkInInfo: stay, houseType }: QuickRoom): Way | undefined {
  // A contract over several houses is opened by its main id, others by their own. With
  // `renterContractMainId` 7 and `renterContractId` 31, `severalHouses` leads to 7 and another
  // model to 31.
  const id =
    contract?.renterModelType === ContractModel.severalHouses
      ? contract.renterContractMainId
      : contract?.renterContractId
  // A stay counts only when no contract id was found, so a room with both leads to the contract.
  if (!id && stay) return linkTo('mk_house_chec_in_ck', placeAt('pages/checkin/detail', { id: stay.houseCheckInId }))
  // A contract without an id still gives holders of the mark something to press, which ends in a
  // message. With neither contract nor stay there is no way at all.
  if (!id) return contract && hasMark('mk_contract_tenant_ck') ? async () => toast('合同不存在') : undefined
  return linkTo('mk_contract_tenant_ck', placeAt('pages/contract/tenant/detail', { goType: 'houseFul', id, houseType }))
}

export const ownerWay = ({ ownerContract }: QuickRoom): Way | undefined =>
  ownerContract &&
  linkTo(
    'mk_contract_owner_ck',
    placeAt('pages/ownerContract/detail', { goType: 'houseFul', id: ownerContract.contractId }),
  )

/** To a device, or to where one is bound. */
export function deviceWays({ houseId, fullAddress, doorLock, electricMeter, waterMeter, mayEdit }: QuickRoom) {
  const place = { houseId, fullAddress, source: 'board' }
  // Binding a lock takes a mark of its own, while for meters `mayEdit` is enough.
  const mayBindLock = mayEdit && hasMark('mk_smartDevices_doorLoc_bd')
  const wayTo = (mark: Mark, device: Place | false, binding: Place | false) => {
    // A device that is there wins over the screen for binding one. The same viewing mark is asked
    // for both, so without it a person who may edit gets no way to bind either.
    const target = device || binding
    return target ? linkTo(mark, target) : undefined
  }
  return {
    lock: wayTo(
      'mk_smartDevices_doorLoc_ck',
      !!doorLock?.id && placeAt('pages/plugin/smartDoorLockDetail', { houseId, id: doorLock.id }),
      mayBindLock && placeAt('pages/smartDoorLock/singleBinding', { ...place, isBatch: 1 }),
    ),
    electric: wayTo(
      'mk_smartDevices_electric_ck',
      !!electricMeter?.id && placeAt('pages/smart-meter/detail', { id: electricMeter.id }),
      mayEdit && placeAt('pages/smart-meter/singleMeter', place),
    ),
    water: wayTo(
      'mk_smartDevices_water_ck',
      !!waterMeter?.id &&
        placeAt('pages/smart-meter/smartWater/detail', { id: waterMeter.id, meterType: waterMeter.meterType }),
      mayEdit && placeAt('pages/smart-meter/smartWater/singleWater', { ...place, meterType: WaterKind.cold }),
    ),
  }
}

async function signFor(room: QuickRoom) {
  // Signing starts from the full record, since the summary isn't what `signContract` is given
  // here. Without a record nothing happens.
  const house = await viewOf(room)
  if (house) await signContract(house)
}

/** The contract of this moment, not the one of when the list was loaded. */
async function voidLatest(room: QuickRoom) {
  // The two requests don't depend on each other and run together. Both are needed: the record
  // tells the parties and the state of the contract, the business info its latest id.
  const [house, business] = await Promise.all([viewOf(room), okReply(getHouseBizInfoById({ id: room.houseId }))])
  if (!house || !business) return
  const contract = house.renterContractInfo
  const contractId = business.data?.renterContract?.latestContractId
  if (!contract || !contractId) return toast('合同不存在')
  // A person is named by their own name and phone, any other customer by those of the manager.
  const party =
    contract.customerType === CustomerType.person
      ? `${contract.renterName}-${shownPhone(contract.renterPhone)}`
      : `${contract.renterManagerName}-${shownPhone(contract.renterManagerPhone)}`
  // The link was offered on the mark alone, so whether this contract may be voided is asked here,
  // of the one just loaded.
  if (mayVoid(contract)) await voidContract({ contractId, party })
}

/** The list doesn't tell the reminder, and saving it anew would drop what it says. */
async function setReminder(room: QuickRoom) {
  const house = await viewOf(room)
  if (house) await openNote('reminder', { id: room.houseId, houseType: room.houseType }, house.remindContent, true)
}

/** What can be done with the room at once. */
export function quickActions(room: QuickRoom): QuickLink[] {
  const { houseId, houseType, fullAddress: name, status, mayEdit, renterContract } = room
  // Locking and unlocking need both: the house is theirs to change, and they hold the edit mark
  // for this kind of room.
  const mayChange = mayEdit && hasMark(houseMark('edit', room))
  // A locked room that isn't closed and has no contract can offer signing and unlocking; a closed
  // one that isn't locked offers neither signing nor locking.
  const links: (QuickLink | false)[] = [
    { name: '房源详情', icon: 'house', run: () => openHouseDetail(room) },
    status !== RoomStatus.closed &&
      !renterContract &&
      hasMark('mk_contract_tenant_tjdfyht') && {
        name: room.isBook ? '预定签约' : '签约',
        icon: 'file-pen',
        run: () => signFor(room),
      },
    mayChange && !!room.isLocked && { name: '解锁', icon: 'lock-open', run: () => unlockHouse({ houseId, name }) },
    mayChange &&
      !room.isLocked &&
      status !== RoomStatus.closed && { name: '锁房', icon: 'lock', run: () => lockHouse({ houseId, name }) },
    hasMark(houseMark('reminder', room)) && {
      name: '房间提醒',
      icon: 'bell',
      run: () => setReminder(room),
    },
    mayEditRent(room, mayEdit, session.marks.value) && {
      name: '租金配置',
      icon: 'badge-japanese-yen',
      run: () => open(RENT_PLANS, { moduleMark: moduleMarkOf(houseType), houseId, houseType }),
    },
    !!renterContract &&
      hasMark('mk_contract_tenant_zf') && { name: '作废合同', icon: 'file-x', run: () => voidLatest(room) },
  ]
  // Only a real `false` is dropped, so each condition above must end in a boolean. Without its
  // `!!`, an `isLocked` of 0 would stay in the list as if it were a link.
  return links.filter(link => link !== false)
}

/** A room may leave it to its house to say who looks after it. */
const mayEditHouse = ({ houseType, maintainerId, deptId, houseInfo }: RoomSummary) =>
  isTheirs({
    houseType,
    maintainerId: maintainerId || (houseInfo?.maintainerId ?? ''),
    deptId: deptId || (houseInfo?.deptId ?? ''),
  })

async function ask(room: RoomCell): Promise<QuickRoom | undefined> {
  const { houseId, housePid, houseType, status, actualPrice, isBook, isBillOverdue } = room
  const told = (await okReply(housePopRoom({ houseId })))?.data
  if (!told) return undefined
  // The ids and the type of the pressed cell come last and override what the summary says.
  const summary = { ...told, houseId, housePid, houseType }
  const [mayEdit, lock] = await Promise.all([
    mayEditHouse(summary).catch(() => undefined),
    // Neither a board nor this summary need tell of a lock; the room's own record does.
    told.lockedType ?? (room.isLocked || recordOf(room, true).then(record => record?.lockedType)),
  ])
  // Undefined comes from the failed ownership check alone and ends the opening. A plain `false`
  // goes on, and the popup opens for a room that can't be changed.
  if (mayEdit === undefined) return undefined
  // A told `lockedType` of 0 settles it as 0 even if the cell said locked. If it is null, a cell
  // with `isLocked` 1 gives 1 with no further request, and a cell with 0 has the record asked.
  const isLocked = lock ? 1 : 0
  return { ...summary, status, actualPrice, isBook, isBillOverdue, isLocked, mayEdit }
}

/** Shows who rents the room and what is in it, and leads on from there. False when the user just closed it. */
export async function openQuickLinks(room: RoomCell, lowBattery: number): Promise<boolean> {
  const pressed = await whileWanted(() => ask(room))
  // A room that couldn't be loaded gives false as well, before any popup is shown.
  if (!pressed) return false
  const way = await openPopup(QuickLinks, { room: pressed, lowBattery })
  // The popup has answered before the way runs, and the wait lasts until the user is done there.
  await way?.()
  return way !== undefined
}
