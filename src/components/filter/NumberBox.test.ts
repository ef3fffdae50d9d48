/*
 * Checks that a number input leaves the typed text alone while its owner stores a zero as empty.
 */
import { mount } from '@vue/test-utils'
import { h, nextTick, ref } from 'vue'
import { expect, it } from 'vitest'
import NumberBox from './NumberBox.vue'

it('lets 1000 become 2000 where 0 is no limit', async () => {
  const limit = ref('1000')
  const box = mount(() =>
    h(NumberBox, {
      modelValue: limit.value,
      placeholder: '最低',
      'onUpdate:modelValue': text => (limit.value = Number(text) ? text : ''),
    }),
  ).get('input')
  await box.setValue('000')
  expect(box.element.value).toBe('000')
  await box.setValue('2000')
  expect(limit.value).toBe('2000')
  // Emptying by the owner, with nothing typed, must still clear the box.
  limit.value = ''
  await nextTick()
  expect(box.element.value).toBe('')
})
