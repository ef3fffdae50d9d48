/*
 * Supplies the action behind each operation on an asset. Some open a screen and pass on its
 * answer; reporting a loss and deleting are settled in a dialog, whose `submit` sends the request
 * and returns false when it fails.
 */
import { ask, confirm } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { assetsDelete, assetsLost, type Asset } from '../api'
import { isPieceCount, type AssetOperation } from '../rules/moving'

async function reportLoss({ id, goodsName, quantity }: Asset): Promise<boolean> {
  async function submit(typed: string) {
    // With a `quantity` of 5, "6" is refused here and no request goes out.
    const isValid = isPieceCount(typed) && Number(typed) <= quantity
    if (!isValid) toast('请输入正确的数量')
    if (!isValid || !(await okReply(assetsLost({ id, quantity: Number(typed) })))) return false
    toast('操作成功')
    return true
  }
  const input = { type: 'digit', placeholder: '请输入丢失数量', required: '请输入丢失数量' } as const
  // `!!` turns a dialog that ends without a result into false, so it counts as no change.
  return !!(await ask({ title: '登记丢失', tips: `${goodsName}现有${quantity}件`, input, danger: '登记丢失', submit }))
}

const remove = ({ id }: Asset) =>
  confirm({
    title: '确定删除该物品吗？',
    tips: '删除后将不可恢复',
    danger: '删除',
    async submit() {
      if (!(await okReply(assetsDelete({ id })))) return false
      toast('删除成功')
      return true
    },
  })

/** Each answers true when the record was changed. */
export const assetActions: Record<
  AssetOperation,
  (asset: Asset, fullAddress?: string) => Promise<boolean | undefined>
> = {
  deploy: (asset, fullAddress) => open('pages/houseSubcontract/assets/deployment', { fullAddress }, asset),
  scrap: (asset, fullAddress) => open('pages/houseSubcontract/assets/scrapped', { fullAddress }, asset),
  // The query's `goodsId` carries the `id` of the asset record, not the asset's own `goodsId`
  // field.
  edit: ({ id }) => open('pages/houseSubcontract/assets/editItem', { goodsId: id }),
  check: ({ id }) => open('pages/houseSubcontract/assets/editItem', { goodsId: id, isChecked: 1 }),
  lose: reportLoss,
  delete: remove,
}
