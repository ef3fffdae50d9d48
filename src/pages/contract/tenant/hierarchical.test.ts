import { flushPromises, mount } from '@vue/test-utils'
import { reactive, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import StageCard from '@/areas/tenantContracts/components/form/StageCard.vue'
import { PeriodMode } from '@/areas/billPlan/rules/periods'
import { pickRows } from '@/components/pickers/pick'
import { connectEndpoints } from '@/core/endpoint'
import { session } from '@/core/session'
import StagesForm from './hierarchical.vue'

const { entry, input } = vi.hoisted(() => ({
  entry: { id: 'stages', route: 'pages/contract/tenant/hierarchical', query: {}, forms: new Set() },
  input: { terms: {}, config: { customModeList: [] as number[] } },
}))
vi.mock(import('@/core/navigation'), async original => ({
  ...(await original()),
  screens: [entry] as never,
  useScreenContext: (() => ({ entry, active: ref(true) })) as never,
  useScreen: (() => ({ query: {}, input, finish: vi.fn() })) as never,
}))
vi.mock('@/components/pickers/pick')

it('lays stages out anew that were changed as the session ended', async () => {
  const stage = { beginTime: '2030-01-01', endTime: '2030-12-31', year: 1, month: 0, day: 0, price: 100_000 }
  input.config.customModeList = [PeriodMode.staged]
  input.terms = { ...stage, rentalPeriodMode: PeriodMode.staged, customizeInfoList: [stage] }
  const asked = vi.fn(async () => ({ code: 200, data: [stage] }))
  connectEndpoints(asked)

  const AppScreen = { template: '<div><slot /></div>' }
  const open = () => mount(StagesForm, { global: { stubs: { AppScreen } } })
  const before = open()
  await flushPromises()
  expect(asked).not.toHaveBeenCalled()
  Object.assign(before.getComponent(StageCard).props('stage'), { year: 0, month: 6 })
  session.end()
  before.unmount()

  open()
  await flushPromises()
  expect(asked).toHaveBeenCalledOnce()
  expect(JSON.stringify(asked.mock.calls)).toContain('"month":6')
})

it('asks for the later stages again that a length had pushed out which was a slip', async () => {
  const year = { year: 1, month: 0, day: 0 }
  const stages = reactive(
    [2030, 2031, 2032].map(begin => ({
      ...{ ...year, beginTime: `${begin}-01-01`, endTime: `${begin}-12-31` },
      ...{ price: begin * 100, periodMonth: 3 },
    })),
  )
  const whole = JSON.stringify(stages)
  const card = mount(StageCard, { props: { stage: stages[0]!, stages } })
  async function choose(years: number) {
    vi.mocked(pickRows).mockResolvedValue([years, 0, 0])
    await card
      .findAll('.van-field')
      .find(row => row.text().includes('共计时长'))!
      .trigger('click')
    await flushPromises()
    return card.emitted('resplit')!.at(-1)![0]
  }
  await choose(3)
  stages.splice(1)
  expect(JSON.stringify(await choose(1))).toBe(whole)
  stages[0]!.price++
  expect(await choose(1), 'at another rent').toHaveLength(1)
})
