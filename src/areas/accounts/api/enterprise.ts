import { change, get, post, type IdName, type Stamp } from '@/core/endpoint'
import type { LoginResult } from '@/core/session'
import type { FileRecord } from '@/core/api/files'
import type { CertificationStatus, CertificationType, EnterpriseStatus, JoinStatus } from '../codes'

/** An enterprise as lists of teams show it. */
export interface TeamEntry {
  tenantId: string
  tenantName: string
  logoPic: string
  auditStatus: CertificationStatus
  type: CertificationType
  status: EnterpriseStatus
  applyStatus: JoinStatus
}

/** All enterprises of the account, those it has applied to included. */
export const companyList = get<void, TeamEntry[]>('/basic/company_list')
export const switchTenant = change<{ tenantId: string; deviceId: string }, LoginResult>('/users/switch_tenant', {
  repeatable: true,
})

// Joining and creating. Accounts without an enterprise have no session: they name themselves.

export const listJoinApply = post<{ empAccountId: string }, TeamEntry[]>('/basic/isc/list_join_apply')
/** Empty when no enterprise has this number. */
export const getTenantName = post<{ tenantId: string }, string>('/basic/isc/get_tenant_name')
export const applyJoin = change<{ tenantId: string; name: string; empAccountId: string }>('/basic/isc/apply_join')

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

export const createEnterprise = change<Founding, Founded>('/cms/isc/organization/independent_create')
export const appTenantCreateLogin = post<Founded & { timestamp: Stamp }, LoginResult>(
  '/isc/emp/app_tenant_create_login',
  { fresh: true },
)

// Certification

export interface Certification {
  type: CertificationType
  /** "1" whole and shared flats, "2" whole buildings, joined by ",". */
  bizMode: string
  name: string
  cityList: IdName[]
  legalPersonName: string
  legalPersonIdCard: string
  businessLicenseNo: string
  /** 1 for a licence that also stands for organisation code and tax registration. */
  isTriple: 0 | 1
  organizationCode: string
  taxRegistrationNo: string
  businessRegisterdAddress: string
  businessLicense: string
  isAllowedOtherPlatform: string
  contactPhone: string
  id: string
  auditStatus?: CertificationStatus
}

export interface CertificationRecord extends Certification {
  picList?: FileRecord[]
}

export const getCertificationInfo = get<void, Partial<CertificationRecord>>('/basic/get_certification_info')
export const applyApprove = change<Certification & { verifyCode: string; picList: string[] }>(
  '/basic/tenant_organization/apply_approve',
)

export const getInviteAuthCode = get<void, string>('/basic/employee/get_invite_auth_code')

/** Tells that somebody of the enterprise is at work in the app. */
export const recordActiveTime = post('/basic/tenant_organization/active_time/record')

/** `status` 2: the company is certified, which a wallet needs. */
export const getCertificationStatus = get<void, { status: CertificationStatus; failReason?: string }>(
  '/basic/tenant_organization/certification_status',
)
