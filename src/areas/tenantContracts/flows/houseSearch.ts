import { searchHouse } from '@/areas/houses/api/houses'
import { SearchPurpose } from '@/areas/houses/codes'
import type { HouseSearchOptions } from '@/areas/houses/rules/houseSearch'
import { filledOf } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isOk, okReply } from '@/core/request'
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

/**
 * A house that a form is opened for by its id. `known`: what its opener can tell of it, for gateways that list no more than
 * a few fields. Rejects where the connection is lost.
 */
export async function loadHouse(
  houseId: string,
  known: Partial<ContractHouse> = {},
): Promise<ContractHouse | undefined> {
  const reply = await listHousesByIds({ houseIdList: [houseId], current: 1, size: 1 }, { silent: true })
  if (!isOk(reply)) toast(reply.msg || '未能带入房源信息')
  const listed = reply.data?.records[0]
  if (!(listed ?? known.fullAddress)) return undefined
  const house = { housePid: '', fullAddress: '', ...filledOf(known), ...filledOf(listed ?? {}), houseId }
  if (listed?.housePid) return house
  const { useBiz } = contractHouseSearch
  const search = { fuzzyKeyword: house.fullAddress || (house.houseAlias ?? ''), useBiz, current: 1, size: 20 }
  const found = (await okReply(searchHouse(search)))?.data?.find(one => one.houseId === houseId)
  return { ...house, ...found }
}
