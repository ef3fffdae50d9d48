/*
 * Checks where carrying out a quit application leads when the contract covers several houses. The
 * screen is mounted shallowly, and the `carryOut` function it passes to ApplicationDetail is
 * called directly; the mocked `open` then shows the route and the id.
 */
import { shallowMount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { AfterRentApply } from '@/areas/afterRent/api/applications'
import ApplicationDetail from '@/areas/afterRent/components/ApplicationDetail.vue'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import QuitApplication from './detail.vue'

vi.mock(import('@/core/navigation'), async original => ({
  ...(await original()),
  useScreen: (() => ({ query: { id: 'A' }, finish: vi.fn() })) as never,
  open: vi.fn() as never,
}))
vi.mock(import('@/core/session'), async original => ({
  ...(await original()),
  // `wanted` may be one mark or a list of them; wrapping and flattening handles both. Just this
  // one mark is granted.
  hasMark: wanted => [wanted].flat().includes('mk_contract_tenant_tzbjz'),
}))

/**
 * Replies by path. A path that is not listed is answered with undefined data.
 */
const answers: Record<string, unknown> = {
  '/app2b/bill_detail/handle_business_exsit_pre_invoicing': { isAllowedHandleBusiness: true },
  '/app2b/room_quit_apply/pre_handle': { isAllowOperation: 1, contractId: 'C' },
  '/app2b/renter_contract/view': { renterContractViewDTO: {}, contractSigner: {} },
  '/app2b/renter_contract/list_house': { records: ['1', '2'].map(id => ({ id: `row ${id}`, houseId: id })) },
}

// With house 2 the id is that of its row in the contract's house list, "row 2", not the house id.
// Without a house the whole contract ends, so the id is the contract's own, "C".
it.each([
  ['2', 'pages/contractSubcontract/tenant/roomCancelRent', 'row 2'],
  ['', 'pages/contract/tenant/cancelRent', 'C'],
])('ends what the application is about in a contract over several houses: %j', async (houseId, route, id) => {
  connectEndpoints(async ({ path }) => ({ code: 200, data: answers[path!] }) as never)
  const detail = shallowMount(QuitApplication).getComponent(ApplicationDetail)
  await detail.props('carryOut')!({ id: 'A', houseId } as AfterRentApply)
  // `open` is not cleared between the two cases, so the last call is the one to look at.
  // roomQuitId ties the quit to the application in both.
  expect(open).toHaveBeenLastCalledWith(route, expect.objectContaining({ id, roomQuitId: 'A' }))
})
