/*
 * Mounts the facts of an occupant with papers of mixed kinds and checks the order their ids come
 * out in.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import PersonFacts from './PersonFacts.vue'

it('shows all papers, kind by kind', () => {
  const fileList = [4, 1, 6, 2, 11, 1].map((subBizType, index) => ({ id: `f${index}`, bizType: 2, subBizType }))
  const FileList = { props: ['list'], template: '<p>{{ list.map(({ id }) => id).join() }}</p>' }
  const occupant = { name: '林小满', phone: '', idNo: '', fileList } as never
  const facts = mount(PersonFacts, { props: { occupant }, global: { stubs: { FileList, CellRow: true } } })
  // Kinds run 1, 2, 6, 4, 11, not numerically; f1 and f5 share kind 1.
  expect(facts.get('.photos').text()).toBe('f1,f5,f3,f2,f0,f4')
})
