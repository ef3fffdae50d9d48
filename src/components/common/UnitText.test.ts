/*
 * Checks where a text may break, by cutting the rendered markup at its break tags.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h } from 'vue'
import UnitText from './UnitText.vue'

function partsOf(text?: string) {
  const element: Element = mount({ render: () => h('p', h(UnitText, { text })) }).element
  // Other tags are dropped but entities stay, so the dates below show their no-break spaces
  // written out.
  return element.innerHTML.split(/<wbr[^>]*>/).map(part => part.replace(/<[^>]*>/g, ''))
}

it('lets a text break between its units only', () => {
  expect(partsOf('翠苑三区21栋2单元1102室D间')).toEqual(['翠苑三区21栋', '2单元', '1102室D间'])
  expect(partsOf('望江公寓5幢')).toEqual(['望江公寓5幢'])
  expect(partsOf('2026.12.30 09:00 - 2026.12.31 09:00')).toEqual(['2026.12.30&nbsp;09:00 - 2026.12.31&nbsp;09:00'])
  expect(partsOf()).toEqual(['-'])
  expect(partsOf(' ')).toEqual(['-'])
})
