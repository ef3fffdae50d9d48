/*
 * Tests the form for a new house together with the backend that feeds it. Each case calls
 * startForms, and most then configure presets for the company or a department in its store. fillIn
 * opens the form, runs the given acts on it in order and reads a result at the end. What matters
 * throughout is which values survive when the settings are renewed: those typed by the person or
 * those preset.
 */
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { useForm } from '@/components/form/useForm'
import { session } from '@/core/session'
import { useNewHouse } from '@/pages/houseExd/addhouse/components/useNewHouse'
import { configure } from '../../core/companySettings'
import { fillIn, startForms } from '../../testForms'

// Only useScreenContext is replaced, by one that gives nothing; the rest of the navigation module
// stays real.
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), useScreenContext: () => undefined }))

type Form = ReturnType<typeof useNewHouse>
type TypedForm = Form & ReturnType<typeof useForm>

it('makes as many rooms as a new house has, and brings none back that was taken out', async () => {
  const { settled } = await startForms()
  // Opens a new form at each call, so what one form shows of an earlier one must have been kept
  // outside both.
  const open = (...acts: ((form: TypedForm) => unknown)[]) =>
    fillIn(
      () => {
        const form = useNewHouse(true)
        return { ...form, ...useForm(form.house, []), record: form.settings, settled }
      },
      acts,
      ({ house, rooms }) => [house.doorplate, rooms.value.map(({ roomName }) => roomName).join()],
    )
  const enter = ({ house, removeRoom, markUntouched }: TypedForm) => {
    // As at the first tap.
    markUntouched()
    house.doorplate = '502'
    removeRoom(1)
  }
  // As after a save without a reply.
  const renew = ({ settings, keepTyped }: TypedForm) => settings.renew(keepTyped)
  const endSession = () => session.end()

  expect(await open()).toEqual(['', 'A,B'])
  expect(await open(({ house }) => void (house.room = 4))).toEqual(['', 'A,B,C,D'])
  // Room B was taken out before the renewal. It must stay out, although an untouched form starts
  // with A and B.
  expect(await open(enter, renew, endSession)).toEqual(['502', 'A'])
  // Nothing is typed into this form: 502 and the single room can only be what was kept when the
  // session ended.
  expect(await open()).toEqual(['502', 'A'])
})

it('takes the presets of another department, and keeps none of the former one', async () => {
  const { store, settled } = await startForms()
  const internet = { feeSubjectId: 'internet', type: 1, price: 50, periodMonth: 1 }
  const south = { otherExpenses: [internet], organizationName: { default: '城南房管' } }
  configure(store, { departments: { south: { fields: { 'house.share': south } } } })
  // Calls the fill at once. The cases that pass keepTyped instead have typed values guarded while
  // the presets come in.
  const move = (deptId: string) => (form: Form) => {
    form.house.deptId = deptId
    return form.settings.renew(fill => fill())
  }
  const seen: unknown[] = []
  // Takes a snapshot between the acts, because fillIn reads its result only after the last one.
  // That is why its reader is left empty below.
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
  // Leaving south takes away the organization name and the fee it had preset. The 180_000 typed
  // into the second room belongs to no department and stays.
  expect(seen).toEqual([
    ['城南房管', [100_000, 1], [180_000, 1]],
    ['', [100_000, 0], [180_000, 0]],
  ])
})

it.each([
  ['house.whole', ({ house }: Form) => house],
  ['house.share', ({ rooms }: Form) => rooms.value[1]!],
])('charges what another department charges once, as it was typed: %s', async (module, letOf) => {
  const { store, settled } = await startForms()
  const fee = (feeSubjectId: string, price = 50) => ({ feeSubjectId, id: ['group', feeSubjectId], type: 1, price })
  const charging = (...otherExpenses: object[]) => ({ fields: { [module]: { otherExpenses } } })
  // A preset fee that has no id, so it can be matched with the typed one only by its feeSubjectId.
  const withoutId = { ...fee('internet'), id: undefined }
  // The company charges 50 for water; the south department charges 70 and adds internet at 50.
  configure(store, { ...charging(fee('water')), departments: { south: charging(fee('water', 70), withoutId) } })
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
        // Internet will meet a preset of the new department, parking will not.
        otherExpenses.push(fee('internet', 6000), fee('parking', 8000))
        form.house.deptId = 'south'
        return form.settings.renew(form.keepTyped)
      },
    ],
    form => letOf(form).otherExpenses.map(({ feeSubjectId, price }) => [feeSubjectId, price]),
  )
  // No fee appears twice and typed prices win: water stays 9000 and not 70, internet 6000 and not
  // 50. Parking is kept although no preset knows it.
  expect(fees).toEqual([
    ['water', 9000],
    ['internet', 6000],
    ['parking', 8000],
  ])
})

it('goes to the city of a department that has its houses in one alone', async () => {
  const { store, settled } = await startForms()
  const [hangzhou = '', shanghai = ''] = store.accounts.enterprises[0]!.cities.map(({ id }) => id)
  // The city is both preset and closed to editing, so it has to win over the city typed before the
  // department was changed.
  const south = { city: { default: shanghai, unEditable: 1 } }
  configure(store, { departments: { south: { fields: { 'house.whole': south } } } })
  const house = await fillIn(
    () => {
      const form = useNewHouse(false)
      return { ...form, ...useForm(form.house, []), record: form.settings, settled }
    },
    [
      form => {
        form.markUntouched()
        Object.assign(form.house, { cityId: hangzhou, communityId: 'm1', houseArea: 88, deptId: 'south' })
        return form.settings.renew(form.keepTyped)
      },
    ],
    form => ({ ...form.house }),
  )
  // The community was chosen for the former city and is emptied with it, while the area has
  // nothing to do with the city and stays.
  expect(house).toMatchObject({ cityId: shanghai, communityId: '', houseArea: 88 })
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
        // In one run the first title has arrived before the layout changes; in the other it may
        // still be on its way.
        if (hadCome) await settled()
        // The tick after each change lets the watchers run, so 3 and 4 are seen as two changes and
        // not merged into one. An answer for 3 must not end up as the title.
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
        // Nothing waits for the second community's titles before the third is chosen, so their
        // answers may overlap.
        await choose(form, second!)
        await choose(form, third!)
      },
    ],
    ({ rooms }) => rooms.value.map(({ title }) => title),
  )
  for (const title of titles) expect(title).toContain(third!.name)
})
