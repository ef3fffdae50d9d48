import type { CodeOf } from '@/core/codes'

export const CustomerType = { person: 1, enterprise: 2 } as const
export type CustomerType = CodeOf<typeof CustomerType>

export const CertificateKind = {
  identityCard: 1,
  passport: 2,
  hongKongMacaoPermit: 3,
  taiwanPermit: 4,
  creditCode: 5,
  other: 6,
  // Only on older records; no form offers them.
  employeeNumber: 7,
  studentCard: 8,
} as const
export type CertificateKind = CodeOf<typeof CertificateKind>

/** Where money is paid to; `bankCard` is 银联. */
export const AccountKind = { bankCard: 1, alipay: 2, wechat: 3 } as const
export type AccountKind = CodeOf<typeof AccountKind>
/** The usual kind of a bank card. */
export const DEBIT_CARD = 1

export const Sex = { male: 1, female: 2 } as const
export type Sex = CodeOf<typeof Sex>

export const MaritalStatus = { single: 0, married: 1, divorced: 2 } as const
export type MaritalStatus = CodeOf<typeof MaritalStatus>
