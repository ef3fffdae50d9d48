import type { CustomerType } from '@/areas/people/codes'

/** Somebody the company deals with: a tenant, an owner, an occupant. */
export interface Customer {
  id: string
  tenantId: string
  type: CustomerType
  name: string
  phone: string
  gender: 1 | 2
  certificateType: number
  certificateNo: string
  /** The contact person of an enterprise. */
  managerName: string
  managerPhone: string
}
