import { switchTenant } from '../api/enterprise'
import { getDevice } from '@/platform/device'
import { loadEmployee } from './employee'
import { toast } from '@/core/feedback'
import { restartBelow, topScreen } from '@/core/navigation'
import { isOk } from '@/core/request'
import { session } from '@/core/session'

/**
 * Moves the session to another enterprise of the account. Of the open screens only the one that asked for it stays,
 * over a new home: whatever the others hold belongs to the former enterprise.
 * False, and the user knows why, when the back end refuses.
 */
export async function switchEnterprise(tenantId: string): Promise<boolean> {
  const asking = topScreen.value
  const { deviceId } = await getDevice()
  const reply = await switchTenant({ tenantId, deviceId }).catch(() => undefined)
  if (!isOk(reply) || !reply?.data || !session.adopt(reply.data)) return false
  restartBelow(asking)
  const employee = (await loadEmployee()) ?? (await loadEmployee())
  toast(employee ? '切换成功' : '已切换企业，但员工信息加载失败，请稍后重试')
  return true
}
