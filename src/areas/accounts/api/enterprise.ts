import { apiChange, apiGet, apiPost } from '@/core/request'
import type { LoginResult } from '@/core/session'
import type { FileRecord, IdName } from '@/core/api/common'

/** An enterprise as lists of teams show it. */
export interface TeamEntry {
  tenantId: string
  tenantName: string
  logoPic: string
  /** A `CertificationStatus`. */
  auditStatus: number
  /** A `CertificationType`. */
  type: number
  /** An `EnterpriseStatus`. */
  status: number
  /** A `JoinStatus`. */
  applyStatus: number
}

/** All enterprises of the account, those it has applied to included. */
export const companyList = () => apiGet<TeamEntry[]>('/basic/company_list')
export const switchTenant = (body: { tenantId: string; deviceId: string }) =>
  apiChange<LoginResult>('/users/switch_tenant', body)

// Joining and creating. Accounts without an enterprise have no session: they name themselves.

export const listJoinApply = (empAccountId: string) =>
  apiPost<TeamEntry[]>('/basic/isc/list_join_apply', { empAccountId })
/** Empty when no enterprise has this number. */
export const getTenantName = (tenantId: string) => apiPost<string>('/basic/isc/get_tenant_name', { tenantId })
export const applyJoin = (body: { tenantId: string; name: string; empAccountId: string }) =>
  apiChange('/basic/isc/apply_join', body)

export interface Founding {
  apartmentName: string
  name: string
  adminName: string
  cityList: { cityId: string; cityName: string }[]
  empAccountId: string
  inviteCode: string
}

/** What names a new enterprise and its founder, for the sign-in right after it. */
export interface Founded {
  empAccountId: string
  tenantId: string
}

export const createEnterprise = (founding: Founding) =>
  apiChange<Founded>('/cms/isc/organization/independent_create', founding)
export const appTenantCreateLogin = (founded: Founded) =>
  apiPost<LoginResult>('/isc/emp/app_tenant_create_login', { ...founded, timestamp: Date.now() }, { fresh: true })

// Certification

export interface Certification {
  /** A `CertificationType`. */
  type: number
  /** "1" whole and shared flats, "2" whole buildings, joined by ",". */
  bizMode: string
  name: string
  cityList: IdName[]
  legalPersonName: string
  legalPersonIdCard: string
  businessLicenseNo: string
  /** 1 for a licence that also stands for organisation code and tax registration. */
  isTriple: number
  organizationCode: string
  taxRegistrationNo: string
  businessRegisterdAddress: string
  businessLicense: string
  isAllowedOtherPlatform: string
  contactPhone: string
  id: string
}

export interface CertificationRecord extends Certification {
  /** A `CertificationStatus`. */
  auditStatus?: number
  picList?: FileRecord[]
}

export const getCertificationInfo = () => apiGet<Partial<CertificationRecord>>('/basic/get_certification_info')
export const applyApprove = (application: Certification & { verifyCode: string; picList: string[] }) =>
  apiChange('/basic/tenant_organization/apply_approve', application)

export const getInviteAuthCode = () => apiGet<string>('/basic/employee/get_invite_auth_code')

/** Tells that somebody of the enterprise is at work in the app. */
export const recordActiveTime = () => apiPost('/basic/tenant_organization/active_time/record')
