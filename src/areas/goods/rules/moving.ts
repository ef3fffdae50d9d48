import type { HeldMarks } from '@/core/marks'
import { buildMenu, type MenuEntry } from '@/core/menu'
import type { AssetDestination } from '../api'
import { GoodsLocation } from '../codes'

/** A destination while it is being filled in: its number is as it was typed. */
export interface DeploymentLine extends Omit<AssetDestination, 'quantity'> {
  quantity: string
}

export const isPieceCount = (typed: string) => /^\+?[1-9]\d*$/.test(typed)

/** What is wrong with the lines, the last one first. Another line can only be added while pieces are left over. */
export function deploymentProblems(lines: readonly DeploymentLine[], held: number, purpose: 'add' | 'submit') {
  let total = 0
  const problems = lines.flatMap(({ locationType, houseId, warehouseId, quantity }, index) => {
    const at = (row: 'place' | 'quantity', message: string) => [{ field: `lines.${index}.${row}` as const, message }]
    if (!(locationType === GoodsLocation.house ? houseId : warehouseId)) return at('place', '请先输入调配地址')
    if (!quantity) return at('quantity', '请先输入调配数量')
    if (!isPieceCount(quantity)) return at('quantity', '请输入正确的数量')
    total += Number(quantity)
    if (purpose === 'add') return total >= held ? at('quantity', '调配数量已达到最大值') : []
    return total > held ? at('quantity', `调配数量不能超过${held}`) : []
  })
  return problems.toReversed()
}

export type AssetOperation = 'deploy' | 'check' | 'edit' | 'scrap' | 'lose' | 'delete'

const entering = ['mk_assets_management_tjwp'] as const
const moving = ['mk_assets_management_dp'] as const

const entries: readonly MenuEntry<void, AssetOperation>[] = [
  { type: 'deploy', name: '调配', icon: 'arrow-left-right', sort: 1, marks: moving },
  { type: 'check', name: '核对', icon: 'clipboard-check', sort: 2, marks: entering },
  { type: 'edit', name: '编辑', icon: 'pencil', sort: 3, marks: entering },
  { type: 'scrap', name: '报废', icon: 'archive-x', sort: 4, marks: moving },
  { type: 'lose', name: '丢失', icon: 'search-x', sort: 5, marks: moving },
  { type: 'delete', name: '删除', icon: 'trash-2', sort: 6, marks: entering },
]

/** How a record stands rules out nothing: of its states only that of a new one is known. */
export const assetOperations = (marks: HeldMarks) => buildMenu(entries, undefined, marks)
