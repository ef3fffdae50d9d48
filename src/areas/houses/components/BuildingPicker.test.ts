import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { connectEndpoints } from '@/core/endpoint'
import BuildingPicker from './BuildingPicker.vue'

it('lists all buildings once something was searched for, also when the search is emptied again', async () => {
  const asked: unknown[] = []
  connectEndpoints(async ({ data }) => {
    asked.push((data as { buildingInfoId?: string }).buildingInfoId)
    return { code: 200, data: { records: [], total: 0 } }
  })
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
  for (const fuzzyKeyword of ['云栖', '']) {
    picker.findComponent({ name: 'SearchBox' }).vm.$emit('update:modelValue', { fuzzyKeyword })
    await flushPromises()
  }
  expect(asked).toEqual(['b1', undefined, undefined])
})
