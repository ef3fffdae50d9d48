import type { CodeOf } from '@/core/codes'

export const CustomerType = { person: 1, enterprise: 2 } as const
export type CustomerType = CodeOf<typeof CustomerType>
