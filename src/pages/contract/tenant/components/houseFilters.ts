/*
 * Defines the search box and filter tabs for a list of houses: status with two extra toggles,
 * house type and rent, with the floor among the further filters. It is static data handed to the
 * filter component, so nothing here sends a request. The rent ranges are built from one list of
 * steps, closed off below and above by two fixed entries.
 */
import { HouseType, RoomStatus } from '@/areas/houses/codes'
import { all } from '@/components/filter/quickOptions'
import type { FilterDefinition } from '@/components/filter/types'

const houseTypeFilter = {
  key: 'houseType',
  title: '房源类型',
  list: [
    all,
    { label: '整租', value: HouseType.whole },
    { label: '合租', value: HouseType.shared },
    { label: '独栋(集中)', value: HouseType.centralized },
  ],
}

/**
 * Each neighbouring pair becomes one range. After slice(1) the index points at the lower bound:
 * the first entry has index 0 and end 1500, so it reads steps[0] and gives [1000, 1500]. The fixed
 * ranges below 1000 and above 8000 must move along when the first or last step changes, or a gap
 * opens.
 */
const steps = [1000, 1500, 2000, 3000, 5000, 8000]

export const houseFilters: FilterDefinition = {
  search: { placeholder: '房源编号/房源地址/项目地址/门牌号' },
  titleArr: [
    {
      key: 'status',
      title: '状态',
      list: [
        all,
        { label: '空置', value: RoomStatus.vacant },
        { label: '已租', value: RoomStatus.let },
        { label: '配置', value: RoomStatus.configuring },
        { label: '关闭', value: RoomStatus.closed },
      ],
      toggles: [
        { key: 'isHasBook', label: '有预定' },
        { key: 'isLocked', label: '有锁房' },
      ],
    },
    houseTypeFilter,
    {
      key: ['actualPriceBegin', 'actualPriceEnd'],
      title: '出租价钱',
      fen: true,
      isOpenAtZero: true,
      list: [
        all,
        { label: '≤1000元', value: [0, 1000] },
        ...steps
          .slice(1)
          .map((end, index) => ({ label: `${steps[index]}-${end}元`, value: [steps[index]!, end] as const })),
        { label: '＞8000元', value: [8000, null] },
        { label: '自定义', type: 'money' },
      ],
    },
  ],
  moreTitleArr: [{ type: 'numberType', key: 'currentFloor', title: '楼层' }],
}
