/*
 * Keeps the bulletins of an enterprise and brings them to their readers, who are either staff or
 * tenants. A form becomes a kept record in `save`, which leaves it a draft, sets it waiting for
 * its time or passes it to `release`. Releasing works out the readers at that moment and sends
 * messages or SMS; withdrawing changes the status and takes the messages back. Operations on a
 * stored bulletin go through `findFor`, which checks its state and the person's rights before
 * anything is changed. Records hold ids of files and rooms, which `toBulletin` turns into details
 * for display.
 */
import type { ChosenBuilding } from '@/areas/houses/api/floors'
import { buildingName, includesRoom } from '@/areas/houses/rules/buildingChoice'
import { viewNoticeOfMessage } from '@/areas/messages/api'
import { NoticeSubType } from '@/areas/messages/codes'
import {
  addBulletin,
  listBulletins,
  releaseBulletin,
  removeBulletin,
  updateAndReleaseBulletin,
  viewBulletin,
  withdrawBulletin,
  type Bulletin,
  type BulletinForm,
  type BulletinText,
} from '@/areas/office/api/bulletins'
import { Audience, bulletinKindName, BulletinScope, BulletinStatus, Readers, SaveAs } from '@/areas/office/codes'
import { bulletinOperations, type BulletinOperation } from '@/areas/office/rules/bulletins'
import { requireRight, withRight } from '../../checks'
import { at } from '../../clock'
import { answer, fail, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { is, isAmong, isWithinDays, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { colleagues, departmentsBelow } from '../accounts/departments'
import type { Employee } from '../accounts/model'
import { residents } from '../checkIns/actions'
import type { Room } from '../houses/model'
import { findRoom } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { notify, retract } from '../messages/messages'
import { contactOf, customerOf } from '../people/customers'
import { currentContract } from '../tenantContracts/actions'

/**
 * The stored form differs from the one sent to clients: files and rooms are kept as ids and looked
 * up on each view, while the author's name and department are copied at creation and stay as they
 * were then.
 */
export interface KeptBulletin extends BulletinText {
  id: string
  tenantId: string
  author: Pick<Employee, 'empId' | 'name' | 'deptId'>
  createTime: number
  status: BulletinStatus
  fileIds: string[]
  buildings: ChosenBuilding[]
  roomIds: string[]
}

/**
 * Without target departments all colleagues of the tenant are meant. Otherwise one match is
 * enough, in the main department or a part-time one. The list is worked out on each call, so a
 * move to another department changes the result for bulletins already released.
 */
function staffOf(store: Store, { tenantId, targetIdList = [] }: KeptBulletin): string[] {
  const departments = targetIdList.flatMap(id => departmentsBelow(store, id))
  return colleagues(store, tenantId)
    .filter(
      ({ deptId, partTimeDeptIds = [] }) =>
        !targetIdList.length || [deptId, ...partTimeDeptIds].some(id => departments.includes(id)),
    )
    .map(({ empId }) => empId)
}

/**
 * With chosen houses, the id of a home also covers the rooms in it, since a room matches by its
 * own id or by that of its home. Any scope other than houses and all is decided by the chosen
 * buildings, floors and rooms.
 */
function isInScope({ isAll, buildings, roomIds }: KeptBulletin, { id, home }: Room): boolean {
  if (isAll === BulletinScope.houses) return roomIds.includes(id) || roomIds.includes(home.id)
  if (isAll === BulletinScope.all) return true
  return buildings.some(
    choice => choice.buildingInfoId === home.buildingId && includesRoom(choice, home.floor, home.id),
  )
}

/**
 * Occupants come from the residents of the room, the other audiences from its current contract, so
 * a room without a contract yields no tenant, co-resident or manager.
 */
function phonesIn(store: Store, roomId: string, audience: number): string[] {
  if (audience === Audience.occupant)
    return residents(store, roomId).map(one => contactOf(customerOf(store, one)).phone)
  const contract = currentContract(store, roomId)
  if (!contract) return []
  if (audience === Audience.tenant) return [contactOf(customerOf(store, contract)).phone]
  const { togetherList, managerList } = contract.signer
  // Either list may be missing, and a person without a phone is dropped instead of adding an empty
  // entry.
  return ((audience === Audience.coResident ? togetherList : managerList) ?? []).flatMap(one => one.phone || [])
}

/** Staff get a message. The tenants' app isn't here, so they get an SMS in its place. */
export function release(store: Store, bulletin: KeptBulletin): void {
  // The time comes from the given store's clock. A caller that passes a store set to another time
  // with `at` thereby decides the release time that is recorded.
  Object.assign(bulletin, { status: BulletinStatus.released, releaseTime: store.now() })
  const { id, title, summary, notifyPersonnelList = [] } = bulletin
  if (bulletin.userType === Readers.staff) {
    const notice = { subType: NoticeSubType.bulletin, title, content: summary, about: { id } }
    return notify(store, staffOf(store, bulletin), { type: 'systemBulletin', ...notice })
  }
  const rooms = store.houses.rooms.by('tenant', bulletin.tenantId).filter(room => isInScope(bulletin, room))
  const phones = rooms.flatMap(room => notifyPersonnelList.flatMap(audience => phonesIn(store, room.id, audience)))
  // The set removes repeats: someone who is both tenant and occupant, or who rents three of the
  // rooms, gets one SMS.
  for (const to of new Set(phones)) store.send({ to, text: `【公告】${title}` })
}

/**
 * Messages are found by subtype and bulletin id, so this takes back all that were sent for the
 * bulletin. The release time stays on the record.
 */
function withdraw(store: Store, bulletin: KeptBulletin): void {
  bulletin.status = BulletinStatus.withdrawn
  retract(store, NoticeSubType.bulletin, bulletin.id)
}

/**
 * Safe to run as often as needed, because `release` moves the status away from waiting. A bulletin
 * due at 10:00 and noticed at 10:07 is still recorded as released at 10:00.
 */
export function releaseDueBulletins(store: Store): void {
  for (const bulletin of store.bulletins.all())
    if (bulletin.status === BulletinStatus.waiting && bulletin.releaseTime! <= store.now())
      release(at(store, bulletin.releaseTime!), bulletin)
}

/**
 * Fields not taken out in the first line pass to the client through `text`. A new internal field
 * in KeptBulletin therefore has to be removed here too.
 */
function toBulletin(store: Store, kept: KeptBulletin): Bulletin {
  const { tenantId: _tenantId, author, fileIds, buildings, roomIds, ...text } = kept
  return {
    ...text,
    createrName: author.name,
    fileList: filesByIds(store, fileIds),
    bulletinExtraList: roomIds.map(houseId => ({ houseId, fullAddress: placeOf(store, houseId).fullAddress })),
    bulletinBuildingExtraList: buildings.map(({ floorList, ...building }) => ({
      ...building,
      floorList: floorList.map(({ roomList, ...floor }) => ({
        ...floor,
        roomList: roomList.map(({ id, doorplate }) => ({ houseId: id, doorplate })),
      })),
    })),
  }
}

/**
 * Ownership is checked on the building's project. A missing building and a project that fails the
 * check give the same message. The address is built from stored data and replaces the one in the
 * form.
 */
function namedBuilding(context: Context, choice: ChosenBuilding): ChosenBuilding {
  const { buildings, projects } = context.store.houses
  const building = buildings.get(choice.buildingInfoId) ?? fail('楼栋不存在')
  const { name } = ownRecord(context, projects.get(building.projectId), '楼栋不存在')
  return { ...choice, address: buildingName({ ...building, buildingInfoId: building.id, name }) }
}

/**
 * Reads only the fields that belong to the chosen kind of reader. Buildings and rooms are looked
 * up on the way, so the record gets ids and addresses from the store.
 */
function readForm(context: Context, form: BulletinForm) {
  const { userType, type, title, summary = '', content = '', fileIdList = [] } = form
  const common = { userType, type, title, summary, content, fileIds: fileIdList, buildings: [], roomIds: [] }
  if (userType === Readers.staff) {
    const { targetIdList, targetName, isScheduled, releaseTime } = form
    // An undefined time still counts as a property for Object.assign in `save`, so an edit that
    // drops the schedule also clears the time kept earlier. The branch for tenants names
    // `releaseTime` for the same reason.
    return { ...common, targetIdList, targetName, isScheduled, releaseTime: isScheduled ? releaseTime : undefined }
  }
  const { isAll, notifyPersonnelList, ejectMode, ejectCount, beginTime, endTime } = form
  const buildings = (form.bulletinBuildingExtraList ?? []).map(choice => namedBuilding(context, choice))
  const roomIds = (form.roomIdList ?? []).map(id => findRoom(context, id).id)
  return {
    ...common,
    isAll,
    notifyPersonnelList,
    ejectMode,
    ejectCount,
    beginTime,
    endTime,
    buildings,
    roomIds,
    releaseTime: undefined,
  }
}

const GONE = '该公告不存在或已删除'

/** The bulletin, as long as its state and the person's rights allow the operation. */
function findFor(context: Context, id: string | undefined, operation: BulletinOperation): KeptBulletin {
  const bulletin = ownRecord(context, context.store.bulletins.get(id), GONE)
  const isOffered = bulletinOperations(bulletin, context.me.marks).some(({ type }) => type === operation)
  return isOffered ? bulletin : fail('公告状态已变更或暂无权限，请刷新后重试')
}

/**
 * Writes a new bulletin, or writes over `saved` in place. The form is read first, so a building
 * that can't be found stops the call before any text is stored.
 */
function save(context: Context, form: BulletinForm, saved?: KeptBulletin): void {
  const { store, me } = context
  const { empId, name, deptId } = me.employee
  // Every save starts from draft, even for a bulletin that was withdrawn before; the lines at the
  // end raise the status if the form asks for a release.
  const text = { ...readForm(context, form), status: BulletinStatus.draft }
  const start = { tenantId: me.enterprise.tenantId, author: { empId, name, deptId }, createTime: store.now() }
  // `start` goes only into new records. An edit keeps the id, author and creation time of the
  // first save, whoever makes it.
  const bulletin: KeptBulletin = saved
    ? Object.assign(saved, text)
    : store.bulletins.add({ id: store.newId(), ...start, ...text })
  if (form.operateType !== SaveAs.release) return
  // With the clock at 9:00, a release time of 10:00 leaves the bulletin waiting for
  // `releaseDueBulletins`. A time that is absent, past or exactly now releases it at once, and
  // `release` then replaces it with the current time.
  if (bulletin.releaseTime && bulletin.releaseTime > store.now()) bulletin.status = BulletinStatus.waiting
  else release(store, bulletin)
}

export const bulletinHandlers = [
  ...withRight('mk_bulletin', [
    answer(listBulletins, (query, { store, me }) => {
      const { id, status, userType, type, releaseTimeStart, releaseTimeEnd, deptId, maintainerId } = query
      const found = store.bulletins
        .by('tenant', me.enterprise.tenantId)
        .filter(
          one =>
            is(id, one.id) &&
            is(status, one.status) &&
            is(userType, one.userType) &&
            is(type, one.type) &&
            isWithinDays(one.releaseTime, releaseTimeStart, releaseTimeEnd) &&
            isAmong(departmentsBelow(store, deptId), one.author.deptId) &&
            is(maintainerId, one.author.empId),
        )
      return page(
        newestFirst(found).map(one => toBulletin(store, one)),
        query,
      )
    }),
    answer(viewBulletin, ({ id }, context) =>
      toBulletin(context.store, ownRecord(context, context.store.bulletins.get(id), GONE)),
    ),
  ]),

  answer(addBulletin, (form, context) => {
    // A new bulletin needs this right even as a draft. An edit saved as a draft depends on the
    // check in `findFor` alone.
    if (!form.id || form.operateType === SaveAs.release) requireRight(context, 'mk_bulletin_fb')
    save(context, form, form.id ? findFor(context, form.id, 'edit') : undefined)
  }),
  answer(updateAndReleaseBulletin, (form, context) => {
    const bulletin = findFor(context, form.id, 'republish')
    // This must come before the save. `retract` goes by the bulletin's id, which stays the same,
    // so in the opposite order it would also take back the messages just sent.
    withdraw(context.store, bulletin)
    // The operation is set here whatever the form says, but a release time in the future still
    // makes the bulletin wait.
    save(context, { ...form, operateType: SaveAs.release }, bulletin)
  }),
  answer(releaseBulletin, ({ id }, context) => release(context.store, findFor(context, id, 'release'))),
  answer(withdrawBulletin, ({ id }, context) => withdraw(context.store, findFor(context, id, 'withdraw'))),
  answer(removeBulletin, ({ id }, context) => context.store.bulletins.remove(findFor(context, id, 'remove'))),

  /** What a system message leads to: a notice of the platform, or a bulletin that is out and meant for the reader. */
  answer(viewNoticeOfMessage, ({ id }, context) => {
    const { store, me } = context
    const notice = store.messages.notices.get(id)
    if (notice) return notice
    const bulletin = ownRecord(context, store.bulletins.get(id), GONE)
    // The readers are worked out afresh, so an employee who has since left the chosen departments
    // gets the same 404 as for a withdrawn bulletin.
    if (bulletin.status !== BulletinStatus.released || !staffOf(store, bulletin).includes(me.employee.empId))
      fail('该公告已撤回', 404)
    const { title, summary, content, releaseTime = 0, fileList } = toBulletin(store, bulletin)
    return { id, typeName: bulletinKindName(bulletin.type), title, summary, content, releaseTime, fileList }
  }),
]
