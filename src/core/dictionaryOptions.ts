import { listEnableDict } from './api/dictionaries'
import { isOk } from './request'

export interface DictOption {
  label: string
  value: string
}

/** A dictionary as a picker's options; none when it can't be had. */
export async function getDictOptions(pid: string, withAll = false): Promise<DictOption[]> {
  const reply = await listEnableDict({ pid })
  if (!isOk(reply)) return []
  const options = (reply.data ?? []).map(({ id, name }) => ({ label: name, value: id }))
  return withAll ? [{ label: '全部', value: '' }, ...options] : options
}
