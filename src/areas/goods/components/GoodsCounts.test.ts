/*
 * Checks that emptying the input of a count emits nothing, so a number can be retyped, while a
 * typed 0 emits the list without that kind.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import GoodsCounts from './GoodsCounts.vue'

it('takes a kind away whose number becomes 0', async () => {
  const kinds = [{ id: 'g1', pid: 'p', name: '椅子', quantity: 0 }]
  const counts = mount(GoodsCounts, { props: { kinds, modelValue: [{ id: 'g1', name: '椅子', quantity: 2 }] } })
  await counts.get('input').setValue('')
  expect(counts.emitted('update:modelValue')).toBeUndefined()
  await counts.get('input').setValue('0')
  expect(counts.emitted('update:modelValue')).toEqual([[[]]])
})
