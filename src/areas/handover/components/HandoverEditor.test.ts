/*
 * Mounts the handover editor and a meter field to check two things on screen: that an unsaved
 * count outlives the end of the session, and that the button for reading a meter depends on its
 * brand.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { session } from '@/core/session'
import { toRecord } from '../rules/record'
import GoodsField from './GoodsField.vue'
import HandoverEditor from './HandoverEditor.vue'
import MeterField from './MeterField.vue'

it('has what was counted in a room again once the session is back, and in that room alone', () => {
  const record = toRecord({ roomGoodsDeliveryList: [{ name: '椅子', value: 0 }] })
  const open = (about: string) => {
    const AppScreen = { template: '<div><slot /></div>' }
    // All editors share one record and differ only in `about`, so a count written into the record
    // itself would show up in the other room too.
    const props = { record, holder: 'tenantContract' as const, options: { about }, save: () => true }
    const editor = mount(HandoverEditor, { props, global: { stubs: { AppScreen, GoodsField: true } } })
    const goods = editor.getComponent(GoodsField)
    return { count: (value: number) => goods.vm.$emit('count', value), value: () => goods.props('line').value, editor }
  }
  const first = open('h1')
  first.count(4)
  // The session ends while the editor is still mounted and the count of 4 is unsaved.
  session.end()
  first.editor.unmount()
  expect([open('h2').value(), open('h1').value()]).toEqual([0, 4])
})

it('asks no meter that is read by hand for its reading', () => {
  const offers = (brand: number) =>
    mount(MeterField, { props: { line: { name: '电表', meterId: 'm1', brand }, canRead: true } })
      .find('.read')
      .exists()
  // Both meters have an id and `canRead`, so the brand alone decides: 0 is read by hand, 3 is not.
  expect([0, 3].map(offers)).toEqual([false, true])
})
