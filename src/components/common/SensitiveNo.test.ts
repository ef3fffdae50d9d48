/*
 * Checks how a number is joined to the name in its slot.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { createTextVNode } from 'vue'
import SensitiveNo from './SensitiveNo.vue'

it.each([
  ['林鹏飞', '林鹏飞-17710031676'],
  ['', '17710031676'],
  [undefined, '-17710031676'],
])('puts a dash between a name and its number alone (%s)', (name, text) => {
  // A missing slot keeps its dash, while one with empty text loses it.
  const slots = name === undefined ? {} : { default: () => [createTextVNode(name)] }
  expect(mount(SensitiveNo, { props: { no: '17710031676' }, slots }).text()).toBe(text)
})
