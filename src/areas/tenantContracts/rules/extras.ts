import { CustomerType } from '@/areas/people/codes'
import { formatDay } from '@/core/date'

/** When the accounts of the house's smart devices open: on that day, if it is still to come. */
export const accountOpenText = (day: string | undefined, today: string, step = '合同保存'): string =>
  day && day > today
    ? `注：智能设备将在${formatDay(day)}凌晨0点自动开户并抄表/清零，开始计费`
    : `注：${step}成功后智能设备将立即开户并抄表/清零，开始计费`

/** Why the contract can't be a Tmall trade; empty when it can. */
export function tmallRefusal({
  signer,
  periodMonth,
}: {
  signer: { customerType: number }
  periodMonth: number
}): string {
  if (signer.customerType === CustomerType.enterprise) return '天猫交易仅支持:个人签署'
  return [1, 2, 3, 6, 12].includes(periodMonth)
    ? ''
    : '天猫交易仅支持：付1、付2、付3、付6、付12；请调整好付款方式后，再使用'
}
