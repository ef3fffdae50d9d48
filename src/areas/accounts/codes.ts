import type { CodeOf } from '@/core/codes'

/** How far an enterprise has come with proving who it is. */
export const CertificationStatus = { none: 0, underReview: 1, certified: 2, rejected: 3 } as const
export type CertificationStatus = CodeOf<typeof CertificationStatus>

export const CertificationType = { notChosen: 0, enterprise: 1, individual: 2 } as const
export type CertificationType = CodeOf<typeof CertificationType>

export const EnterpriseStatus = { active: 1, disabled: 2 } as const
export type EnterpriseStatus = CodeOf<typeof EnterpriseStatus>

/** `waiting`: the administrator has not answered the application to join yet. */
export const JoinStatus = { none: 0, waiting: 1 } as const
export type JoinStatus = CodeOf<typeof JoinStatus>

/** Texts, because the stored sign-in keeps them as such. */
export const LoginType = { password: '1', smsCode: '2', fingerprint: '4', face: '5' } as const
export type LoginType = CodeOf<typeof LoginType>

export const BiometricType = { face: 1, fingerprint: 2 } as const
export type BiometricType = CodeOf<typeof BiometricType>

/** Whether a phone number can sign in by finger or face on this device. */
export const BiometricResult = { unknownAccount: 0, notSetUp: 1, setUp: 2 } as const

/** How somebody who asks for a trial wants the system to be run. */
export const DemandType = { sharedService: 1, ownDeployment: 2 } as const
export type DemandType = CodeOf<typeof DemandType>
