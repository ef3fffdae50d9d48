import { all } from '@/components/filter/quickOptions'
import type { Filter } from '@/components/filter/types'
import { HouseType } from '../codes'

/** The kind of house that something is in, or is meant for. */
export const houseTypeFilter: Filter = {
  key: 'houseType',
  title: '房源类型',
  list: [
    all,
    { label: '合租', value: HouseType.shared },
    { label: '整租', value: HouseType.whole },
    { label: '独栋', value: HouseType.centralized },
  ],
}
