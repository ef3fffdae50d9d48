/*
 * Supplies the choices of the goods forms: brands, warehouses and rooms as computed lists, and the
 * kind of goods as a lookup or a picker. The lists share one wrapper that takes the data out of
 * the reply. Both ways to a kind load the category groups through one helper and answer the ids
 * and names of the category and the kind together.
 */
import { computed } from 'vue'
import { getRoomNameListById } from '@/areas/houses/api/houses'
import { lazy } from '@/components/common/lazy'
import { useAnswer } from '@/components/form/useLookup'
import { loadGoods } from '@/components/filter/records'
import { openChooser } from '@/components/pickers/pick'
import { listEnableDict } from '@/core/api/dictionaries'
import { dictionary } from '@/core/dictionaries'
import type { Envelope, IdName } from '@/core/endpoint'
import type { CallOptions } from '@/core/request'
import { warehouseList } from '../api'
import { withSharedPart, type GoodsKind } from '../rules/forms'
import type { GoodsTarget } from '../screens'

const GoodsKindTree = lazy(() => import('../components/GoodsKindTree.vue'))

/** Empty until the answer has come; of a failure the user has been told. */
function useOptions(ask: (options: CallOptions) => Promise<Envelope<IdName[]>> | undefined) {
  const reply = useAnswer(ask)
  return computed(() => reply.value?.data ?? [])
}

export const askBrands = (options?: CallOptions) => listEnableDict({ pid: dictionary.goodsBrand }, options)
export const useBrands = () => useOptions(askBrands)
export const useWarehouses = () => useOptions(options => warehouseList(undefined, options))

/** The places to choose from: only a shared house has several. */
export function useRooms({ goto, houseId = '' }: Pick<GoodsTarget, 'goto' | 'houseId'>) {
  // Both values are read once, at the call, so a component has to call this again for another
  // house. Any other `goto`, or an empty house id, yields undefined in place of a request.
  const rooms = useOptions(options =>
    goto === 'shareDetail' && houseId ? getRoomNameListById({ houseId }, options) : undefined,
  )
  return computed(() => withSharedPart(rooms.value, houseId))
}

/**
 * A failed load counts as no groups, so `findKind` answers undefined and `pickGoodsKind` opens no
 * chooser.
 */
const askGroups = () => loadGoods().catch(() => [])

export async function findKind(goodsTypeId?: string, goodsId?: string): Promise<GoodsKind | undefined> {
  // Without a `goodsId` nothing is loaded. The kind is then sought inside the category of
  // `goodsTypeId` alone, so a kind listed under another category isn't found.
  const group = goodsId ? (await askGroups()).find(({ id }) => id === goodsTypeId) : undefined
  const kind = group?.childList.find(({ id }) => id === goodsId)
  return group && kind && { goodsTypeId: group.id, goodsTypeName: group.name, goodsId: kind.id, goodsName: kind.name }
}

/** One kind of goods, found by its category. */
export async function pickGoodsKind(picked?: Partial<GoodsKind>): Promise<GoodsKind | undefined> {
  const groups = await askGroups()
  return groups.length ? openChooser<GoodsKind>('选择物品', GoodsKindTree, { groups, picked }) : undefined
}
