import { RoomStatus, roomStates } from '@/areas/houses/codes'
import { houseChangeStatus } from '@/areas/houses/api/houses'
import type { HouseView } from '@/areas/houses/api/view'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { formatPeriod } from '@/core/date'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'

/** Somebody who lives there without a contract decides the state themselves. */
export const canChangeStatus = ({ status }: { status: RoomStatus }) => status !== RoomStatus.livedIn

/** Suggests adding or ending a contract, which changes the state by itself. */
function betterWay({ status, renterContractInfo: contract }: HouseView) {
  if (status !== RoomStatus.let) {
    const text = hasMark('mk_contract_tenant_tjdfyht') && status !== RoomStatus.closed ? '去添加租客合同' : undefined
    return { tips: text && '你还可以通过添加租客合同来变更该房源状态', text, operation: 'signContract' as const }
  }
  if (!contract) return {}
  const { renterName, renterPhone, beginTime, endTime } = contract
  const period = formatPeriod(beginTime, endTime, { separator: ' ~ ' })
  return {
    tips: `该房源还有「${renterName}/${renterPhone}/${period}」的租客合同未退租`,
    text: hasMark(['mk_contract_tenant_tzbjz', 'mk_contract_tenant_xtzhxjz']) ? '去退租' : undefined,
    operation: 'quit' as const,
  }
}

/** Sets by hand how a room stands, or names the operation that the user would rather begin. */
export async function changeStatus(house: HouseView): Promise<'changed' | 'signContract' | 'quit' | undefined> {
  const { tips, text, operation } = betterWay(house)
  const status = await chooseRecord({
    title: '请选择需要变更的状态',
    tips,
    confirmText: '确定',
    otherwise: text,
    choices: [RoomStatus.vacant, RoomStatus.let, RoomStatus.configuring]
      .filter(value => value !== house.status)
      .map(value => ({ value, title: roomStates[value].text })),
  })
  if (status === null) return operation
  if (status === undefined || !(await okReply(houseChangeStatus({ id: house.id, status })))) return undefined
  toast('修改成功')
  return 'changed'
}
