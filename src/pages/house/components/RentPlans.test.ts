/*
 * Mounts the rent plans of the same house twice, once as a partner's and once as the company's
 * own, and checks who may share its coupons and what the share button opens.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { HouseView } from '@/areas/houses/api/view'
import { connectEndpoints } from '@/core/endpoint'
import { allMarks } from '@/core/menu.fixtures'
import { open } from '@/core/navigation'
import { session } from '@/core/session'
import RentPlans from './RentPlans.vue'

// Only `open` is replaced, so that the call can be inspected; the rest of the module stays real.
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

it('hands out the coupons that are good for the house, but not those of a partner', async () => {
  session.marks.value = allMarks
  const coupons = [{ id: 'c1', name: '首月立减券' }]
  connectEndpoints(async () => ({ code: 200, data: coupons }))
  const show = async (isCooperation: 0 | 1) => {
    const house = {
      id: 'h1',
      houseType: 1,
      isCooperation,
      basePrice: 0,
      rentSchemeList: [],
      otherExpenses: [],
      priceRuleList: [],
    }
    const plans = mount(RentPlans, { props: { house: house as unknown as HouseView } })
    await flushPromises()
    expect(plans.text()).toContain('首月立减券')
    return plans.findAll('button').find(button => button.text() === '分享')
  }
  // Both houses show the coupon, which `show` itself checks; with `isCooperation` 1 there is just
  // no share button to find.
  expect(await show(1)).toBeUndefined()
  await (await show(0))!.trigger('click')
  expect(open).toHaveBeenCalledWith('pages/coupon/couponList', {}, coupons)
})
