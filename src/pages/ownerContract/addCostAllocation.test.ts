/*
 * Opens the screen for splitting costs through the real navigation and checks that two of its
 * choices hold together: several periods, switched on after a share by the month was picked, must
 * leave that share picked. The fake back end answers each request with a bare success.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { newSplit } from '@/areas/ownerContracts/rules/split'
import { connectEndpoints } from '@/core/endpoint'
import { HOME, open, screens, startNavigation } from '@/core/navigation/navigator'
import { registerScreens } from '@/core/navigation/routes'
import ScreenHost from '@/core/navigation/ScreenHost.vue'
import splitting from './addCostAllocation.vue'

it('stays with a share by the month when several periods are wanted again', async () => {
  const route = 'pages/ownerContract/addCostAllocation'
  connectEndpoints(() => Promise.resolve({ code: 200, msg: '' }))
  registerScreens({ [route]: splitting })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  const term = { beginTime: '2025-01-01', endTime: '2026-12-31' }
  // Not awaited, because the entry is read from the second place of screens straight afterwards
  // and mounted by hand.
  void open(route, { customerType: 1 }, { config: { ...newSplit(), isMultiCycle: 1 }, ...term })
  const screen = mount(ScreenHost, { props: { entry: screens[1]! } })
  await flushPromises()
  // Both controls are looked up anew at each call, so the last line reads them as rendered after
  // the clicks.
  const byMonth = () => screen.findAll('[role="radio"]').find(choice => choice.text() === '按月汇总')!
  const several = () =>
    screen
      .findAll('.switch')
      .find(row => row.text().includes('分多个周期'))!
      .find('[role="switch"]')
  await byMonth().trigger('click')
  await several().trigger('click')
  expect([byMonth(), several()].map(choice => choice.attributes('aria-checked'))).toEqual(['true', 'true'])
})
