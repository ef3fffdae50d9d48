/*
 * Mounts the building picker against a faked endpoint, with `ListScreen` replaced by a stub that
 * renders a single slot. One test records the `buildingInfoId` that goes out with the requests;
 * the other removes a row and brings it back to see whether its building is still open.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { connectEndpoints } from '@/core/endpoint'
import BuildingPicker from './BuildingPicker.vue'

it('lists all buildings once something was searched for, also when the search is emptied again', async () => {
  const asked: unknown[] = []
  connectEndpoints(async ({ data }) => {
    asked.push((data as { buildingInfoId?: string }).buildingInfoId)
    return { code: 200, data: { records: [], total: 0 } }
  })
  // Renders the `top` slot alone, as that is where the test finds the search box.
  const ListScreen = defineComponent({
    inheritAttrs: false,
    setup:
      (_props, { slots }) =>
      () =>
        slots.top?.(),
  })
  const picker = mount(BuildingPicker, {
    props: { chosen: [], buildingInfoId: 'b1' },
    global: { stubs: { ListScreen, SearchBox: true } },
  })
  // Mounting asks once with `b1` and each search once more, so emptying the box must not bring
  // `b1` back.
  for (const fuzzyKeyword of ['云栖', '']) {
    picker.findComponent({ name: 'SearchBox' }).vm.$emit('update:modelValue', { fuzzyKeyword })
    await flushPromises()
  }
  expect(asked).toEqual(['b1', undefined, undefined])
})

it('keeps a building open whose row was out of sight', async () => {
  const building = { buildingInfoId: 'b1', name: '云栖', buildingNo: '1' }
  connectEndpoints(async () => ({ code: 200, data: { records: [building], total: 1, floorList: [] } }))
  const isInSight = ref(true)
  const ListScreen = defineComponent({
    setup:
      (_props, { slots }) =>
      () =>
        isInSight.value && h('main', slots.row?.({ row: building })),
  })
  const picker = mount(BuildingPicker, { props: { chosen: [] }, global: { stubs: { ListScreen, AppIcon: true } } })
  await picker.get('.name').trigger('click')
  await flushPromises()
  // The row is destroyed and built anew here, so an open state held inside the row would be lost.
  for (const next of [false, true]) {
    isInSight.value = next
    await flushPromises()
  }
  expect(picker.get('.name').attributes('aria-expanded')).toBe('true')
})
