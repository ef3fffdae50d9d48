// @vitest-environment node
import { expect, it } from 'vitest'
import { AuditStatus } from '@/areas/approvals/codes'
import { CouponKind } from '@/areas/coupons/codes'
import { submitForApproval } from '../approvals/actions'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { replacePlannedBills } from '../billPlan/actions'
import { addBill, collectBill } from '../bills/bills'
import { act } from '../outside/pages'
import { signTenantContract } from '../tenantContracts/actions'
import { signingScene } from '../tenantContracts/approvals'
import { empId, startLetting, tenantId } from '../tenantContracts/testSetup'
import { grantCoupon, redeemCoupons } from './actions'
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

it('gives a coupon back with a contract that is refused, also once that is made anew', async () => {
  const { store, terms } = await startLetting()
  const { id: bizId, plannedBillIds } = signTenantContract(store, { ...terms, roomIds: [] })
  const sample = store.heldCoupons.all().find(({ discountType }) => discountType === CouponKind.rent)!
  const phone = '13612345678'
  const { id } = grantCoupon(store, { ...sample, phone, ruleConfig: [], houseIds: undefined })
  const isHeld = () => heldCoupons(store, tenantId, phone).some(coupon => coupon.id === id)
  const submit = () => submitForApproval(store, signingScene, { by: sampleEmployee(store, 'agent'), bizId, lines: [] })
  redeemCoupons(store, store.bills.get(plannedBillIds[0])!, [id])
  collectBill(store, { billId: plannedBillIds[0]!, empId })
  submit()
  expect(isHeld()).toBe(false)
  playApproval(store, bizId, AuditStatus.rejected)
  expect(isHeld()).toBe(true)
  replacePlannedBills(store, plannedBillIds)
  submit()
  expect(isHeld()).toBe(true)
  // Such as the settlement of a room that has left: it is still owed.
  redeemCoupons(store, addBill(store, store.bills.get(plannedBillIds[0])!), [id])
  expect(isHeld()).toBe(false)
  playApproval(store, bizId, AuditStatus.rejected)
  expect(isHeld()).toBe(false)
})
