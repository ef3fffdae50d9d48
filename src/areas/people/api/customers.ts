import { post, type ById, type Day, type IdName, type Page, type PageQuery, type Stamp } from '@/core/endpoint'
import type { FileRecord } from '@/core/api/files'
import type { CertificateKind, MaritalStatus, Sex } from '../codes'

export interface MemberQuery extends PageQuery {
  fuzzyKeyword: string
  useBiz?: number
}

/** What forms ask of somebody besides name, phone and certificate. */
export interface PersonDetails {
  birthday?: Day
  /** The country; only within China are `province` and `city` named. */
  nation?: string
  province?: string
  city?: string
  /** The ethnic group, by its name. */
  nationality?: string
  email?: string
  postalAddress?: string
  domicileAddress?: string
  educationId?: string
  maritalStatus?: MaritalStatus
  maritalDate?: Day
  /** The ids of their hobbies. */
  interest?: string[]
  politicalOutlook?: number
  profession?: string | number
  employer?: string
  employerAddress?: string
  businessLicenseNumber?: string
  emergencyType?: string | number
  emergencyName?: string
  emergencyPhone?: string
  paymentType?: number
  paymentNo?: string
  bank?: string
  subBank?: string
  bankAccountType?: number
}

/** Who signs for an enterprise. */
export interface Principal {
  managerName?: string
  managerPhone?: string
  principalGender?: Sex
  principalIdType?: CertificateKind
  principalIdNo?: string
}

/** Who gets an owner's money. */
export interface OwnerPayee {
  payeeName?: string
  payeePhone?: string
  payeeGender?: Sex
  payeeIdType?: CertificateKind
  payeeIdNo?: string
  payeePaymentType?: number
  payeePaymentNo?: string
  payeeBank?: string
  payeeSubBank?: string
  payeeBankAccountType?: number
}

/** What is known of a customer; the forms that take it over add what they read. */
export interface Member
  extends IdName, Principal, OwnerPayee, Omit<PersonDetails, 'birthday' | 'maritalDate' | 'interest'> {
  gender: Sex
  phone: string
  certificateType: CertificateKind
  certificateNo: string
  birthday?: Stamp
  maritalDate?: Stamp
  /** Names and ids, joined by ",". */
  customerLable?: string
  interest?: string
  fileList?: FileRecord[]
}

export type MemberAccount = Pick<PersonDetails, 'paymentType' | 'paymentNo' | 'bank' | 'subBank' | 'bankAccountType'>

export type ContactFields = Pick<PersonDetails, keyof PersonDetails & `emergency${string}`>

export interface EnterpriseMember extends IdName, MemberAccount, OwnerPayee, ContactFields {
  certificateNo: string
  legalPersonName?: string
  postalAddress?: string
  fileList?: FileRecord[]
  manageInfo?: Principal & { fileList?: FileRecord[] }
}

export const searchTenantMember = post<MemberQuery, Page<IdName & { phone: string }>>('/users/tenant_member/search')
export type PayerRow = IdName & {
  phone: string
  certificateType?: CertificateKind
  certificateNo?: string
} & MemberAccount
/** For whoever pays a bill or is paid by it. */
export const searchPayers = post<MemberQuery, PayerRow[]>('/users/tenant_member/search_user')
export const tenantMemberview = post<ById, Member>('/users/tenant_member/view')
export const searchenterpriseMember = post<MemberQuery, Page<IdName & { certificateNo: string }>>(
  '/users/enterprise_member/search',
)
export const enterpriseMemberview = post<ById, EnterpriseMember>('/users/enterprise_member/view')

export const checkBlackMember = post<{ phone?: string; idCardNo?: string }, { isBlack: number }>(
  '/users/tenant_member/check_black_member',
)
export const getMemberAccountByPhone = post<{ str: string }, MemberAccount | undefined>(
  '/users/tenant_member/get_account_by_phone',
)
/** All tags that the company gives to customers, and those of one customer. */
export const listCustomerLable = post<void, IdName[]>('/users/customer_lable/list')
export const listCustomerLableByPhone = post<{ phoneNum: string }, IdName[]>('/users/customer_lable/list_by_phone')

export interface RiskQuery extends Pick<PersonDetails, 'nationality' | 'province' | 'city'> {
  deptId: string
  gender?: Sex
  birthday: string | null
  certificateNo: string | null
}

/** What the company's rules object to, each as a text; with `sign` 1 no contract may be made. */
export type RiskFindings = Partial<
  Record<'domicileAddress' | 'birthday' | 'age' | 'gender' | 'nationality', string>
> & { sign: number }

export const riskControlRemindIntercept = post<RiskQuery, RiskFindings | undefined>(
  '/app2b/contract_pub/risk_control_remind_intercept',
)
