/*
 * Checks that a picked day which the parent doesn't take over is forgotten when the custom range
 * is opened again.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { CUSTOM_RANGE } from '../codes'
import BtnGroup from './BtnGroup.vue'

// Vitest hoists this above the imports, so the component gets a picker that answers at once with
// the same day.
vi.mock('@/components/pickers/pick', () => ({ pickTime: async () => ({ key: '2026-12-01' }) }))

it('opens with the days of its figures after others were refused', async () => {
  const days = { beginTime: '2026-12-30', endTime: '2026-12-31' }
  const btnList = [{ label: '自定义', value: CUSTOM_RANGE }] as never
  const group = mount(BtnGroup, { props: { btnList, type: CUSTOM_RANGE, days }, global: { stubs: ['AppIcon'] } })
  const open = () => group.get('button').trigger('click')
  await open()
  await group.get('.range button').trigger('click')
  await flushPromises()
  expect(group.emitted('handleChange')).toEqual([[CUSTOM_RANGE, { ...days, beginTime: '2026-12-01' }]])
  await open()
  // The `days` prop never changed, so the first day is back at 12-30.
  expect(group.get('.range').text()).toMatch(/2026-12-30.*2026-12-31/s)
})
