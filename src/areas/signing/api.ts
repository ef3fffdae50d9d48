import { change, post, type ById, type Endpoint, type IdName } from '@/core/endpoint'
import type { TemplateType } from './codes'

// Templates

export interface TemplateQuery {
  deptId: string
  type: TemplateType
  /** 0 for contracts on paper. */
  isCertified?: 0
  contractType?: number
  tempHouseId?: string
  /** The kinds of house that it must be meant for. */
  useScopeList?: number[]
}

export type Template = IdName & { certPlatform?: number }

export const listEContractTemplates = post<TemplateQuery, Template[]>('/app2b/econt/template/list_simple')
/** Whether the template has places that staff must fill in first. */
export const checkTemplateCustomFields = post<{ templateId: string; bizId?: string }, boolean>(
  '/app2b/econt/template/check_custom_fields',
)
/** The companies that may seal a template, with those who sign for them. */
export const orgCertBodyList = post<ById, (IdName & { personList: IdName[] })[]>('/econtract/org_cert_body_list')
export const qysEnterpriseList = post<object, IdName[]>('/econtract/qys/enterprise/list')

// Documents

/** What staff have filled in: texts in the template's order, a person's seal and a company's. */
export interface CustomContents {
  customContentList: string[]
  customSealContentList: string[]
  customEnterpriseSealContentList: string[]
}

export interface PreviewQuery {
  contractId: string
  templateId: string
  /** Asks for the text with its empty places, in place of a file. */
  isHtml?: 1
  /** `CustomContents` as JSON text. */
  customParamList?: string
}

const preview = (path: string) => post<PreviewQuery, string | undefined>(path, { fresh: true })

export const previewEContract = preview('/app2b/renter_contract/get_preview_url')
export const getOwnerContractPreviewUrl = preview('/app2b/owner_contract/get_preview_url')
/** The file of an electronic document that has been sent or signed. */
export const getEcontractViewUrl = post<ById, string | undefined>('/econtract/get_view_url', { fresh: true })

// Invitations

/** 0 when the link to sign with has lapsed. */
export const econtractBizValidSign = post<ById, number>('/econtract/biz_valid_sign', { fresh: true })

export interface SignQuery {
  id: string
  templateId?: string
  /** Makes the document and its link anew. */
  isResign?: 1
  isSendSignUrlSms?: 1
  customContentList?: string[]
  customParamList?: string
}

export interface SignInvitation {
  signUrl: string
  signerName: string
  signerPhone: string
  signerOrgName?: string
  /** Of a quit. */
  quiteConfirmId?: string
}

const invitation = (path: string) => change<SignQuery, SignInvitation>(path)
/** The link of a document that is out for signing. Asking for it again makes nothing twice. */
export const askSignLink = (invite: Endpoint<SignQuery, SignInvitation>, id: string) =>
  invite({ id }, { repeatable: true })

export const inviteToSignRenterContract = invitation('/app2b/renter_contract/invite_to_sign')
export const inviteToSignOwnerContract = invitation('/app2b/owner_contract/invite_to_sign')
export const inviteToSignHouseBook = invitation('/app2b/house_book/invite_to_sign')
export const inviteToSignRenterQuit = invitation('/app2b/renter_contract/invite_to_sign_quit')
export const inviteToSignOwnerQuit = invitation('/app2b/owner_contract/invite_to_sign_quit')
export const inviteToSignCheckInQuit = invitation('/app2b/house_check_in/invite_to_sign_quit')

// These only send an SMS.

export const sendOwnerQuitSms = change<SignQuery>('/app2b/owner_contract/break_invite_sign')
export const sendCheckInQuitSms = change<SignQuery>('/app2b/house_check_in/break_invite_sign')

type DeliveryQuery = ById & { scene?: number }

export const inviteRenterDeliveryConfirm = change<DeliveryQuery>('/app2b/property_delivery/invite_renter_confirm')
export const inviteRenterMultipleDeliveryConfirm = change<DeliveryQuery>(
  '/app2b/property_delivery/invite_renter_multiple_confirm',
)
export const inviteOwnerDeliveryConfirm = change<ById>('/app2b/property_delivery/invite_owner_confirm')

// Codes that a customer scans to see and sign

export const getHouseBookCode = post<ById, string>('/app2b/house_book/qr_code')
export const getOwnerContractCode = post<ById, string>('/app2b/owner_contract/qr_code')
export const getRenterContractCode = post<ById, string>('/app2b/renter_contract/qr_code')
export const getPropertyDeliveryCode = post<ById, string>('/app2b/property_delivery/qr_code')
