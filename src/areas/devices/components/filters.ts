import { HouseType } from '@/areas/houses/codes'
import { all } from '@/components/filter/quickOptions'
import type { Filter } from '@/components/filter/types'

/** The kind of house that a device is in, or is to be bound to. */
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
