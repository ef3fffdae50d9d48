import { all, custom, days } from '@/components/filter/quickOptions'
import type { Criteria, OptionFilter } from '@/components/filter/types'
import { endOfDay, startOfDay } from '@/core/date'

export const periodFilter = (title: string): OptionFilter => ({
  key: ['beginTime', 'endTime'],
  title,
  list: [all, days('今天', 0), days('近7天', -6, 0), days('近30天', -29, 0), custom],
})

/** The records of a gate are asked for by time stamps. */
export const withStamps = ({ beginTime, endTime, ...criteria }: Criteria) => ({
  ...criteria,
  beginTime: startOfDay(beginTime as string),
  endTime: endOfDay(endTime as string),
})
