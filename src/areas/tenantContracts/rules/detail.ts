import { HouseType } from '@/areas/houses/codes'
import type { StateLook } from '@/core/codes'
import { formatDate } from '@/core/date'
import type { HeldMarks, Mark } from '@/core/marks'
import type { Fen } from '@/core/money'
import type { Companion, ContractRecord } from '../api/record'
import { ContractModel, ResidentStatus } from '../codes'

// What a contract's detail works out from its record.

export type DetailTab =
  'contract' | 'bill' | 'property' | 'devices' | 'tenent' | 'records' | 'rooms' | 'checkIns' | 'approvals' | 'rules'

/** The rights that show a tab. */
export const tabMarks = {
  bill: ['mk_fin_bill', 'mk_fin_bill_detail', 'mk_fin_bill_flow'],
  tenent: ['mk_contract_tenant_ckgrxx'],
} satisfies Partial<Record<DetailTab, Mark[]>>

export function detailTabs(
  contract: { modelType: number; auditInstanceId?: string; auditBreakInstanceId?: string },
  marks: HeldMarks,
): { id: DetailTab; name: string }[] {
  const holds = (...wanted: Mark[]) => wanted.some(mark => marks.has(mark))
  const isFramework = contract.modelType === ContractModel.framework
  const hasSeveral = contract.modelType === ContractModel.severalHouses
  const tabs: [DetailTab, string, unknown][] = [
    ['contract', '合同详情', true],
    ['bill', '账单信息', holds(...tabMarks.bill)],
    ['property', '物业交割', !isFramework],
    ['devices', '智能设备', holds('mk_smartDevices')],
    ['tenent', '租客信息', holds(...tabMarks.tenent)],
    ['records', '合同记录', true],
    ['rooms', '房间管理', hasSeveral],
    ['checkIns', '入住管理', isFramework || (hasSeveral && holds('mk_house_chec_in_ck'))],
    ['approvals', '审批记录', contract.auditInstanceId || contract.auditBreakInstanceId],
    ['rules', '合同配置', true],
  ]
  return tabs.filter(([, , isShown]) => isShown).map(([id, name]) => ({ id, name }))
}

/** A view for approval may name its house only as the one to open. */
export const hasHouse = ({
  houseId,
  jumpHouseId,
  houseIdList,
}: Pick<ContractRecord, 'houseId' | 'jumpHouseId' | 'houseIdList'>): boolean =>
  Boolean(houseId || jumpHouseId || houseIdList.length)

/** Its house has no shared part: a centralized room that is let whole is a house of its own too. */
export const isLetWhole = ({
  houseType,
  houseId,
  housePid,
}: Pick<ContractRecord, 'houseType' | 'houseId' | 'housePid'>): boolean =>
  houseType === HouseType.whole || (!!houseId && houseId === housePid)

/** Under a framework contract it tells how the rent stands to what the house is offered for. */
export function discountText(
  { frameworkId, price, discount }: { frameworkId?: string; price: Fen; discount?: string | number },
  offeredFor: Fen | undefined,
): string {
  if (!frameworkId) return discount ? `${discount}折` : '无折扣'
  if (!offeredFor || offeredFor === price) return '无折扣'
  return `${price < offeredFor ? '下调' : '上浮'}${(Math.abs(1 - price / offeredFor) * 100).toFixed(1)}%`
}

export const stayStates = {
  awaited: { text: '待入住', tone: 'due' },
  living: { text: '入住中', tone: 'let' },
  left: { text: '已退房', tone: 'overdue' },
} satisfies Record<string, StateLook>

export const hasMovedOut = ({ checkInStatus }: Companion): boolean => checkInStatus === ResidentStatus.left

/** A co-resident lives there until they move out, or the contract is quit. */
export function stayOf(
  person: Companion,
  contract: { beginTime: number; quiteDate?: number },
  today: string,
): keyof typeof stayStates {
  const last = (hasMovedOut(person) && (person.endTime || today)) || formatDate(contract.quiteDate)
  if (last && last <= today) return 'left'
  const { beginTime, checkInStatus } = person
  const isAwaited = checkInStatus
    ? checkInStatus === ResidentStatus.awaited
    : (beginTime || formatDate(contract.beginTime)) > today
  return isAwaited ? 'awaited' : 'living'
}
