import { apiPost, type Page, type PageQuery } from '@/core/request'
import type { FileRecord, IdName } from '@/core/api/common'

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

export const searchTenantMember = (query: MemberQuery) =>
  apiPost<Page<IdName & { phone: string }>>('/users/tenant_member/search', query)
export const tenantMemberview = (id: string) => apiPost<Member>('/users/tenant_member/view', { id })
export const searchenterpriseMember = (query: MemberQuery) =>
  apiPost<Page<IdName & { certificateNo: string }>>('/users/enterprise_member/search', query)
export const enterpriseMemberview = (id: string) => apiPost<EnterpriseMember>('/users/enterprise_member/view', { id })
