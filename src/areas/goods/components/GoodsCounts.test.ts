import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import GoodsCounts from './GoodsCounts.vue'

it('takes a kind away whose number is left at 0', async () => {
  const kinds = [{ id: 'g1', pid: 'p', name: '椅子', quantity: 0 }]
  const counts = mount(GoodsCounts, { props: { kinds, modelValue: [{ id: 'g1', name: '椅子', quantity: 2 }] } })
  const number = counts.get('input')
  await number.setValue('0')
  await number.trigger('blur')
  expect(counts.emitted('update:modelValue')).toEqual([[[]]])
})
