import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { withSentPrices } from '@/areas/houses/rules/prices'
import { useForm } from '@/components/form/useForm'
import { session } from '@/core/session'
import { useNewHouse } from '@/pages/houseExd/addhouse/components/useNewHouse'
import { configure } from '../../core/companySettings'
import { fillIn, startForms } from '../../testForms'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), useScreenContext: () => undefined }))

type Form = ReturnType<typeof useNewHouse>
type TypedForm = Form & ReturnType<typeof useForm>

it('makes as many rooms as a new house has, and brings none back that was taken out', async () => {
  const { store, settled } = await startForms()
  const open = (...acts: ((form: TypedForm) => unknown)[]) =>
    fillIn(
      () => {
        const form = useNewHouse(true)
        return { ...form, ...useForm(form.house, []), record: form.settings, settled }
      },
      acts,
      ({ house, rooms }) => [house.doorplate, rooms.value.map(({ roomName }) => roomName).join()],
    )
  const enter = ({ house, removeRoom }: Form) => {
    house.doorplate = '502'
    removeRoom(1)
  }
  // As after a save without a reply.
  const renew = ({ settings, keepTyped }: TypedForm) => settings.renew(keepTyped)
  const endSession = () => session.end()

  expect(await open()).toEqual(['', 'A,B'])
  expect(await open(({ house }) => void (house.room = 4))).toEqual(['', 'A,B,C,D'])
  const move = (deptId: string) => (form: TypedForm) => {
    form.house.deptId = deptId
    return renew(form)
  }
  configure(store, { departments: { south: { fields: { 'house.share': { room: { default: 3 } } } } } })
  expect(await open(move('south'))).toEqual(['', 'A,B,C'])
  expect(await open(move('south'), move(''))).toEqual(['', 'A,B'])
  expect(await open(enter, renew, endSession)).toEqual(['502', 'A'])
  expect(await open()).toEqual(['502', 'A'])
})

it('takes the presets of another department, and keeps none of the former one', async () => {
  const { store, settled } = await startForms()
  const internet = { feeSubjectId: 'internet', type: 1, price: 50, periodMonth: 1 }
  const south = { otherExpenses: [internet], organizationName: { default: '城南房管' } }
  configure(store, { departments: { south: { fields: { 'house.share': south } } } })
  const move = (deptId: string) => (form: Form) => {
    form.house.deptId = deptId
    return form.settings.renew(fill => fill())
  }
  const seen: unknown[] = []
  const note = ({ house, rooms }: Form) =>
    void seen.push([house.organizationName, ...rooms.value.map(room => [room.actualPrice, room.otherExpenses.length])])
  const price = ({ rooms }: Form) => void (rooms.value[1]!.actualPrice = 180_000)
  await fillIn(
    () => {
      const form = useNewHouse(true)
      return { ...form, record: form.settings, settled }
    },
    [move('south'), price, note, move('north'), note],
    () => undefined,
  )
  expect(seen).toEqual([
    ['城南房管', [100_000, 1], [180_000, 1]],
    ['', [100_000, 0], [180_000, 0]],
  ])
})

it.each([
  ['house.whole', ({ house }: Form) => house],
  ['house.share', ({ rooms }: Form) => rooms.value[1]!],
])('charges what another department charges once and as it fixes it, and what was added: %s', async (module, letOf) => {
  const { store, settled } = await startForms()
  const fee = (feeSubjectId: string, price = 50) => ({ feeSubjectId, id: ['group', feeSubjectId], type: 1, price })
  const charging = (...otherExpenses: object[]) => ({ fields: { [module]: { otherExpenses } } })
  const fixed = { ...fee('water', 70), unEditable: 1 }
  const withoutId = { ...fee('internet'), id: undefined }
  configure(store, { ...charging(fee('water')), departments: { south: charging(fixed, withoutId) } })
  const fees = await fillIn(
    () => {
      const form = useNewHouse(module === 'house.share')
      return { ...form, ...useForm(form.house, []), record: form.settings, settled }
    },
    [
      form => {
        form.markUntouched()
        const { otherExpenses } = letOf(form)
        otherExpenses[0]!.price = 9000
        otherExpenses.push(fee('internet', 6000), fee('parking', 8000))
        form.house.deptId = 'south'
        return form.settings.renew(form.keepTyped)
      },
    ],
    form => letOf(form).otherExpenses.map(({ feeSubjectId, price }) => [feeSubjectId, price]),
  )
  expect(fees).toEqual([
    ['water', 7000],
    ['internet', 6000],
    ['parking', 8000],
  ])
})

it('holds to what another department fixes, whatever was chosen before', async () => {
  const { store, settled } = await startForms()
  const fixed = (value: unknown) => ({ default: value, unEditable: 1 })
  const [hangzhou = '', shanghai = ''] = store.accounts.enterprises[0]!.cities.map(({ id }) => id)
  const south = { city: fixed(shanghai), isShortRent: fixed(1), houseBizMode: { isShow: 0, default: 1 } }
  const north = { city: fixed('left') }
  configure(store, {
    departments: { south: { fields: { 'house.whole': south } }, north: { fields: { 'house.whole': north } } },
  })
  const seen: unknown[] = []
  const house = await fillIn(
    () => {
      const form = useNewHouse(false)
      return { ...form, ...useForm(form.house, []), record: form.settings, settled }
    },
    [
      form => {
        form.markUntouched()
        const typed = { isShortRent: 0, houseBizMode: 3, houseArea: 88 }
        Object.assign(form.house, { cityId: hangzhou, communityId: 'm1', ...typed })
        form.house.deptId = 'north'
        return form.settings.renew(form.keepTyped)
      },
      form => {
        seen.push(form.house.cityId, form.house.communityId)
        form.house.deptId = 'south'
        return form.settings.renew(form.keepTyped)
      },
    ],
    form => ({ ...form.house }),
  )
  expect(seen).toEqual([hangzhou, 'm1'])
  expect(house).toMatchObject({ cityId: shanghai, communityId: '', isShortRent: 1, houseBizMode: 1, houseArea: 88 })
})

it.each([
  ['house.whole', ({ house }: Form) => house],
  ['house.share', ({ rooms }: Form) => rooms.value[1]!],
])('lets nothing below its rent where another department fixes the lowest one: %s', async (module, letOf) => {
  const { store, settled } = await startForms()
  configure(store, { departments: { south: { fields: { [module]: { basePrice: { unEditable: 1 } } } } } })
  const lowest = await fillIn(
    () => {
      const form = useNewHouse(module === 'house.share')
      return { ...form, ...useForm(form.house, []), record: form.settings, settled }
    },
    [
      form => {
        form.markUntouched()
        Object.assign(letOf(form), { actualPrice: 300_000, basePrice: 250_000 })
        form.house.deptId = 'south'
        return form.settings.renew(form.keepTyped)
      },
    ],
    form => withSentPrices(letOf(form)).basePrice,
  )
  expect(lowest).toBe(300_000)
})

it('keeps a commission as it was chosen under another department, unless that asks for one', async () => {
  const { store, settled } = await startForms()
  const commission = (setting: object) => ({ fields: { 'house.whole': { commission: setting } } })
  const south = commission({ default: { settlementMethod: 1, amount: 500 } })
  configure(store, { departments: { south, north: commission({ required: 1 }) } })
  const move = (deptId: string) => (form: TypedForm) => {
    form.house.deptId = deptId
    return form.settings.renew(form.keepTyped)
  }
  const seen: unknown[] = []
  const note = ({ house }: Form) => void seen.push([house.isCommission, house.commissionSchemeForm.amount])
  const choose =
    (isCommission: 0 | 1, amount: number) =>
    ({ house }: Form) =>
      void Object.assign(house, { isCommission, commissionSchemeForm: { settlementMethod: 1, amount } })
  await fillIn(
    () => {
      const form = useNewHouse(false)
      return { ...form, ...useForm(form.house, []), record: form.settings, settled }
    },
    [
      form => form.markUntouched(),
      ...[move('south'), note, move(''), note, move('south')],
      ...[choose(1, 80_000), move(''), note, move('south'), choose(0, 80_000), move('north'), note, move(''), note],
    ],
    () => undefined,
  )
  expect(seen).toEqual([
    [1, 50_000],
    [0, undefined],
    [1, 80_000],
    [1, undefined],
    [0, 80_000],
  ])
})

it('tells of one agency alone, and how a house is decorated as its department has it', async () => {
  const { store, settled } = await startForms()
  const south = {
    organizationName: { default: '城南房管' },
    businessLicense: { default: '91330106MA2ABCD12X' },
    decorationType: { default: 'decoration-2' },
  }
  configure(store, {
    fields: { 'house.whole': { decorationType: { default: '' } } },
    departments: { south: { fields: { 'house.whole': south } } },
  })
  const move = (deptId: string) => (form: TypedForm) => {
    form.house.deptId = deptId
    return form.settings.renew(form.keepTyped)
  }
  const seen: unknown[] = []
  const note = ({ house }: Form) =>
    void seen.push([house.organizationName, house.businessLicense, house.decorationTypeId])
  const name = ({ house }: Form) => void (house.organizationName = '城北房管')
  await fillIn(
    () => {
      const form = useNewHouse(false)
      return { ...form, ...useForm(form.house, []), record: form.settings, settled }
    },
    [form => form.markUntouched(), note, move('south'), note, move(''), name, move('south'), note],
    () => undefined,
  )
  expect(seen).toEqual([
    ['', '', 'decoration-1'],
    ['城南房管', '91330106MA2ABCD12X', 'decoration-2'],
    ['城北房管', '', 'decoration-2'],
  ])
})

it.each([true, false])('writes the title for the newest layout, whether one had come before it: %s', async hadCome => {
  const { store, settled } = await startForms()
  configure(store, { fields: { 'house.whole': { title: { autoGen: 1 } } } })
  const community = store.houses.communities.all()[0]
  const title = await fillIn(
    () => {
      const form = useNewHouse(false)
      return { ...form, record: form.settings, settled }
    },
    [
      async ({ house }) => {
        Object.assign(house, { communityId: community!.id, communityName: community!.name })
        await nextTick()
        if (hadCome) await settled()
        house.room = 3
        await nextTick()
        house.room = 4
        await nextTick()
      },
    ],
    ({ house }) => house.title,
  )
  expect(title).toContain('4室')
})

it('writes the titles of rooms for the newest community, however quickly it is changed', async () => {
  const { store, settled } = await startForms()
  configure(store, { fields: { 'house.share': { subRoom: { title: { autoGen: 1 } } } } })
  const [first, second, third] = store.houses.communities.all()
  const choose = ({ house }: Form, { id, name }: { id: string; name: string }) => {
    Object.assign(house, { communityId: id, communityName: name })
    return nextTick()
  }
  const titles = await fillIn(
    () => {
      const form = useNewHouse(true)
      return { ...form, record: form.settings, settled }
    },
    [
      form => choose(form, first!),
      async form => {
        await choose(form, second!)
        await choose(form, third!)
      },
    ],
    ({ rooms }) => rooms.value.map(({ title }) => title),
  )
  for (const title of titles) expect(title).toContain(third!.name)
})
