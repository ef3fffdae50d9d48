import { fetchEmployeeInfo } from '../api/account'
import { getDevice } from '@/platform/device'
import { isOk } from '@/core/request'
import { session, type Employee } from '@/core/session'
import { applyCompanyColor } from '@/core/theme'

/** Asks who works where, keeps the answer as `session.employee` and puts on the company's colour; undefined when it didn't come. */
export async function loadEmployee(): Promise<Employee | undefined> {
  const asked = session.number()
  const { deviceId } = await getDevice()
  const reply = await fetchEmployeeInfo({ deviceId }).catch(() => undefined)
  if (!isOk(reply) || !reply?.data || asked !== session.number()) return undefined
  session.setEmployee(reply.data)
  applyCompanyColor(reply.data.apartmentColor)
  return reply.data
}
