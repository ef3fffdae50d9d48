import type { FileRecord } from '@/core/api/files'
import { change, get, post, type ById, type Page, type PageQuery } from '@/core/endpoint'
import type { FreeCase, Grant, HolderType, VerifyMode, WalletStatus } from '../codes'

/** A wallet that the signed-in employee owns or may use. */
export interface WalletAccount {
  id: string
  alias: string
  platform?: number
  status: WalletStatus
  operationList?: Grant[]
  isOwner: number | null
  isBindPhone: 0 | 1
  isSetPayPwd: 0 | 1
  ownerPhone: string
  userType: HolderType
  isWxPayOpen: 0 | 1
  isAliPayOpen: 0 | 1
  isSignedContract: 0 | 1
}

export interface WalletName {
  id: string
  alias: string
  platform: number
}

/** `name` and `phone` are the owner's. */
export interface ReceivingWallet {
  id: string
  alias: string
  name: string
  phone?: string
}

export const listWalletAuth = get<void, WalletAccount[]>('/wallet/wa/list_auth')
export const listWalletsSimple = get<void, WalletName[]>('/wallet/wa/list_simple')
export const listAllWalletAccounts = get<void, WalletName[]>('/wallet/wa/list_all_account')
export const listCollectionAccounts = post<PageQuery & { fuzzyKeyword?: string }, Page<ReceivingWallet>>(
  '/wallet/isc/wa/list_collection_account',
)
/** The wallets that this one can pay to. */
export const listTransferTargetWallets = post<ById, ReceivingWallet[]>('/wallet/wa/list_by_filter_id')

export interface Authorisation {
  empId: string
  empName: string
  isOwner: 0 | 1
  operationList: Grant[]
  transactionVerifyMode: VerifyMode
  notifyMsgTypeList?: string[]
}

interface Holder {
  userType: HolderType
  idCardNo?: string
  idCardPhotoList?: FileRecord[]
}

export interface WalletDetail extends WalletAccount {
  ownerId: string
  ownerName: string
  bindPhone?: string
  authorizeList?: Authorisation[]
  allinpay?: Holder & { enterpriseInfo?: { companyName?: string; certPicList?: FileRecord[] } }
  yeepay?: Holder & {
    certPicList?: FileRecord[]
    email?: string
    businessAddress?: string
    bankAccountType?: number
    bankCardNo?: string
    cityId?: string
    cityName?: string
    areaId?: string
    areaName?: string
  }
  lakala?: { merchantNo: string }
  /** The three pictures are addresses. */
  alipayPreAuth?: {
    licenceFileImages?: string
    inDoorImages?: string
    outDoorImages?: string
    idCardPhotoList?: FileRecord[]
  }
}

export const viewWallet = post<ById, WalletDetail>('/wallet/wa/view')
export const modifyWalletAlias = change<{ id: string; alias: string }>('/wallet/wa/modify_alias', { repeatable: true })
export const setWalletValid = change<{ id: string; isValid: 0 | 1 }>('/wallet/wa/set_valid', { repeatable: true })
export const sendWalletCancelVerifyCode = change<ById>('/wallet/wa/send_cancel_verify_code', { repeatable: true })
export const cancelWallet = change<{ id: string; verifyCode: string }>('/wallet/wa/cancellation')

export interface WalletOwner {
  name: string
  /** For display. */
  idCardNo: string
  originalIdCardNo: string
  ownerPhone: string
}

/** The rights of the signed-in employee on a wallet. `operations` are the codes of `Grant`, as texts. */
export interface WalletAuthInfo {
  operations: string[]
  isSetPayPwd: 0 | 1
  isOwner: 0 | 1
  transactionVerifyMode: VerifyMode
  platform: number
  /** 1: they may confirm a payment with their safe password, as after a scan. */
  scanPay: number
}

export interface WalletSetting {
  isSupportQuickWithdraw?: number
  /** Of quick withdrawals, in millionths of the amount: 6000 is 0.6%. */
  withdrawRate?: number
  /** The withdrawals that need no confirmation. */
  withdrawPwdFreeVerifyList?: FreeCase[]
  isEnableUniversalCollectionCode?: number
}

export const getWalletOwnerInfo = get<ById, WalletOwner>('/wallet/wa/get_owner_info?id')
export const getWalletAuthInfo = post<ById, WalletAuthInfo>('/wallet/wa/get_wallet_auth_info')
export const getWalletOperationAuth = post<ById, WalletAuthInfo>('/wallet/wa/get_operation_auth_for_operator')
/** No data where the wallet has no settings. */
export const getWalletAccountSetting = post<ById, WalletSetting | undefined>('/wallet/wa/get_account_setting')

// The wallet's phone

/** Without a phone the code goes to the owner's. */
export const sendBindPhoneVerifyCode = change<{ id: string; phone?: string }>(
  '/wallet/wa/send_bind_phone_verify_code',
  { repeatable: true },
)
export const bindWalletPhone = change<{ accountId: string; verifyCode: string; phone?: string }>(
  '/wallet/wa/bind_phone',
)
export const sendUnbindPhoneVerifyCode = change<ById>('/wallet/wa/send_unbind_phone_verify_code', { repeatable: true })
export const unbindWalletPhone = change<{ accountId: string; verifyCode: string }>('/wallet/wa/unbind_phone')

// The trade password

/** Answers the provider's page where the password is set. */
export const applySetPayPassword = change<{ accountId: string }, string>('/wallet/wa/set_pay_pwd_apply', {
  always: { source: 2 },
  repeatable: true,
})
/** 1 when the wallet has a trade password. */
export const getPayPasswordSetStatus = post<ById, number>('/wallet/wa/get_pay_pwd_set_status', { fresh: true })

// Terminals

export interface Terminal {
  id: string
  type: number
  merchantNo: string
  terminalNo: string
}

export const listTerminals = post<ById, Terminal[]>('/wallet/terminal/list')
export const bindTerminal = change<Omit<Terminal, 'id'> & { accountId: string }>('/wallet/terminal/bind')
export const unbindTerminal = change<ById>('/wallet/terminal/un_bind')
