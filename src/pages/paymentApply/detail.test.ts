/*
 * Loads the detail screen of a pending application, changes the status that the back end reports,
 * and only then presses the button for a payment made offline. The press has to open one further
 * screen while the application is still pending, and none once it is paid. Navigation is real
 * except for `open`, whose calls are counted.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { ApplicationStatus } from '@/areas/payments/codes'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import { HOME, openPath, resetNavigation, screens, startNavigation } from '@/core/navigation/navigator'
import { registerScreens } from '@/core/navigation/routes'
import ScreenHost from '@/core/navigation/ScreenHost.vue'
import { session } from '@/core/session'
import detail from './detail.vue'

vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))
// The stack of screens belongs to a module and would outlast a single case.
afterEach(resetNavigation)

it.each([
  [ApplicationStatus.pending, 1],
  [ApplicationStatus.paid, 0],
])('begins no second payment of what a colleague has paid meanwhile (%s)', async (present, forms) => {
  // Read at every request: the screen loads as pending, and whatever is asked after the change
  // below gets `present`.
  let status: number = ApplicationStatus.pending
  const lists = { feeList: [], annexList: [], sourceAddressList: [] }
  const application = { id: 'a1', billId: 'b1', feeSummary: '退押金', bankCardNo: '6222', ...lists }
  connectEndpoints(async () => ({ code: 200, data: { ...application, status } }))
  registerScreens({ 'pages/paymentApply/detail': detail })
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  session.marks.value = new Set(['mk_payment_apply_xxyf'])
  openPath('pages/paymentApply/detail?id=a1')
  const screen = mount(ScreenHost, { props: { entry: screens.at(-1)! }, attachTo: document.body })
  await flushPromises()
  status = present
  // Drops calls from the time of loading, so that the count covers the press alone.
  vi.mocked(open).mockClear()
  await screen
    .findAll('button')
    .find(button => button.text() === '线下已付')!
    .trigger('click')
  await flushPromises()
  expect(open).toHaveBeenCalledTimes(forms)
  screen.unmount()
})
