import type { OwnerPayee, PersonDetails, Principal } from '@/areas/people/api/customers'
import type { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'

/** Somebody the company deals with: a tenant, an owner, an occupant. */
export interface Customer {
  id: string
  tenantId: string
  type: CustomerType
  name: string
  phone: string
  gender: Sex
  certificateType: CertificateKind
  certificateNo: string
  /** The contact person of an enterprise. */
  managerName: string
  managerPhone: string
  /** What else the latest contract has told of them. */
  profile?: PersonDetails &
    Principal &
    OwnerPayee & { legalPersonName?: string; customerLableList?: string[]; fileIds?: string[] }
  /** The company makes no further contracts with them. */
  isBlacklisted?: boolean
}
