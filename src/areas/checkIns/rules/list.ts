import { QuitType } from '@/areas/endings/codes'
import { CheckInStatus } from '../codes'

/** What figures on other screens open the list with. */
export type CheckInListQuery = {
  status?: number
  terminateType?: number
  timeKey?: 'beginTime' | 'endTime' | 'actualEndTime'
  timeType?: number | string
  beginTime?: string
  endTime?: string
}

export function openingCriteria(query: Partial<Record<keyof CheckInListQuery, string | number>>) {
  const { timeKey, timeType, beginTime, endTime } = query
  const among = (value: unknown, ...offered: number[]) => offered.find(one => one === Number(value))
  return {
    status: among(query.status, CheckInStatus.checkedIn, CheckInStatus.checkedOut),
    terminateType: among(query.terminateType, QuitType.normal, QuitType.breach),
    ...(timeType &&
      (timeKey === 'beginTime' || timeKey === 'endTime' || timeKey === 'actualEndTime') && {
        [`${timeKey}Begin`]: beginTime,
        [`${timeKey}End`]: endTime,
      }),
  }
}
