import { pickGoodsKind } from '@/areas/goods/flows/options'
import { searchContractHouses } from '@/areas/houses/api/links'
import { SearchPurpose } from '@/areas/houses/codes'
import type { HouseSearchOptions } from '@/areas/houses/rules/houseSearch'
import { takeChoice } from '@/components/pickers/takeChoice'
import type { GoodsItem } from '../api/records'
import { OrderSource, type OrderKind } from '../codes'
import { kinds } from '../rules/kinds'

/** An order for a tenant is found among the contracts, any other among the houses and public areas. */
export function addressSearch(kind: OrderKind, sourceType: number | undefined): Omit<HouseSearchOptions, 'addTips'> {
  const common = {
    addressOf: kind === 'universal' ? '' : kinds[kind].request,
    freeTips: '您也可以先添加工单信息，后续再进行关联操作，关联至房源上。',
  }
  if (kind !== 'distribution' && sourceType === OrderSource.tenant)
    return {
      ...common,
      useBiz: SearchPurpose.tenantWorkOrder,
      getList: searchContractHouses,
      placeholder: '请输入房源编号/房源地址/项目名称/门牌号/租客姓名/租客电话检索房源',
      emptyTips: '未在系统中检索到该租客，请核对信息是否输入有误',
    }
  return {
    ...common,
    useBiz: SearchPurpose.workOrder,
    showUser: false,
    placeholder: '请输入房源编号/房源地址/公区地址/项目名称/门牌号/租客姓名/租客电话检索房源',
    emptyTips: '未在系统中检索到该房源信息，请核对房源信息是否有误',
  }
}

/** Lets the user choose the item of a line, and writes it in. True when it is another one. */
export async function chooseGoods(line: GoodsItem): Promise<boolean> {
  const picked = await pickGoodsKind({ goodsTypeId: line.goodsId, goodsId: line.goodsSubId })
  if (!picked) return false
  const { goodsTypeId, goodsTypeName, goodsId, goodsName } = picked
  const names = { goodsId: goodsTypeId, goodsName: goodsTypeName, goodsSubName: goodsName }
  return takeChoice(line, { goodsSubId: goodsId }, names)
}
