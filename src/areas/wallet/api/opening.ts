import { change, post, type ById } from '@/core/endpoint'
import type { HolderType, WalletStatus } from '../codes'
import type { Authorisation } from './accounts'

/** Photos are file ids: the portrait side first, then the emblem. */
export interface AllinpayOpening {
  userType: HolderType
  name: string
  phone: string
  idCardNo: string
  idCardPhotoIdList: string[]
}

export interface YeepayOpening {
  userType: HolderType
  cityId?: string
  areaId: string
  address: string
  micro: {
    signName: string
    phone: string
    /** The opener's identity number. */
    legalLicenceNo: string
    idCardPhotoIdList: string[]
    /** 1 debit card, 2 passbook. */
    bankAccountType: number
    bankCardNo: string
    bankName: string
    bankCode: string
    email: string
  }
}

export interface WalletOpening {
  platform: number
  alias: string
  ownerId: string
  authorizeList: Authorisation[]
  allinpay?: AllinpayOpening
  yeepay?: YeepayOpening
  lakala?: { merchantNo: string }
}

export const createWallet = change<WalletOpening, { accountId: string }>('/wallet/wa/create')
export const resubmitWalletOpening = change<
  Pick<WalletOpening, 'platform' | 'alias' | 'ownerId'> & { accountId: string; yeepay: YeepayOpening }
>('/wallet/wa/register_repeat_submit_audit')
export const cancelOpening = change<ById>('/wallet/wa/cancel_opening')

/** How far the platform has come. The three checks hold an `OpeningCheck`. */
export interface OpeningProgress {
  status: WalletStatus
  phoneAuth: number
  remitAuth: number
  emailAuth: number
  email?: string
  agreementSignUrl?: string
  rejectReason?: string
}

export const getOpeningProgress = post<ById, OpeningProgress>('/wallet/wa/yeepay/get_verify_info', { fresh: true })
/** Why 通联支付 has rejected the opening. */
export const getOpeningFailReason = post<ById, string>('/wallet/wa/get_opening_fail_reason')
