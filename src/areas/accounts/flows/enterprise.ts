import { switchTenant } from '../api/enterprise'
import { getDevice } from '@/platform/device'
import { loadEmployee } from './employee'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { isOk } from '@/core/request'
import { session } from '@/core/session'

/**
 * Moves the session to another enterprise of the account. Rights, employee and colour
 * change in every open screen; screens that hold records hear `switchEnterprises`.
 * False, and the user knows why, when the back end refuses.
 */
export async function switchEnterprise(tenantId: string): Promise<boolean> {
  const { deviceId } = await getDevice()
  const reply = await switchTenant({ tenantId, deviceId }).catch(() => undefined)
  if (!isOk(reply) || !reply?.data || !session.adopt(reply.data)) return false
  const employee = (await loadEmployee()) ?? (await loadEmployee())
  emitEvent('switchEnterprises')
  toast(employee ? '切换成功' : '已切换企业，但员工信息加载失败，请稍后重试')
  return true
}
