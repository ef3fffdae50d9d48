import type { CityFilter, GoodsFilter, PersonFilter, RentFilter } from './types'

/** Tabs that many lists share; `{ ...deptEmpTab, title: '所属人' }` gives one another name. */

export const deptEmpTab: PersonFilter = { type: 'deptEmp', key: 'deptId', otherKey: 'maintainerId', title: '部门/人员' }
export const signerTab: PersonFilter = { type: 'deptEmp', key: 'signDeptId', otherKey: 'signEmpId', title: '签约人' }
export const inspectorTab: PersonFilter = {
  type: 'deptEmp',
  key: 'inspectorDeptId',
  otherKey: 'inspectorId',
  title: '巡房人',
}
export const cityTownTab: CityFilter = { type: 'cityTown', key: 'cityId', title: '城市/区域' }
export const rentTab: RentFilter = { type: 'rent', key: ['actualPriceBegin', 'actualPriceEnd'], title: '租金' }
export const goodsTab: GoodsFilter = { type: 'goodsType', key: 'goodsIdList', title: '物品' }
