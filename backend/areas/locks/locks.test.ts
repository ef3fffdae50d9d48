import { expect, it } from 'vitest'
import type { GeneratedCommand, RelayReply } from '@/areas/devices/api/commands'
import type { DoorLockStat } from '@/areas/locks/api/locks'
import { addPass, listPasses, removeEntranceGuardAuth, syncEntranceGuard, type Pass } from '@/areas/entrances/api'
import { PassStatus } from '@/areas/entrances/codes'
import type { LockAuth } from '@/areas/locks/api/authorizations'
import { AuthStatus, AuthType } from '@/areas/locks/codes'
import { moveOutCoResident } from '@/areas/tenantContracts/api/edits'
import type { Companion } from '@/areas/tenantContracts/api/record'
import { formatDate } from '@/core/date'
import type { Page } from '@/core/request'
import { addDays, DAY, lastMinuteOf, today } from '../../clock'
import type { Store } from '../../store'
import { startBackend } from '../../testBackend'
import { tenantSide } from '../contractChanges/sides'
import { endOfPass } from '../entrances/actions'
import type { Room } from '../houses/model'
import { vacantRooms } from '../houses/testRooms'
import { customerOf } from '../people/customers'
import { currentContract, quitTenantContract, releaseRoom, signTenantContract } from '../tenantContracts/actions'
import { applyAutoRules } from '../tenantContracts/autoRules'
import { startLetting } from '../tenantContracts/testSetup'
import type { TenantContract } from '../tenantContracts/model'
import { bindLock, syncKeys } from './actions'
import { authStatus, endOf, needsKeySync } from './state'

async function start(phone = '13800000001') {
  const backend = await startBackend()
  const { token } = await backend.signIn(phone)
  const ask = <Data>(path: string, body: object) => backend.post<Data>(`/app2b/sd/door_lock/${path}`, body, token)
  return { ...backend, ask, token }
}

it('lists as many locks as each of its counts says', async () => {
  const { ask } = await start()
  const { data: counts } = await ask<DoorLockStat>('list_stat', { houseType: 2 })
  const queries = [{}, { onlineStatusType: 1 }, { onlineStatusType: 2 }, { onlineStatusType: 4 }, { unlockedDays: 3 }]
  const lists = await Promise.all(queries.map(query => ask<{ total: number }>('list', { ...query, houseType: 2 })))
  expect(lists.map(({ data }) => data.total)).toEqual(Object.values(counts))
  expect(Math.min(...Object.values(counts))).toBeGreaterThan(0)
})

it("keeps another company's locks, and doors without the right, shut", async () => {
  const admin = await start()
  const foreign = admin.store.doorLocks.all().find(({ tenantId }) => tenantId !== '26800138')!
  expect((await admin.ask('remote_open', { id: foreign.id })).code).toBe('404')
  expect((await admin.ask('cmd_generate', { id: 'lock_h1', cmdScene: 9, extraParam: { bleKeyId: 'x' } })).code).toBe(
    '400',
  )

  const { ask, store } = await start('13800000002')
  const [tenant] = store.lockAuths.by('lock', 'lock_h2')
  for (const [path, id] of [
    ['remote_open', 'lock_h2'],
    ['get_temp_pwd', 'lock_h2'],
    ['unbind', 'lock_h2'],
    ['doorLockView', tenant!.id],
  ])
    expect((await ask(path!, { id })).code, path).toBe('400')
})

it('lets staff in for a work order only while it is open', async () => {
  const { ask, store } = await start('13800000002')
  const query = { bizType: 1, checkWorkorder: 1, pwdType: 2, houseId: 'h2' }
  expect((await ask('get_temp_auth', query)).data).toMatchObject({ isSeccess: true, pwdContent: /^\d{6}$/ })
  for (const order of store.workOrders.by('room', 'h2')) store.workOrders.remove(order)
  expect((await ask('get_temp_auth', query)).data).toMatchObject({ isSeccess: false })
})

it('keeps a deleted password in sight until a lock without a network has heard of it, and takes an answer once', async () => {
  const { ask, store } = await start()
  const [auth] = store.lockAuths.by('lock', 'lock_h17')
  await ask('pwd_auth/remove', { id: auth!.id })
  expect((await ask('pwd_auth/list', { doorLockId: 'lock_h17' })).data).toMatchObject({
    records: [{ status: 5, syncStatus: 0 }],
  })

  const done = (frame = '') => ask<RelayReply>('cmd_response', { id: 'lock_h17', respContent: `${frame}0101` })
  const { content } = (await ask<GeneratedCommand>('cmd_generate', { id: 'lock_h17', cmdScene: 7 })).data
  const { cmdContent } = (await done(content)).data
  expect((await done(content)).code).toBe('400')
  expect(store.lockAuths.get(auth!.id)).toBeDefined()
  expect((await done(cmdContent)).data.cmdResult).toBe(1)
  expect(store.lockAuths.get(auth!.id)).toBeUndefined()
})

it.each<[string, (store: Store, contract: TenantContract) => void]>([
  ['whose tenant leaves early', (store, { id }) => quitTenantContract(store, { id, empId: '' })],
  [
    'whose lease is extended',
    (store, contract) =>
      tenantSide.takeTerm(store, contract, { newBeginTime: contract.begin, newEndTime: addDays(contract.end, 5) }),
  ],
  [
    'that is frozen for a debt',
    (store, contract) => {
      const due = addDays(today(store), -3)
      for (const bill of store.bills.by('source', contract.id)) Object.assign(bill, { due })
      const value = JSON.stringify({ overdueDays: 1, isAllFeeSubject: 1 })
      contract.decisions = [{ mark: 'BILL_OVERDUE_AUTO_FREE_KEY', onOff: 1, operationConfig: 1, value }]
      applyAutoRules(store)
    },
  ],
])('says of a password %s that a lock without a network hasn’t heard of it', async (_, change) => {
  const { ask, store, wait } = await start()
  const syncStatus = async () =>
    (await ask<Page<LockAuth>>('pwd_auth/list', { doorLockId: 'lock_h17' })).data.records.map(row => row.syncStatus)
  const lock = store.doorLocks.get('lock_h17')!
  expect([await syncStatus(), needsKeySync(store, lock)]).toEqual([[1], false])
  change(store, currentContract(store, 'h17')!)
  wait(2 * DAY)
  expect([await syncStatus(), needsKeySync(store, lock)]).toEqual([[0], true])
  syncKeys(store, lock)
  expect([await syncStatus(), needsKeySync(store, lock)]).toEqual([[1], false])
})

it('keeps a deleted face in sight until a gate without a network has heard of it', async () => {
  const { post, store, token } = await start()
  const guard = store.entranceGuards.get('guard_2')!
  const [pass] = store.passes.by('guard', guard.id)
  const query = { entranceGuardId: guard.id }
  const listed = async () => (await post<Page<Pass>>(listPasses.path, query, token)).data.records
  await post(removeEntranceGuardAuth.path, { id: pass!.id, isAll: 0 }, token)
  expect(await listed()).toMatchObject([{ authStatus: PassStatus.expired, syncStatus: 0 }])
  guard.isOnline = true
  await post(syncEntranceGuard.path, { id: guard.id }, token)
  expect(await listed()).toEqual([])
})

it('calls the password of an ordinary lock valid until it is changed, and tells nobody the new one whose time is over', async () => {
  const { ask, store, wait } = await start()
  const grant = { authType: 1, personName: '甲', personPhone: '13900001111', isSendNotify: 0, pwdTypeList: ['1'] }
  const period = { usageLimit: 1, startTime: store.now(), endTime: addDays(store.now(), 1) }
  await ask('pwd_auth/add', { ...grant, ...period, doorLockIdList: ['lock_h11c'] })
  const auth = store.lockAuths.by('lock', 'lock_h11c').at(-1)!
  wait(2 * DAY)
  expect((await ask('pwd_auth/frozen', { id: auth.id })).msg).toContain('修改门锁密码')
  expect(authStatus(store, auth)).toBe(AuthStatus.active)
  await ask('pwd_edit', { id: 'lock_h11c', pwd: '445566' })
  expect([authStatus(store, auth), store.outbox.filter(({ to }) => to === grant.personPhone)]).toEqual([
    AuthStatus.expired,
    [],
  ])
})

it('answers for each of several locks, and tells the person only of what was granted', async () => {
  const { ask, store } = await start()
  const grant = { authType: 1, personName: '甲', personPhone: '13900001111', isSendNotify: 1, pwdTypeList: ['1'] }
  const period = { usageLimit: 1, startTime: Date.now(), endTime: Date.now() + 3_600_000 }
  const { data } = await ask('pwd_auth/add', { ...grant, ...period, doorLockIdList: ['lock_h15d', 'lock_h15b'] })
  expect(data).toMatchObject({ authResultList: [{ isSucceed: 1 }, { isSucceed: 0, failMsg: '门锁离线' }] })
  expect(store.outbox.filter(({ to }) => to === grant.personPhone)).toHaveLength(1)
})

it('ends a key with the stay for which it was given, and no earlier', async () => {
  const { ask, store, wait } = await start()
  const [auth] = store.lockAuths.by('lock', 'lock_h2')
  const contract = currentContract(store, 'h2')!
  const [before, day] = [endOf(store, auth!)!, today(store)]
  tenantSide.takeTerm(store, contract, { newBeginTime: contract.begin, newEndTime: addDays(contract.end, 5) })
  expect(endOf(store, auth!)).toBe(addDays(before, 5))

  // What the contract's own rules took from a debtor isn't given back with the quit.
  auth!.isFrozen = true
  Object.assign(contract, { decisions: [], suspendedIds: [auth!.id] })
  quitTenantContract(store, { id: contract.id, time: addDays(day, 1), empId: '' })
  applyAutoRules(store)
  expect(auth!.isFrozen).toBe(true)
  auth!.isFrozen = false
  expect([authStatus(store, auth!), endOf(store, auth!)]).toEqual([AuthStatus.active, lastMinuteOf(addDays(day, 1))])
  wait(2 * DAY)
  expect(authStatus(store, auth!)).toBe(AuthStatus.expired)
  const newEndTime = addDays(store.now(), 30)
  expect((await ask('extended_pwd_time_limit', { doorLockPwdAuthId: auth!.id, newEndTime })).msg).toContain('已离房')
})

it('ends a key with its room, where that leaves a contract that goes on', async () => {
  const { store } = await start()
  const [[auth], contract, day] = [store.lockAuths.by('lock', 'lock_h2'), currentContract(store, 'h2')!, today(store)]
  store.tenantContracts.change(contract, { roomIds: ['h1', 'h2'] })
  releaseRoom(store, contract, 'h2', day, '')
  expect(endOf(store, auth!)).toBe(lastMinuteOf(day))
})

it('ends the key of a co-resident who leaves before the others, and no other under the same number', async () => {
  const { ask, post, store, token } = await start()
  const [contract, day] = [currentContract(store, 'h2')!, today(store)]
  const person = { personName: '周一鸣', personPhone: customerOf(store, contract).phone }
  contract.signer.togetherList = [{ id: 'companion', name: person.personName, phone: person.personPhone } as Companion]
  const period = { usageLimit: 1, startTime: store.now(), endTime: addDays(day, 90) }
  await ask('pwd_auth/add', { authType: 2, ...person, ...period, pwdTypeList: ['1'], doorLockIdList: ['lock_h2'] })
  const auths = store.lockAuths.by('lock', 'lock_h2')
  const before = auths.map(auth => endOf(store, auth))
  const quiteDate = formatDate(addDays(day, 3))
  await post(moveOutCoResident.path, { id: 'companion', contractId: contract.id, quiteDate, comment: '' }, token)
  expect(auths.map(auth => endOf(store, auth))).toEqual([...before.slice(0, -1), lastMinuteOf(addDays(day, 3))])
})

it('ends what was granted by a typed number for a flat’s front door and the estate’s gate, also before the lease begins', async () => {
  const { store, terms, post, token } = await startLetting()
  const matesOf = ({ home }: Room) =>
    store.houses.rooms.by('home', home.id).flatMap(({ id }) => currentContract(store, id) ?? [])
  const room = vacantRooms(store).find(one => matesOf(one).length)!
  // A flatmate may have given the same number.
  for (const mate of matesOf(room)) customerOf(store, mate).phone = customerOf(store, terms).phone
  const [lock = bindLock(store, room.home.id, { ...store.doorLocks.get('lock_h2')!, id: 'front' })] =
    store.doorLocks.by('room', room.home.id)
  const guard = store.entranceGuards.get('guard_1')!
  guard.communityId = room.home.communityId
  const begin = addDays(today(store), 1)
  const sign = () => signTenantContract(store, { ...terms, begin, roomIds: [room.id] })
  const contract = sign()
  const { name: personName, phone: personPhone } = customerOf(store, contract)
  const person = { authType: AuthType.checkIn, personName, personPhone, comment: '' }
  const period = { startTime: store.now(), endTime: addDays(begin, 300) }
  const key = { ...person, ...period, usageLimit: 1, pwdTypeList: ['1'], doorLockIdList: [lock.id] }
  await post('/app2b/sd/door_lock/pwd_auth/add', key, token)
  await post(addPass.path, { ...person, ...period, entranceGuardIdList: [guard.id] }, token)
  const ends = () => [
    endOf(store, store.lockAuths.by('lock', lock.id).at(-1)!),
    endOfPass(store, store.passes.by('guard', guard.id).at(-1)!),
  ]
  expect(ends()).toEqual([period.endTime, period.endTime])

  quitTenantContract(store, { id: contract.id, time: begin, empId: '' })
  expect(ends()).toEqual([lastMinuteOf(begin), lastMinuteOf(begin)])
  // Whoever goes on there keeps both.
  contract.ended!.time = addDays(begin, -1)
  sign()
  expect(ends()).toEqual([period.endTime, period.endTime])
})

it('takes an unbound lock off its room, with all that it let in', async () => {
  const { ask, store } = await start()
  await ask('unbind', { id: 'lock_h11a' })
  expect([store.doorLocks.by('room', 'h11a'), store.lockAuths.by('lock', 'lock_h11a')]).toEqual([[], []])
  expect(store.unboundLocks.get('lock_h11a')).toMatchObject({ isActivated: false })
})
