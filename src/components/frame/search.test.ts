import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { emptySearch, type KeywordSearch } from './search'
import SearchBox from './SearchBox.vue'

it.each([
  ['138 0013 8000', '13800138000'],
  ['+86 138-0013-8000', '13800138000'],
  ['8615360301960', '8615360301960'],
  ['翠苑 1301', '翠苑 1301'],
  ['3 1301', '3 1301'],
])('searches for "%s" as "%s"', async (typed, keyword) => {
  const box = mount(SearchBox, { props: { modelValue: emptySearch() }, global: { stubs: { AppIcon: true } } })
  await box.get('input').setValue(typed)
  await box.get('form').trigger('submit')
  expect(box.emitted<KeywordSearch[]>('update:modelValue')?.at(-1)?.[0]?.fuzzyKeyword).toBe(keyword)
})
