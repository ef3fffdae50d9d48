/*
 * Mounts the search rows with one contract that has a status number but no name for it.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import HouseSearchRows from './HouseSearchRows.vue'

it('names whose contract it is also where the search doesn’t tell how that stands', () => {
  const contract = { bizId: 'c1', houseId: 'h1', fullAddress: '云栖苑5栋502室', name: '沈佳宜', phone: '13800000001' }
  // As a room's status 3 would read 已租; a contract's number must not be taken for it.
  const search = { rows: [{ ...contract, beginTime: Date.UTC(2027, 0, 1), status: 3 }], state: 'found' }
  const rows = mount(HouseSearchRows, { props: { search: search as never, keyword: '', options: {} } })
  expect(rows.text()).toContain('沈佳宜-13800000001')
  expect(rows.text()).not.toContain('已租')
})
