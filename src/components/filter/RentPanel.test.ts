/*
 * Drags a handle of the rent slider by touch and checks that the cancel button brings back the
 * label of the opening range.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import RentPanel from './RentPanel.vue'
import { firstChoice } from './choice'
import { rentTab } from './tabs'

it('takes a range back that was set on the slider', async () => {
  // The drag is measured against this width of 810, where a touch at 153 reads as 1500元.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 810, 20))
  const panel = mount(RentPanel, { props: { filter: rentTab, choice: firstChoice(rentTab) } })
  const handle = panel.get('[role=slider]')
  await handle.trigger('touchstart', { touches: [{ clientX: 0, clientY: 0 }] })
  await handle.trigger('touchmove', { touches: [{ clientX: 153, clientY: 0 }] })
  await handle.trigger('touchend')
  expect(panel.get('output').text()).toBe('1500元-不限')
  await panel.get('.cancel').trigger('click')
  expect(panel.get('output').text()).toBe('0元-不限')
})
