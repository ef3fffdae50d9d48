import { CustomerType } from '@/areas/people/codes'

/** What the back end says of a house's places in the present check-in period. */
export interface OccupancyLimit {
  /** The most people; nothing or 0 for no limit. */
  userLimit?: number
  /** Places left; none where it is missing. */
  userSurplus?: number
  /** People who leave in the same period. */
  breakUserTotal?: number
  /** 0 while the limit applies. */
  value: number
}

export interface Newcomers {
  /** False switches the test off. */
  peopleStatus?: boolean
  /** How many are added. */
  togetherList?: number
  /** A person takes a place too, an enterprise doesn't. */
  customerType?: number
  /** Occupants are added to those who live there. */
  isAdd?: boolean
}

export function isOccupancyExceeded(
  limit: OccupancyLimit | undefined,
  { peopleStatus = true, togetherList = 0, customerType = CustomerType.person, isAdd = true }: Newcomers,
): boolean {
  if (!limit?.userLimit || limit.value !== 0 || !peopleStatus) return false
  const { userLimit, userSurplus = 0, breakUserTotal = 0 } = limit
  if (userLimit === 1 && breakUserTotal === 0)
    return customerType === CustomerType.person ? userSurplus <= 1 : togetherList > 1
  const newcomers = togetherList - breakUserTotal
  const allowance = customerType === CustomerType.person ? userLimit - 1 : userLimit
  if (newcomers > allowance && (!isAdd || userLimit === userSurplus)) return true
  return isAdd && (newcomers > userSurplus || userSurplus === 0)
}
