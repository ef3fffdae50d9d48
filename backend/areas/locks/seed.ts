/*
 * Fills the store with locks, the keys given out on them, unlocking records, alarms, gateways and
 * locks that are not bound yet. seedLocks goes through the rooms first, where addLock binds a lock
 * and gives keys to the occupants, and then adds the extras. Past events are written through at(),
 * which takes the store and the moment they belong to. playBusyLock reads locks back from the
 * store by room, so it must run after the rooms.
 */
import { Brand, brandName } from '@/areas/devices/rules/brands'
import { AuthType, LockNetwork, PwdType } from '@/areas/locks/codes'
import { at, DAY, HOUR } from '../../clock'
import type { Store } from '../../store'
import { tellOfDevice } from '../devices/notices'
import { BUSY_ROOM, inEveryRoom, inRoom, MAIN_COMPANY, SECOND_COMPANY, type Stage } from '../houses/seed/stage'
import { authorize, bindLock, recordUnlocking, type NewAuthorization } from './actions'
import type { DoorLock, LockDevice } from './model'
import { occupantsOf } from './people'

/**
 * Online unless the type is ble; more is spread last so that it can overrule this, as h17 does
 * with a gateway lock that is offline.
 */
const lumio = (type: LockNetwork, more: Partial<DoorLock> = {}): Partial<DoorLock> => ({
  brand: Brand.lumio,
  type,
  isOnline: type !== LockNetwork.ble,
  ...more,
})

/** The locks that show something special, by their room; they are the latest, so the list begins with them. */
const specials: Record<string, Partial<DoorLock>> = {
  h1: lumio(LockNetwork.ble),
  h2: lumio(LockNetwork.gateway),
  h3: lumio(LockNetwork.fourG),
  h7: lumio(LockNetwork.wifi),
  [BUSY_ROOM]: lumio(LockNetwork.gateway),
  h9: { brand: Brand.zhifang },
  h11c: { brand: Brand.plain, pwd: '736295', power: 100 },
  h11b: { brand: Brand.linghu },
  h14a: { brand: Brand.leqi, gwId: 'gateway_1', uuid: '20417' },
  h14b: { brand: Brand.sciener },
  h14d: { brand: Brand.vooct },
  h15a: { brand: Brand.sakura },
  h15d: { brand: Brand.hbs },
  h15b: { brand: Brand.weiies, isOnline: false },
  h18b: { brand: Brand.yunding, isOnline: false },
  h17: lumio(LockNetwork.gateway, { isOnline: false, remark: '网关断电，需到门口用蓝牙操作' }),
  h8: lumio(LockNetwork.ble, { isActivated: false, isInitialized: false, remark: '新装，尚未激活' }),
  h5a: lumio(LockNetwork.ble, { fault: 'busy', remark: '蓝牙连不上，已报修' }),
  h5b: lumio(LockNetwork.ble, { fault: 'silent', remark: '连上后没有反应，已报修' }),
  h5c: lumio(LockNetwork.ble, { fault: 'drops', remark: '蓝牙容易断开，已报修' }),
  h13: { brand: Brand.zhifang, fault: 'refuses', remark: '删除密码总是失败，已报修' },
}

/**
 * The number makes the device distinct within its company: number 1 gives a MAC ending in A10025
 * and, for the main company, the serial SN100037. Two devices of one company must therefore never
 * share a number.
 */
function device(tenantId: string, id: string, number: number, brand: number): LockDevice {
  const mac = `C8${tenantId.slice(-4)}${(0xa10000 + number * 37).toString(16).toUpperCase()}`
  // A plain lock has no vendor account, and a Lumio lock uses its MAC as serial number.
  // addGateways spells the account id in the same way, which ties its gateways to the Leqi lock.
  return {
    ...{ id, tenantId, brand, mac, isOnline: true, power: 100, isActivated: true, isInitialized: true },
    authAccountId: brand === Brand.plain ? undefined : `account_${tenantId}_${brand}`,
    sn: brand === Brand.lumio ? mac : `SN${(tenantId === MAIN_COMPANY ? 100_000 : 500_000) + number * 37}`,
    name: `${brandName('lock', brand)}${mac.slice(-4)}`,
  }
}

function addLock(stage: Stage, number: number): void {
  const { store, chance, room } = stage
  const special = specials[room.id]
  if (number % 4 === 3 && !special) return
  const brand = special?.brand ?? chance.pick([Brand.yunding, Brand.guojia, Brand.sciener])
  // The place in specials sets the age in days: 1 for the first, 3 for the second, 41 for the last
  // of the 21. Ordinary locks are at least 50 days old, so a 26th entry, at 51, would be the first
  // to mix with them.
  const age = special ? Object.keys(specials).indexOf(room.id) * 2 + 1 : chance.between(50, 400)
  // special comes last and wins over these defaults. Without it, numbers such as 5 and 16 are
  // offline, and 4 and 13 have a power of 12.
  const lock = bindLock(
    at(store, store.now() - age * DAY),
    room.id,
    device(room.home.tenantId, `lock_${room.id}`, number, brand),
    {
      isOnline: !!special || number % 11 !== 5,
      power: number % 9 === 4 ? 12 : chance.between(35, 100),
      ...special,
    },
  )
  for (const { personName, personPhone, startTime = 0, endTime, bizId = '' } of occupantsOf(store, room.id)) {
    const person = { personName, personPhone }
    // A key is dated neither before its lock was bound nor after now, while begin keeps the start
    // of the stay. With a stay of 100 days and a lock bound 9 days ago, since is 9 days ago; with
    // a stay that starts next week, it is now.
    const since = Math.min(Math.max(startTime, lock.bindTime), store.now())
    const grant = { ...person, bizId, begin: startTime, end: endTime, empId: stage.signEmpId }
    authorize(at(store, since), lock, {
      ...grant,
      authType: AuthType.checkIn,
      pwdType: PwdType.password,
      activationInfo: undefined,
    })
    // Whoever moved in less than a day ago, or is still to come, has a key but no unlocking.
    if (startTime > store.now() - DAY) continue
    // A draw of 500 hours reaches back almost 21 days, so the max below moves the record up to the
    // day the key was given.
    const hoursAgo = number % 7 === 0 ? chance.between(80, 500) : chance.between(1, 30)
    recordUnlocking(at(store, Math.max(since, store.now() - hoursAgo * HOUR)), lock, '密码开锁', person)
  }
}

/** An authorization in every state, and records for a second page. */
function playBusyLock(store: Store): void {
  const { people, signEmpId, chance } = inRoom(store, BUSY_ROOM)
  const lockIn = (roomId: string) => store.doorLocks.by('room', roomId)[0]!
  const grant = (
    roomId: string,
    authType: AuthType,
    pwdType: PwdType,
    from: number,
    more?: Partial<NewAuthorization>,
  ) => {
    const { name, phone } = people.person()
    // from counts in days. A key that begins later is still given out now, not in the future.
    const begin = store.now() + from * DAY
    const who = { personName: name, personPhone: phone, empId: signEmpId }
    return authorize(at(store, Math.min(begin, store.now())), lockIn(roomId), {
      ...who,
      authType,
      pwdType,
      begin,
      end: begin + 7 * DAY,
      ...more,
    })
  }
  // Seven days from -8 end yesterday, so this key has run out. The busy lock is fifth in specials
  // and thus 9 days old; a key from before that would be older than its lock.
  grant(BUSY_ROOM, AuthType.viewing, PwdType.password, -8)
  grant(BUSY_ROOM, AuthType.repair, PwdType.password, -2, { isFrozen: true, comment: '空调维修' })
  grant(BUSY_ROOM, AuthType.delivery, PwdType.password, 2)
  grant(BUSY_ROOM, AuthType.other, PwdType.face, -1, { awaitsFace: true })
  // Kept because the unlockings below are made in this person's name. The key began 144 hours ago,
  // and the oldest record is just under 132 hours old, so all of them fall within it.
  const cleaner = grant(BUSY_ROOM, AuthType.cleaning, PwdType.card, -6)
  grant('h9', AuthType.checkIn, PwdType.bluetooth, -1)
  grant('h14b', AuthType.viewing, PwdType.password, -1)
  grant('h14d', AuthType.viewing, PwdType.face, -1, { awaitsFace: true })

  const lock = lockIn(BUSY_ROOM)
  // Runs from 32 to 131 hours in steps of 9, which makes twelve records.
  for (let hoursAgo = 32; hoursAgo < 140; hoursAgo += 9)
    recordUnlocking(
      at(store, store.now() - hoursAgo * HOUR - chance.between(0, 59) * 60_000),
      lock,
      '门卡开锁',
      cleaner,
    )
  const alarms = ['连续5次输错密码，门锁已锁定3分钟', '门未关好']
  for (const [index, content] of alarms.entries()) {
    // 29 hours ago for the first alarm and 58 for the second; the notice carries the same time as
    // the alarm.
    const time = store.now() - (index + 1) * 29 * HOUR
    store.lockAlarms.add({ id: store.newId(), lockId: lock.id, time, content })
    tellOfDevice(at(store, time), 'lock', lock, content)
  }
}

function addUnboundLocks(store: Store): void {
  const types = [LockNetwork.ble, LockNetwork.wifi, LockNetwork.gateway]
  // Numbers from 9000 keep these apart from the main door's 8000 and from the rooms. Unlike a
  // bound Lumio lock, one on Wi-Fi is offline here.
  const add = (tenantId: string, type: LockNetwork, number: number) =>
    store.unboundLocks.add({
      ...device(tenantId, store.newId(), 9000 + number, Brand.lumio),
      ...{ type, isOnline: type === LockNetwork.gateway, isActivated: false, isInitialized: false },
    })
  types.forEach((type, number) => add(MAIN_COMPANY, type, number))
  add(SECOND_COMPANY, LockNetwork.ble, 0)
}

function addGateways(store: Store): void {
  const account = `account_${MAIN_COMPANY}_${Brand.leqi}`
  const gateways = [
    [account, '翠苑三区1栋网关', false],
    [account, '翠苑三区12栋网关', false],
    [account, '文新小区5栋网关', true],
    [`${account}b`, '滨江春晓园3栋网关', false],
  ] as const
  // The ids follow the order of the rows. h14a refers to gateway_1, so the first row has to stay a
  // gateway of the Leqi account.
  gateways.forEach(([authAccountId, name, isNew], index) =>
    store.lockGateways.add({ id: `gateway_${index + 1}`, authAccountId, name, isNew }),
  )
}

export function seedLocks(store: Store): void {
  inEveryRoom(store, addLock)
  // The main door of a shared house.
  bindLock(at(store, store.now() - 45 * DAY), 'h11', device(MAIN_COMPANY, 'lock_h11', 8000, Brand.yunding), {
    power: 76,
  })
  playBusyLock(store)
  addUnboundLocks(store)
  addGateways(store)
}
