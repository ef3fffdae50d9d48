import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h, ref } from 'vue'
import { toastText } from '@/core/feedback'
import type { MultiRatePrice } from '../api/detail'
import SetFlatElectricPrice from './SetFlatElectricPrice.vue'

it('leaves an emptied price missing, and says that a 0 becomes the lowest one', async () => {
  const prices = ref<MultiRatePrice>({ sharpPrice: 1.2, peakPrice: 1 })
  const form = mount(() =>
    h(SetFlatElectricPrice, { modelValue: prices.value, 'onUpdate:modelValue': next => (prices.value = next) }),
  )
  const [sharp, peak] = form.findAll('input')
  await sharp!.setValue('')
  await sharp!.trigger('blur')
  await peak!.setValue('0')
  await peak!.trigger('blur')
  expect([prices.value, toastText.value]).toEqual([{ peakPrice: 0.01 }, '可输入 0.01 - 99.99'])
})
