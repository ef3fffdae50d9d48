/*
 * Checks that the form for rent stages notices, after it has been closed and opened again, that
 * its stages were edited but not yet laid out anew. The form is mounted twice on the same screen
 * entry, with the session ended in between, and the requests sent are counted.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { ref } from 'vue'
import { expect, it, vi } from 'vitest'
import StageCard from '@/areas/tenantContracts/components/form/StageCard.vue'
import { PeriodMode } from '@/areas/billPlan/rules/periods'
import { connectEndpoints } from '@/core/endpoint'
import { session } from '@/core/session'
import StagesForm from './hierarchical.vue'

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs these objects. Both
 * mounts share `entry`, so the second one counts as the same screen.
 */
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

// The stored stage already fits the terms, so the first mount asks nothing; a request after the
// second mount can therefore come from the edit alone.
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
  // Changes the stage object itself, from one year to six months, without the events that the card
  // would send when somebody types.
  Object.assign(before.getComponent(StageCard).props('stage'), { year: 0, month: 6 })
  // Ends the session while the form is still mounted, so that the edit has not been laid out when
  // the form goes away.
  session.end()
  before.unmount()

  open()
  await flushPromises()
  expect(asked).toHaveBeenCalledOnce()
  // The request must carry the edited length, not the one in the stored terms.
  expect(JSON.stringify(asked.mock.calls)).toContain('"month":6')
})
