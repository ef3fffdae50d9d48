import { get, post, type Day } from '@/core/endpoint'

// What a picture shows

export const identityCardOcr = post<{ imgUrl: string }, { name: string; idNo: string; addr: string }>(
  '/basic/identity_card_ocr',
  { silent: true },
)
export const enterpriseLicenseOcr = post<
  { imgUrl: string },
  { enterpriseName: string; legalPerson: string; regNum: string }
>('/basic/enterprise_license_ocr', { silent: true })
export const bankInfoOcr = post<{ imgUrl: string }, { cardNum: string; bankName: string }>('/basic/bank_info_ocr', {
  silent: true,
})
/** Answers the picture's address. */
export const generateQrCode = post<{ content: string }, string>('/basic/extension/generate_qr_code')

// Checks

export interface IdCardCheck {
  /** The number is valid. */
  isTrue: 1
  /** 1 a man, 2 a woman. */
  gender: 1 | 2
  nation: string
  province: string
  city: string
  birthday: Day
}

export const verifyIdCardNo = post<{ str: string }, IdCardCheck | { isTrue: 0 }>('/basic/verification/identity_card_no')
/** Empty when no bank knows the card. */
export const getBankName = get<{ no: string }, string>('/basic/common/get_bank_name?no')
export const searchBankBranches = post<{ str: string }, { branchName: string; branchNumber: string }[]>(
  '/basic/common/search_bank_branches',
)
/** `name` is the bank's, and `bankName` the branch's exact name. */
export const getBankBranchByName = post<
  { name: string; bankName: string },
  { data?: { name: string; union_number: string } }
>('/basic/common/get_bank_branch_by_name')
/** Words that published texts must not hold; only the shared service knows them, so ask `isSharedGateway` first. */
export const checkSensitiveWords = post<{ str: string }, { isFound: number; sensitiveWordList: string[] }>(
  '/basic/isc/common/check_sensitive_words',
  { always: { isExtractWords: 1 } },
)
/** An empty name when no bank knows the card. */
export const getBankNameCode = post<{ bankCardNo: string }, { bankName: string; bankCode: string }>(
  '/basic/isc/common/get_bank_name_code',
)
