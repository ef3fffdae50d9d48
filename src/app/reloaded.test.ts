/*
 * Opens pages by a route and query alone, as after a reload, and expects each to leave by itself.
 * A row gives the route, the query and the real page, which is registered, opened on top of `HOME`
 * and mounted in its host. The verdict is read from the navigator's stack, not from what the page
 * shows.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { HOME, openPath, resetNavigation, screens, startNavigation } from '@/core/navigation/navigator'
import { registerScreens } from '@/core/navigation/routes'
import ScreenHost from '@/core/navigation/ScreenHost.vue'
import billing from '@/pages/bill/addBill.vue'
import movingIn from '@/pages/checkin/addCheckin.vue'
import leaving from '@/pages/checkin/quit.vue'
import signing from '@/pages/contract/tenant/addTenantContract.vue'
import subletting from '@/pages/contract/tenant/cancelRent.vue'
import takingIn from '@/pages/ownerContract/addOwnerContract.vue'
import resetting from '@/pages/ownerContract/resetBill.vue'
import receipting from '@/pages/receipt/confirmReceiptInfo.vue'
import reserving from '@/pages/reserve/addReserve.vue'
import assigning from '@/pages/source/appoint.vue'
import accepting from '@/pages/wallet/acceptOk.vue'
import showingCode from '@/pages/wallet/imgQrCode.vue'
import ordering from '@/pages/workorder/add.vue'
import arranging from '@/pages/house/index/configPublicArea.vue'

// The stack lives in the navigator's module and would otherwise carry over from one row to the
// next.
afterEach(resetNavigation)

// Each would save something else than was meant, such as a check-out without the new room, or tell of money as a link likes.
it.each([
  ['pages/checkin/quit', 'checkInId=1&isChangeRoom=1', leaving],
  ['pages/checkin/addCheckin', 'type=reserveFul', movingIn],
  ['pages/contract/tenant/cancelRent', 'id=1&isSublet=true&isSubletDetail=true', subletting],
  ['pages/contract/tenant/cancelRent', 'id=1&isSublet=true&resubmit=1', subletting],
  ['pages/contract/tenant/addTenantContract', 'type=reserveFul', signing],
  ['pages/contract/tenant/addTenantContract', 'type=houseFul&houseId=1&houseReserve=houseReserve', signing],
  ['pages/reserve/addReserve', 'type=sourceTenant', reserving],
  ['pages/ownerContract/addOwnerContract', 'type=sourceOwner', takingIn],
  ['pages/workorder/add', 'kind=repair&type=houseFul', ordering],
  ['pages/house/index/configPublicArea', 'buildingProjectId=1&id=2', arranging],
  ['pages/ownerContract/resetBill', 'contractId=1&isChangeAndReset=true', resetting],
  ['pages/source/appoint', 'type=renter', assigning],
  ['pages/bill/addBill', 'type=tenantFul', billing],
  ['pages/bill/addBill', 'houseId=1', billing],
  ['pages/receipt/confirmReceiptInfo', 'source=applyBillPreview', receipting],
  ['pages/wallet/imgQrCode', 'accountName=青禾公寓&imgUrl=data:', showingCode],
  ['pages/wallet/acceptOk', 'title=已收到付款', accepting],
])('leaves %s when a reload has taken its other half', async (route, query, screen) => {
  // Silences warnings while the page is mounted; they do not count towards the result.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Has to come before `openPath`, which needs the route to be known.
  registerScreens({ [route]: screen })
  // Puts `HOME` at index 0, so the page opened next is `screens[1]`.
  startNavigation({ first: () => ({ route: HOME }), unknownRoute: () => {}, exit: () => {} })
  openPath(`${route}?${query}`)
  mount(ScreenHost, { props: { entry: screens[1]! } })
  // Lets pending promises settle first; a page that leaves asynchronously would still be on the
  // stack.
  await flushPromises()
  // From `[HOME, route]` back to `[HOME]`: the page is gone and nothing took its place.
  expect(screens.map(entry => entry.route)).toEqual([HOME])
})
