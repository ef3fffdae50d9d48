import { post, type ById, type IdName, type Page, type PageQuery } from '@/core/endpoint'
import type { FileRecord } from '@/core/api/files'

export interface MemberQuery extends PageQuery {
  fuzzyKeyword: string
  useBiz?: number
}

/** What is known of a customer; the forms that take it over add what they read. */
export interface Member extends IdName {
  gender: number
  phone: string
  certificateType: number
  certificateNo: string
  birthday?: number
  postalAddress?: string
  email?: string
  paymentType?: number
  paymentNo?: string
  bank?: string
  subBank?: string
  bankAccountType?: number
  /** Names and ids, joined by ",". */
  customerLable?: string
  interest?: string
  fileList?: FileRecord[]
}

export interface EnterpriseMember extends IdName {
  certificateNo: string
  postalAddress?: string
  fileList?: FileRecord[]
}

export const searchTenantMember = post<MemberQuery, Page<IdName & { phone: string }>>('/users/tenant_member/search')
export const tenantMemberview = post<ById, Member>('/users/tenant_member/view')
export const searchenterpriseMember = post<MemberQuery, Page<IdName & { certificateNo: string }>>(
  '/users/enterprise_member/search',
)
export const enterpriseMemberview = post<ById, EnterpriseMember>('/users/enterprise_member/view')
