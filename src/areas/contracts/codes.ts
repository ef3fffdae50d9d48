import type { CodeOf, StateLooks } from '@/core/codes'

/** With whom a contract is made. */
export type Party = 'tenant' | 'owner'

/** `changeType` of a change record. */
export const ChangeType = { terms: 1, termsAndBills: 2, duration: 3, bills: 4 } as const
export type ChangeType = CodeOf<typeof ChangeType>

export const changeTypeNames: Record<ChangeType, string> = {
  [ChangeType.terms]: '变更合同',
  [ChangeType.termsAndBills]: '变更并重置账单',
  [ChangeType.duration]: '续时长',
  [ChangeType.bills]: '重置账单',
}

export const AgreementStatus = { toSign: 1, signed: 2 } as const
export type AgreementStatus = CodeOf<typeof AgreementStatus>

export const agreementStates: StateLooks<AgreementStatus> = {
  [AgreementStatus.toSign]: { text: '待签字', tone: 'due' },
  [AgreementStatus.signed]: { text: '已签字', tone: 'let' },
}

/** The kinds of house that an agreement's template is meant for. */
export const UseScope = { centralizedShared: 1, centralizedWhole: 2, sharedRoom: 3, wholeHouse: 4 } as const
export type UseScope = CodeOf<typeof UseScope>
