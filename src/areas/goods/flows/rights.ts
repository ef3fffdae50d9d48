import { toast } from '@/core/feedback'
import { hasMark } from '@/core/session'

export const mayAddGoods = () => hasMark('mk_assets_management_tjwp')
export const mayMoveGoods = () => hasMark('mk_assets_management_dp')

/** Whether the person may put goods into a house in either way; if not, they are told so. */
export function checkGoodsRight(): boolean {
  if (mayAddGoods() || mayMoveGoods()) return true
  toast('您没有物品添加和调配权限，请联系管理员设置')
  return false
}
