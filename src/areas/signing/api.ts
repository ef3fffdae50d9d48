import { change, post, type ById, type IdName } from '@/core/endpoint'

export interface TemplateQuery {
  deptId: string
  /** 1 tenant contract, 2 owner contract, 3 reservation, 7 owner quit, 10 supplementary agreement. */
  type: number
  /** 0 for contracts on paper. */
  isCertified?: 0
  contractType?: number
  tempHouseId?: string
}

export const listEContractTemplates = post<TemplateQuery, (IdName & { certPlatform?: number })[]>(
  '/app2b/econt/template/list_simple',
)
/** The companies that may seal a template, with those who sign for them. */
export const orgCertBodyList = post<ById, (IdName & { personList: IdName[] })[]>('/econtract/org_cert_body_list')
export const qysEnterpriseList = post<object, IdName[]>('/econtract/qys/enterprise/list')
/** 0 when the link to sign with has lapsed. */
export const econtractBizValidSign = post<ById, number>('/econtract/biz_valid_sign', { fresh: true })

export interface SignInvitation {
  signUrl: string
  signerName: string
  signerPhone: string
  signerOrgName?: string
}

export const inviteToSignHouseBook = change<{ id: string; templateId?: string; isSendSignUrlSms?: 1 }, SignInvitation>(
  '/app2b/house_book/invite_to_sign',
)

// Codes that a customer scans to see and sign

export const getHouseBookCode = post<ById, string>('/app2b/house_book/qr_code')
export const getOwnerContractCode = post<ById, string>('/app2b/owner_contract/qr_code')
export const getRenterContractCode = post<ById, string>('/app2b/renter_contract/qr_code')
export const getPropertyDeliveryCode = post<ById, string>('/app2b/property_delivery/qr_code')
