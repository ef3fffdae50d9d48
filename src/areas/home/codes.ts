import type { CodeOf } from '@/core/codes'

/** How somebody who asks for a trial wants the system to be run. */
export const DemandType = { sharedService: 1, ownDeployment: 2 } as const
export type DemandType = CodeOf<typeof DemandType>
