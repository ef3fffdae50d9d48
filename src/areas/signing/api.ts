import { apiChange, apiPost } from '@/core/request'
import type { IdName } from '@/core/api/common'

export interface TemplateQuery {
  deptId: string
  /** 1 tenant contract, 2 owner contract, 3 reservation, 7 owner quit, 10 supplementary agreement. */
  type: number
  /** 0 for contracts on paper. */
  isCertified?: 0
  contractType?: number
  tempHouseId?: string
}

export const listEContractTemplates = (query: TemplateQuery) =>
  apiPost<(IdName & { certPlatform?: number })[]>('/app2b/econt/template/list_simple', query)
/** The companies that may seal a template, with those who sign for them. */
export const orgCertBodyList = (templateId: string) =>
  apiPost<(IdName & { personList: IdName[] })[]>('/econtract/org_cert_body_list', { id: templateId })
export const qysEnterpriseList = (query: object = {}) => apiPost<IdName[]>('/econtract/qys/enterprise/list', query)
/** 0 when the link to sign with has lapsed. */
export const econtractBizValidSign = (contractId: string) =>
  apiPost<number>('/econtract/biz_valid_sign', { id: contractId }, { fresh: true })

export interface SignInvitation {
  signUrl: string
  signerName: string
  signerPhone: string
  signerOrgName?: string
}

export const inviteToSignHouseBook = (body: { id: string; templateId?: string; isSendSignUrlSms?: 1 }) =>
  apiChange<SignInvitation>('/app2b/house_book/invite_to_sign', body)

// Codes that a customer scans to see and sign

export const getHouseBookCode = (id: string) => apiPost<string>('/app2b/house_book/qr_code', { id })
export const getOwnerContractCode = (id: string) => apiPost<string>('/app2b/owner_contract/qr_code', { id })
export const getRenterContractCode = (id: string) => apiPost<string>('/app2b/renter_contract/qr_code', { id })
export const getPropertyDeliveryCode = (id: string) => apiPost<string>('/app2b/property_delivery/qr_code', { id })
