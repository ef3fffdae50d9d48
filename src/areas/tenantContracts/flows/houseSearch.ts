import { searchHouse } from '@/areas/houses/api/houses'
import { SearchPurpose } from '@/areas/houses/codes'
import type { HouseSearchOptions } from '@/areas/houses/rules/houseSearch'
import { okReply } from '@/core/request'
import { listHousesByIds } from '../api/houses'
import type { ContractHouse } from '../api/record'

/** The search for a contract's house; an address without one will do. */
export const contractHouseSearch = {
  useBiz: SearchPurpose.tenantContract,
  houseOnOff: 0,
  placeholder: '房源编号/房源地址/项目名称/门牌号',
  emptyTips: '未在系统中检索到该房源信息，请核对房源信息是否有误',
  freeTips: '您也可以先添加合同信息，后续再进行关联操作，关联至房源上。',
} satisfies HouseSearchOptions

/** A house that a form is opened for by its id alone. */
export async function loadHouse(houseId: string): Promise<ContractHouse | undefined> {
  const house = (await okReply(listHousesByIds({ houseIdList: [houseId], current: 1, size: 1 })))?.data?.records[0]
  if (!house || house.housePid) return house && { ...house, houseId }
  // Some gateways tell here only what a list shows; the search knows the whole record.
  const { useBiz } = contractHouseSearch
  const search = { fuzzyKeyword: house.fullAddress, useBiz, current: 1, size: 20 }
  const found = (await okReply(searchHouse(search)))?.data?.find(one => one.houseId === houseId)
  return { ...house, houseId, ...found }
}
