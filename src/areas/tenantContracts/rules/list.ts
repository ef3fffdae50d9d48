import { addDays, withDayOfMonth } from '@/areas/billPlan/rules/dates'
import type { StateLook, StateTone } from '@/core/codes'
import type { ContractCounts, ContractCriteria, ContractRow } from '../api/list'
import { QuitSync, TenantStatus, openQuits, tenantStates } from '../codes'

/** One way to narrow the list by state. `value` is what the status filter holds for it. */
export interface StateChoice {
  value: number
  label: string
  count: keyof ContractCounts
  tone: StateTone
  criteria: ContractCriteria
}

const { toSign, quit } = TenantStatus
/** In the status filter: quit, and not yet settled. */
export const UNSETTLED = 9
const plain = (status: TenantStatus, count: StateChoice['count'], label = tenantStates[status].text): StateChoice => ({
  value: status,
  label,
  count,
  tone: tenantStates[status].tone,
  criteria: { status },
})
/** Among the quits. */
const open = (
  value: number,
  count: StateChoice['count'],
  { text: label, tone }: StateLook,
  criteria: ContractCriteria,
): StateChoice => ({ value, label, count, tone, criteria: { status: quit, ...criteria } })

/** `checksFaces`: the edition in which tenants verify their face before they sign. */
export const stateChoices = (checksFaces: boolean): StateChoice[] => [
  {
    ...plain(toSign, 'toBeSignQuantity'),
    criteria: { status: toSign, ...(checksFaces && { authFlag: 1 }) },
  },
  ...(checksFaces
    ? [{ ...plain(toSign, 'waitAuthQuantity', '待认证'), value: 12, criteria: { status: toSign, authFlag: 0 } }]
    : []),
  plain(TenantStatus.let, 'inRentQuantity'),
  plain(TenantStatus.movingIn, 'moveInQuantity'),
  plain(TenantStatus.movingOut, 'moveOutQuantity'),
  plain(TenantStatus.expired, 'expiredQuantity', '到期未退'),
  plain(quit, 'cancelQuantity', '已退租'),
  open(UNSETTLED, 'unsettlementQuantity', openQuits.unsettled, { isSettlement: 0 }),
  open(10, 'breakSyncTenantQuantity', openQuits.unconfirmed, { breakIsSyncTenant: QuitSync.awaited }),
  open(11, 'withdrawSyncTenantQuantity', openQuits.withdrawn, { breakIsSyncTenant: QuitSync.withdrawn }),
  plain(TenantStatus.void, 'obsoletedQuantity'),
]

/** The other states are among these three. */
export const countOfAll = ({
  toBeSignQuantity = 0,
  inRentQuantity = 0,
  cancelQuantity = 0,
}: Partial<ContractCounts>): number => toBeSignQuantity + inRentQuantity + cancelQuantity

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
    // A gateway may take what is empty by the letter, and find nothing.
    quiteAuditStatus: chosen.quiteAuditStatus || null,
    roomTypeIdList: chosen.roomTypeIdList?.length ? chosen.roomTypeIdList : null,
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

/** What the list can be opened with. `quiteDate` and `signTime`: 1 last month, 2 this month, 3 today. */
export type ContractListQuery = {
  /** A state, as the status filter holds it. */
  type?: number
  toBeSignType?: number
  /** A position among the kinds of quit, from 1. */
  terminateTypeList?: number
  quiteDate?: number
  signTime?: number
  /** From the performance card: `status` is a kind of signing (none for all), or 99 for the quits, between the two days. */
  sourceCode?: 'RENTER_CONTRACT_PERFORMANCE'
  status?: number
  timeType?: string
  beginTime?: string
  endTime?: string
}

export const QUITS = 99

/** The criteria that the list opens with. */
export function openingCriteria(
  query: Partial<Record<keyof ContractListQuery, unknown>>,
  today: string,
): ContractCriteria {
  const monthOf = (day: string) => [withDayOfMonth(day, 1), withDayOfMonth(day, 31)]
  const spans = [monthOf(addDays(withDayOfMonth(today, 1), -1)), monthOf(today), [today, today]]
  const between = (field: 'signTime' | 'quiteDate', span?: unknown[]) =>
    span && { [`${field}Start`]: span[0], [`${field}End`]: span[1] }
  const kind = quitKinds[Number(query.terminateTypeList) - 1]
  if (query.sourceCode === 'RENTER_CONTRACT_PERFORMANCE') {
    const span = query.beginTime ? [query.beginTime, query.endTime] : undefined
    return Number(query.status) === QUITS
      ? { terminateTypeList: kind ? [kind.value] : [3, 4], ...between('quiteDate', span) }
      : { signTypeList: query.status ? [Number(query.status)] : undefined, ...between('signTime', span) }
  }
  return {
    status: Number(query.type) || undefined,
    toBeSignType: Number(query.toBeSignType) || undefined,
    terminateTypeList: kind && [kind.value],
    ...between('signTime', spans[Number(query.signTime) - 1]),
    ...between('quiteDate', spans[Number(query.quiteDate) - 1]),
  }
}
