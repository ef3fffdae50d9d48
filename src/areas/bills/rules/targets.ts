import type { DateValue } from '@/core/date'

/** Whom or what a new bill is made out to: a house, a contract, a check-in or a project. */
export interface BillTarget {
  /** Missing where the user has only typed an address or a name. */
  bizId?: string
  houseId?: string
  housePid?: string
  houseAlias?: string
  fullAddress?: string
  name?: string
  phone?: string
  /** Whoever acts for an enterprise, which has no `phone` of its own. */
  managerPhone?: string
  /** Where the money goes to somebody else. */
  payeeName?: string
  payeePhone?: string
  beginTime?: DateValue
  endTime?: DateValue
  deptId?: string
  deptName?: string
  maintainerId?: string
  maintainerName?: string
  /** False for somebody who has checked in without a contract. */
  rentContract?: boolean
}
