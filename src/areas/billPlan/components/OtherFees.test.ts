/*
 * Mounts the fee form with three fees and counts the buttons in each row.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import OtherFees from './OtherFees.vue'

it('locks what a framework contract has fixed, but not an amount that was filled in on signing', () => {
  const fee = { feeSubjectName: '服务费', type: 1, periodMonth: 1, isModify: 0 }
  // Only the first has both a price and a `discountType`, and it alone keeps a single button.
  const modelValue = [
    { ...fee, price: 6000, discountType: 1 },
    { ...fee, discountType: 1 },
    { ...fee, price: 6000 },
  ]
  // The stubs must render their slots, or no rows would be found.
  const slots = { template: '<div><slot /></div>' }
  const form = mount(OtherFees, {
    props: { modelValue },
    global: { stubs: { SectionCard: slots, FormBlock: slots, AppIcon: true } },
  })
  expect(form.findAll('.fee').map(row => row.findAll('button').length)).toEqual([1, 2, 2])
})
