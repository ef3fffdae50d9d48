// What a contract's rule says of its account for water and electricity.
import { sumOf } from '@/areas/bills/rules/amounts'
import type { MeterKind } from '@/areas/meters/codes'
import { rulesOf, TOTAL_ACCOUNT } from '@/areas/tenantContracts/rules/autoRules'
import { midnightOf, dateParts } from '@/core/date'
import { formatYuan, type Fen } from '@/core/money'
import type { Store } from '../../store'
import { contactOf, customerOf } from '../people/customers'
import type { TenantContract } from './model'

const SMS = 1

const fields = {
  electric: {
    name: '电费',
    notice: 'elecNoticeQuota',
    cut: 'elecPowerOffQuota',
    month: 'monthElecUseAllow',
    own: 'elecAllow',
  },
  water: {
    name: '水费',
    notice: 'waterNoticeQuota',
    cut: 'waterPowerOffQuota',
    month: 'monthWaterUseAllow',
    own: 'waterAllow',
  },
} as const

const settingsOf = ({ decisions = [] }: TenantContract) =>
  rulesOf(decisions, true).find(({ mark }) => mark === TOTAL_ACCOUNT)!.settings

/** The account, unless it has been switched off. What is left in it then can only be cleared. */
export const runningAccount = (store: Store, { id, decisions }: TenantContract) =>
  decisions?.some(({ mark, onOff }) => mark === TOTAL_ACCOUNT && !onOff) ? undefined : store.contractAccounts.get(id)

/** How much a room may still draw in the month of `time`. */
export function allowanceLeft(
  store: Store,
  contract: TenantContract,
  kind: MeterKind,
  roomId: string,
  time: number,
): Fen {
  const settings = settingsOf(contract)
  const own = settings.enableSpecialConfig
    ? settings.specialConfig?.find(({ houseId }) => houseId === roomId)
    : undefined
  const allowance = own?.[fields[kind].own] ?? settings[fields[kind].month] ?? Infinity
  const { year, month } = dateParts(time)
  const since = midnightOf(year, month, 1)
  const drawn = store.accountFlows
    .by('contract', contract.id)
    .filter(
      flow => flow.type === 'consumption' && flow.kind === kind && flow.roomId === roomId && flow.createTime >= since,
    )
  return allowance - sumOf(drawn, flow => flow.amount)
}

/** Tells the tenant once, when what was `drawn` has brought the balance under the one to be reminded at. */
export function warnOfBalance(store: Store, contract: TenantContract, kind: MeterKind, drawn: Fen): void {
  const { name, notice } = fields[kind]
  const { noticeMethod, [notice]: quota } = settingsOf(contract)
  const balance = store.contractAccounts.get(contract.id)![kind]
  if (noticeMethod !== SMS || !quota || balance >= quota || balance + drawn < quota) return
  const text = `您的${name}总账户余额为${formatYuan(balance)}，请及时充值`
  store.send({ to: contactOf(customerOf(store, contract)).phone, text })
}

/** Whether the balance is so low that the rule cuts the meters off. */
export function isExhausted(store: Store, contract: TenantContract, kind: MeterKind): boolean {
  const [account, settings] = [runningAccount(store, contract), settingsOf(contract)]
  return !!account && !!settings.autoPowerOff && account[kind] <= (settings[fields[kind].cut] ?? 0)
}
