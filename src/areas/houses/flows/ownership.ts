import { checkDataPermission } from '@/core/api/staff'
import { isCentralized } from '../rules/identity'

interface KeptHouse {
  houseType: number
  maintainerId: string
  deptId: string
}

/**
 * Whether the house is the person's to change. Rejects where the connection is lost, for that is no refusal; a service
 * that doesn't tell has granted nothing.
 */
export async function isTheirs({ maintainerId, deptId, ...house }: KeptHouse): Promise<boolean> {
  const resMark = isCentralized(house) ? 'mk_house_centralized' : 'mk_house_decentralized'
  const reply = await checkDataPermission({ resMark, resEmpId: maintainerId, resDeptId: deptId }, { silent: true })
  return reply.data === 1
}
