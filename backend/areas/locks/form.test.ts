import { expect, it, vi } from 'vitest'
import { AuthType } from '@/areas/locks/codes'
import { endOfDay } from '@/core/date'
import { session, type Employee } from '@/core/session'
import { useGrantForm } from '@/pages/smartDoorLock/components/useGrantForm'
import { Brand } from '@/areas/devices/rules/brands'
import { HouseType, RentalMode } from '@/areas/houses/codes'
import { addDoorLockAuth } from '@/areas/locks/api/authorizations'
import { listCentralizedHouseDoorLocks } from '@/areas/locks/api/locks'
import { MAIN_DOOR } from '@/areas/locks/rules/locks'
import { wireReader } from '@/core/request/wireReader'
import { fillIn, startForms } from '../../testForms'
import { sampleEmployee } from '../approvals/seed'
import type { Home } from '../houses/model'
import { bindLock } from './actions'
import { occupantsOf } from './people'

const houseId = 'h2'
const screen = vi.hoisted(() => ({ query: {} }))
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => screen,
  useScreenContext: () => undefined,
}))

type Act = (form: ReturnType<typeof useGrantForm>) => unknown

it('ends when somebody has said, whoever gets the key and whatever for', async () => {
  screen.query = { id: `lock_${houseId}`, houseId, housePid: houseId }
  const { store, settled } = await startForms()
  const { empId, name } = sampleEmployee(store, 'administrator')
  session.employee.value = { empId, name } as Employee
  const [renter] = occupantsOf(store, houseId)
  const lodger = { ...renter!, personName: '林小满', personPhone: '13500001111', endTime: renter!.endTime! - 5e9 }
  const grantedBy = (...acts: Act[]) =>
    fillIn(
      () => {
        const form = useGrantForm()
        return { ...form, record: form.site, settled }
      },
      acts,
      ({ grant }) => grant(),
    )

  const endTime = store.now() + 86_400_000
  const choices: Act[] = [
    ({ form }) => void (form.endTime = endTime),
    ({ chooseType }) => chooseType(AuthType.checkIn),
    ({ takeOccupant }) => takeOccupant(lodger),
  ]
  const [forDay, toLiveThere, toLodger] = choices as [Act, Act, Act]
  const whole = { authType: AuthType.checkIn, personName: lodger.personName, endTime }
  for (const acts of [
    [forDay, toLiveThere, toLodger],
    [toLiveThere, forDay, toLodger],
    [toLiveThere, toLodger, forDay],
  ])
    expect(await grantedBy(...acts)).toMatchObject(whole)

  // Who rents a home gets in on the last day too.
  expect(await grantedBy(toLiveThere)).toMatchObject({ endTime: endOfDay(renter!.endTime) })

  // Another day to begin with says nothing of the end.
  const startTime = store.now() + 3_600_000
  const later: Act = ({ form }) => void (form.startTime = startTime)
  expect(await grantedBy(toLiveThere, later, toLodger)).toMatchObject({ startTime, endTime: lodger.endTime })

  // A check that is refused tells no period, and so fixes none.
  Object.assign(store.doorLocks.get(`lock_${houseId}`)!, { brand: Brand.sakura })
  store.faults.add({ path: '/app2b/sd/door_lock/pwd_auth/sakura_pre_add', reply: { code: '400', msg: '查询失败' } })
  expect(await grantedBy(toLiveThere, forDay)).toMatchObject({ endTime })
})

it('sends the password to nobody who was only proposed when another one is named', async () => {
  screen.query = { id: `lock_${houseId}`, houseId, housePid: houseId }
  const { store, settled } = await startForms()
  const [renter] = occupantsOf(store, houseId)
  const phoneAfter = (...acts: Act[]) =>
    fillIn(
      () => {
        const form = useGrantForm()
        return { ...form, record: form.site, settled }
      },
      [({ chooseType }) => chooseType(AuthType.checkIn), ...acts],
      ({ grant }) => grant().personPhone,
    )
  const name =
    (text: string): Act =>
    ({ personName }) =>
      void (personName.value = text)
  const [other, again] = [name('周芷若'), name(renter!.personName)]
  const phone = '13500001111'
  const typePhone: Act = ({ form }) => void (form.personPhone = phone)
  expect(renter!.personPhone).toBeTruthy()
  for (const act of [other, name(`${renter!.personName}娟`)]) expect(await phoneAfter(act)).toBe('')
  const typeTheirs: Act = ({ form }) => void (form.personPhone = renter!.personPhone)
  for (const acts of [
    [other, again],
    [other, typeTheirs, name('周芷苦')],
  ])
    expect(await phoneAfter(...acts)).toBe(renter!.personPhone)
  expect(await phoneAfter(({ takeOccupant }) => takeOccupant({ ...renter!, personPhone: phone }), other)).toBe('')
  for (const acts of [
    [typePhone, other],
    [other, typePhone, name('周芷苦')],
  ])
    expect(await phoneAfter(...acts)).toBe(phone)
})

it('gives whoever gets a room of a suite no keys to the other rooms', async () => {
  const { store } = await startForms()
  const { rooms } = store.houses
  const isSuite = ({ houseType, rentalMode }: Home) =>
    houseType === HouseType.centralized && rentalMode === RentalMode.byRoom
  const { home } = rooms.all().find(room => isSuite(room.home))!
  const locks = rooms.by('home', home.id).map((room, index) => {
    const [bound] = store.doorLocks.by('room', room.id)
    return bound ?? bindLock(store, room.id, { ...store.unboundLocks.all()[0]!, id: `suite_${index}` })
  })
  const [outer, own, other] = locks
  const { name: roomName } = rooms.get(own!.roomId)!
  screen.query = { houseId: own!.roomId, housePid: home.id, houseType: HouseType.centralized, roomName }
  const chosen = () =>
    fillIn(
      () => {
        const form = useGrantForm()
        return { ...form, record: form.site }
      },
      [],
      ({ form }) => form.doorLockIdList,
    )
  expect(other).toBeTruthy()
  expect(await chosen()).toEqual([outer!.id, own!.id])

  // A gateway may tell no more of a door than its name and its lock.
  const data = locks.map(({ id, roomId }) => ({
    roomName: roomId === outer!.roomId ? MAIN_DOOR : rooms.get(roomId)!.name,
    doorLock: { id, brand: 1, onlineStatus: 1 },
  }))
  store.faults.add({ path: listCentralizedHouseDoorLocks.path, times: 1, reply: { code: '200', data } })
  expect(await chosen()).toEqual([outer!.id, own!.id])
})

it("gives whoever lives in one room no key to another's in its place", async () => {
  const { store, settled } = await startForms()
  screen.query = { houseId: 'h15a', housePid: 'h15', houseType: HouseType.shared }
  const lodger = { ...occupantsOf(store, 'h15a')[0]!, personName: '林小满', houseId: 'h15a' }
  const toggle =
    (id: string): Act =>
    ({ site, toggleDoor }) =>
      toggleDoor(site.data!.doors.find(({ houseId }) => houseId === id)!)
  const take: Act = ({ takeOccupant }) => takeOccupant(lodger)
  const namedAfter = (...acts: Act[]) =>
    fillIn(
      () => {
        const form = useGrantForm()
        return { ...form, record: form.site, settled }
      },
      [({ chooseType }) => chooseType(AuthType.checkIn), ...acts],
      ({ grant }) => grant().personName,
    )
  expect(await namedAfter(take, toggle('h15d'))).toBe(lodger.personName)
  expect(await namedAfter(take, toggle('h15d'), toggle('h15a'))).not.toBe(lodger.personName)

  // So it is where the form is opened for the whole flat.
  screen.query = { ...screen.query, houseId: 'h15' }
  expect(await namedAfter(toggle('h15a'), take, toggle('h15d'))).toBe(lodger.personName)
  expect(await namedAfter(toggle('h15a'), take, toggle('h15d'), toggle('h15a'))).not.toBe(lodger.personName)
})

it('gives no way of opening back that was taken off, whatever other doors are chosen', async () => {
  const { store, settled } = await startForms()
  screen.query = { houseId: 'h15a', housePid: 'h15', houseType: HouseType.shared }
  for (const lock of store.doorLocks.all()) lock.brand = Brand.zhifang
  const toggle: Act = ({ site, toggleDoor }) => toggleDoor(site.data!.doors.find(({ houseId }) => houseId === 'h15d')!)
  const methods = await fillIn(
    () => {
      const form = useGrantForm()
      return { ...form, record: form.site, settled }
    },
    [
      ({ chooseType }) => chooseType(AuthType.checkIn),
      ({ form, chooseMethod }) => {
        expect(form.methods).toContain('bluetooth')
        chooseMethod('bluetooth')
      },
      toggle,
      toggle,
    ],
    ({ form }) => [...form.methods],
  )
  expect(methods).toEqual(['password'])
})

it("sends the period that a lock's vendor has set as it is", () => {
  const startTime = '2024-03-05T02:00:00.000Z'
  expect(wireReader.writeQuery(addDoorLockAuth.path, { startTime })).toEqual({ startTime })
})
