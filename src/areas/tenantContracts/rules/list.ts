import type { StateTone } from '@/core/codes'
import type { ContractCounts, ContractCriteria, ContractRow } from '../api/list'
import { QuitSync, TenantStatus } from '../codes'

/** One way to narrow the list by state. `value` is what the status filter holds for it. */
export interface StateChoice {
  value: number
  label: string
  count: keyof ContractCounts
  tone: StateTone
  criteria: ContractCriteria
}

const { toSign, quit } = TenantStatus
const plain = (status: number, label: string, count: StateChoice['count'], tone: StateTone): StateChoice => ({
  value: status,
  label,
  count,
  tone,
  criteria: { status },
})

/** `checksFaces`: the edition in which tenants verify their face before they sign. */
export const stateChoices = (checksFaces: boolean): StateChoice[] => [
  {
    ...plain(toSign, '待签字', 'toBeSignQuantity', 'due'),
    criteria: { status: toSign, ...(checksFaces && { authFlag: 1 }) },
  },
  ...(checksFaces
    ? [{ ...plain(12, '待认证', 'waitAuthQuantity', 'due'), criteria: { status: toSign, authFlag: 0 } }]
    : []),
  plain(TenantStatus.let, '在租中', 'inRentQuantity', 'let'),
  plain(TenantStatus.movingIn, '即将搬入', 'moveInQuantity', 'let'),
  plain(TenantStatus.movingOut, '即将搬出', 'moveOutQuantity', 'due'),
  plain(TenantStatus.expired, '到期未退', 'expiredQuantity', 'overdue'),
  plain(quit, '已退租', 'cancelQuantity', 'off'),
  { ...plain(9, '退租待结账', 'unsettlementQuantity', 'off'), criteria: { status: quit, isSettlement: 0 } },
  {
    ...plain(10, '退租待确认', 'breakSyncTenantQuantity', 'off'),
    criteria: { status: quit, breakIsSyncTenant: QuitSync.awaited },
  },
  {
    ...plain(11, '退租已撤回', 'withdrawSyncTenantQuantity', 'off'),
    criteria: { status: quit, breakIsSyncTenant: QuitSync.withdrawn },
  },
  plain(TenantStatus.void, '已作废', 'obsoletedQuantity', 'off'),
]

export const countOfAll = (counts: ContractCounts): number =>
  counts.toBeSignQuantity + (counts.waitAuthQuantity ?? 0) + counts.inRentQuantity + counts.cancelQuantity

/** The kinds of quit that the filter offers, and what each is on the wire. */
export const quitKinds = [
  { value: 3, label: '正常退', types: [1], bizTypes: [] },
  { value: 4, label: '违约退', types: [2], bizTypes: [] },
  { value: 1, label: '换房退', types: [], bizTypes: [1] },
  { value: 2, label: '续签退', types: [], bizTypes: [2] },
  { value: 5, label: '转租退', types: [3], bizTypes: [3] },
]

/** The request for what the filters hold. */
export function toListQuery(chosen: ContractCriteria, choices: readonly StateChoice[]): ContractCriteria {
  const kinds = (chosen.terminateTypeList ?? []).flatMap(
    value => quitKinds.find(kind => kind.value === Number(value)) ?? [],
  )
  return {
    ...chosen,
    ...choices.find(({ value }) => value === Number(chosen.status))?.criteria,
    terminateTypeList: kinds.length ? kinds.flatMap(({ types }) => types) : null,
    terminateBizTypeList: kinds.length ? kinds.flatMap(({ bizTypes }) => bizTypes) : null,
  }
}

/** What is still open about a contract's quit. */
export function quitTips({
  status,
  isSettlement,
  breakIsSyncTenant,
  auditBreakInstanceId,
  isPartBreak,
}: ContractRow): string[] {
  const isQuit = status === quit || status === TenantStatus.breached
  return [
    isQuit && isSettlement === 0 && !auditBreakInstanceId && '待结账',
    isQuit && isSettlement !== 0 && breakIsSyncTenant === QuitSync.awaited && '待确认',
    isPartBreak === 1 && '部分退租',
  ].filter(tip => tip !== false)
}
