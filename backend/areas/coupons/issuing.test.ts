// @vitest-environment node
import { expect, it } from 'vitest'
import { act } from '../outside/pages'
import { startLetting, tenantId } from '../tenantContracts/testSetup'
import { heldCoupons } from './offer'

it('gives a shared coupon once to each tenant, and takes it back when it is set invalid', async () => {
  const { ask, store } = await startLetting()
  const { id } = store.couponIssues.all().find(({ name }) => name === '新客水电券')!
  const phone = '13612345678'
  await ask('/app2b/coupon/enable', { id })
  const key = (await ask<string>('/app2b/coupon/get_coupon_share_link', { id })).split('/').at(-1)
  const claim = () => act(store, { key }, 'claim', { phone })

  claim()
  expect(claim).toThrow('您已领取过该优惠券')
  expect(heldCoupons(store, tenantId, phone)).toMatchObject([{ couponId: id }])

  await ask('/app2b/coupon/invalid', { id })
  expect(heldCoupons(store, tenantId, phone)).toEqual([])
  expect(claim).toThrow('该优惠券已失效')
  expect(await ask('/app2b/coupon_receive/stat', { couponId: id })).toMatchObject({ invalidQuantity: 1 })
})
