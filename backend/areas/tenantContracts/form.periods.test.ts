import { expect, it, vi } from 'vitest'
import { Scattered } from '@/areas/billPlan/codes'
import { addDays } from '@/areas/billPlan/rules/dates'
import { listFrameworkContracts, type ContractPayload } from '@/areas/tenantContracts/api/drafting'
import { listHousesByIds } from '@/areas/tenantContracts/api/houses'
import { ContractModel, SigningKind } from '@/areas/tenantContracts/codes'
import type { SignedReservation } from '@/areas/tenantContracts/rules/entry'
import { PeriodMode } from '@/areas/billPlan/rules/periods'
import { moduleMarkOf } from '@/areas/tenantContracts/rules/fields'
import { toastText } from '@/core/feedback'
import { getNowDay } from '@/core/date'
import { session } from '@/core/session'
import { configure } from '../../core/companySettings'
import { vacantRooms } from '../houses/testRooms'
import { type Act, type Kind, startSigning, pay, choices, sorted, retype, turn } from '../../testSigning'

vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))
vi.mock('@/components/overlay/dialogs', () => ({ confirm: async () => true, notice: vi.fn(async () => {}) }))
vi.mock('@/areas/reservations/flows/pickReservation', () => ({ pickReservation: vi.fn(async () => undefined) }))

it.each([PeriodMode.staged, PeriodMode.scattered])(
  'lays periods out anew where the term was changed under another kind of contract: %i',
  async rentalPeriodMode => {
    const { fill } = await startSigning()
    const lay: Act = ({ form }) => {
      Object.assign(form, { rentalPeriodMode, zeroRentPeriod: rentalPeriodMode === PeriodMode.scattered ? 3 : 0 })
    }
    const [year, longer] = [12, 24].map(
      (months): Act =>
        ({ term }) =>
          term.pickQuick(months),
    )
    const free: Act = ({ term }) => term.pickRentFree({ year: 0, month: 1, day: 0 })
    const begun = [choices.term, year!, free, lay]
    const slip = [turn(ContractModel.severalHouses), longer!, turn(ContractModel.oneHouse)]
    expect(sorted(await fill('new', [...begun, ...slip]))).toEqual(sorted(await fill('new', [...begun, longer!])))
  },
)

it.each<[string, Act]>([
  ['rent', retype(price => price + 100_000)],
  ['term', ({ term }) => term.pickQuick(24)],
])(
  'lays periods out anew for the %s that was changed last, also where the session ended on that',
  async (_name, change) => {
    const { fill } = await startSigning()
    const lay: Act = ({ form }) => {
      form.rentalPeriodMode = PeriodMode.staged
    }
    const endHere: Act = draft => {
      void change(draft)
      session.end()
    }
    await fill('new', [choices.term, lay, endHere])
    const { price, beginTime, endTime, customizeInfoList: stages } = (await fill('new', [])).form
    expect([stages[0]!.price, stages[0]!.beginTime, stages.at(-1)!.endTime]).toEqual([price, beginTime, endTime])
  },
)

it('keeps what was settled about periods, also where the session ended after a slip or on another rent', async () => {
  const { store, fill } = await startSigning()
  const houses = vacantRooms(store).map(({ id }) => id)
  const found = (await listHousesByIds({ houseIdList: houses, current: 1, size: 2 })).data!.records
  const lay =
    (rentalPeriodMode: 2 | 3): Act =>
    ({ form }) => {
      Object.assign(form, { rentalPeriodMode, zeroRentPeriod: rentalPeriodMode === PeriodMode.scattered ? 3 : 0 })
    }
  const agree: Act = ({ form }) => void (form.customizeInfoList[0]!.price = 123_400)
  const pickDay: Act = ({ form }) => void (form.scatteredInfoBefore!.endTime = form.beginTime)
  const end: Act = () => session.end()
  const several = [turn(ContractModel.severalHouses), (draft => draft.takeHouses(found.slice(0, 2))) satisfies Act]
  const slip = [...several, lay(PeriodMode.staged), turn(ContractModel.oneHouse)]
  await fill('new', [choices.term, lay(PeriodMode.staged), agree, ...slip, end])
  expect((await fill('new', [])).form.customizeInfoList[0]!.price).toBe(123_400)

  const raise: Act = draft => {
    void retype(price => price + 100_000)(draft)
    session.end()
  }
  const begin: Act = ({ term }) => term.pickBegin(`${getNowDay().slice(0, 8)}10`)
  await fill('new', [begin, choices.term, lay(PeriodMode.scattered), pickDay, raise])
  const { form } = await fill('new', [])
  expect(form.scatteredInfoBefore!.endTime).toBe(form.beginTime)
})

it('lays periods out anew that were left before the terms of their contract had changed', async () => {
  const { fill } = await startSigning()
  const lay: Act = ({ form }) => {
    form.rentalPeriodMode = PeriodMode.staged
  }
  const begins = ({ beginTime, customizeInfoList }: ContractPayload) => [beginTime, customizeInfoList![0]!.beginTime]
  const { form: left } = await fill('sublet', [lay])
  const quiteDate = addDays(getNowDay(), 9)
  expect(begins(await fill('sublet', [], { left, quiteDate }))).toEqual(Array(2).fill(addDays(quiteDate, 1)))
})

it('lays the periods out anew when what the rent was settled by is given up', async () => {
  const { fill, listed, vacant } = await startSigning()
  const framework = (await listFrameworkContracts()).data![0]!
  const staged: Act = ({ form }) => {
    form.rentalPeriodMode = PeriodMode.staged
  }
  const { customizeInfoList, price } = await fill('new', [
    choices.term,
    ({ rent }) => rent.linkFramework(framework),
    pay(6),
    staged,
    ({ rent }) => rent.unlinkFramework(),
  ])
  expect(price).toBe(listed('new', 6))
  expect(customizeInfoList!.map(stage => stage.price)).toEqual(customizeInfoList!.map(() => price))

  const reservation = { id: 'b1', houseId: vacant.id, agreePrice: 150_000, agreePeriodMonth: 6 } as SignedReservation
  const kept = await fill('new', [({ rent }) => rent.leaveReservation()], { query: {}, reservation })
  expect([kept.price, kept.bookIdList]).toEqual([150_000, []])
})

it.each([PeriodMode.staged, PeriodMode.scattered])(
  'lays a new contract out as its department does, whatever was filled in first: %i',
  async defaultMode => {
    const { store, fill } = await startSigning()
    const rentalPeriodDefaultConfig = { defaultMode, zeroRentPeriod: 3 }
    configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig } } })
    const laidOut = async (...acts: Act[]) => {
      const { customizeInfoList, zeroRentPeriod, scatteredInfoBefore, scatteredInfoAfter } = await fill('new', acts)
      return { customizeInfoList, zeroRentPeriod, scatteredInfoBefore, scatteredInfoAfter }
    }
    const signed =
      (signType: SigningKind): Act =>
      ({ form }) =>
        void (form.signType = signType)
    const usual = await laidOut(choices.term, pay(6))
    expect([usual.customizeInfoList!.length > 0, usual.zeroRentPeriod]).toEqual(
      defaultMode === PeriodMode.staged ? [true, 4] : [false, 3],
    )
    expect(await laidOut(pay(6), choices.term)).toEqual(usual)
    const other = signed(SigningKind.other)
    expect(await laidOut(choices.term, pay(6), other)).toEqual(await laidOut(other, choices.term, pay(6)))
    expect(await laidOut(choices.term, pay(6), other, signed(SigningKind.fresh))).toEqual(usual)
  },
)

it('tells of periods that follow another term, but not of the first ones', async () => {
  const { store, fill } = await startSigning()
  const rentalPeriodDefaultConfig = { defaultMode: PeriodMode.staged }
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig } } })
  const told: string[] = []
  const listen: Act = () => void told.push(toastText.value)
  toastText.value = ''
  await fill('new', [choices.term, listen, ({ term }) => term.pickQuick(24), listen])
  expect(told).toEqual(['', '自定义付款周期已同步更改'])
})

it('lays a contract within one month out evenly when it is made anew, though its department has scattered periods alone', async () => {
  const { store, fill, contract } = await startSigning()
  const rentalPeriodDefaultConfig = { customModeList: [PeriodMode.scattered], zeroRentPeriod: Scattered.both }
  configure(store, { fields: { [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig } } })
  const query = { id: contract.id, contractResetStatus: 'contractResetStatus' } as const
  const shorten: Act = ({ form, term }) => term.pickEnd(form.beginTime)
  const lengthen: Act = ({ term }) => term.pickQuick(12)
  const layouts = [await fill('renewal', [shorten], { query }), await fill('renewal', [shorten, lengthen], { query })]
  expect(layouts.map(({ zeroRentPeriod }) => zeroRentPeriod)).toEqual([Scattered.none, Scattered.both])
})

it('lays a new contract out as the department of its new house does, and after a room change as before', async () => {
  const { store, fill, vacant } = await startSigning()
  const fields = {
    [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig: { defaultMode: PeriodMode.staged } },
  }
  configure(store, { departments: { d112: { fields } } })
  const house = (await listHousesByIds({ houseIdList: [vacant.id], current: 1, size: 1 })).data!.records[0]!
  const hasStages = async (kind: Kind) => {
    const move: Act = draft => draft.takeHouses([{ ...house, deptId: 'd112' }])
    return (await fill(kind, [choices.term, move])).customizeInfoList!.length > 0
  }
  expect([await hasStages('new'), await hasStages('roomChange')]).toEqual([true, false])
})

it('keeps stages that were set while another department lays contracts out alike, or a reservation changes no terms', async () => {
  const { store, fill, vacant } = await startSigning()
  const fields = {
    [moduleMarkOf(ContractModel.oneHouse)]: { rentalPeriodDefaultConfig: { defaultMode: PeriodMode.staged } },
  }
  configure(store, { fields })
  const set: Act = ({ form }) => void (form.customizeInfoList[0]!.periodMonth = 2)
  const reservation = { id: 'b1', houseId: vacant.id, name: '林小满', phone: '13612345678' } as SignedReservation
  const slips: Act[] = [draft => draft.takeDepartment('d112', ''), draft => draft.takeReservation(reservation)]
  for (const slip of slips)
    expect((await fill('new', [choices.term, set, slip])).customizeInfoList![0]!.periodMonth).toBe(2)
})
