import type { FormVariant } from '@/areas/tenantContracts/rules/variant'

/** How an owner's contract form begins, and what differs in it. Each name means what it does for a tenant's. */
export type OwnerVariant = Pick<FormVariant, 'title' | 'isSettled' | 'isMadeAnew' | 'keepsMedium' | 'keepsDocument'>

const madeAnew = { isSettled: true, isMadeAnew: true, keepsMedium: 'all' } as const

/** Each way into the form. */
export const ownerVariants = {
  new: { title: '添加业主合同' },
  /**
   * `renewalOf` says what it takes over of the contract before. House, kind of signing and deposit go on from that one,
   * also where the renewal itself is made anew: its `contractPid` tells.
   */
  renewal: { title: '续签合同', isSettled: true, keepsMedium: 'medium' },
  /** Of a contract that runs. */
  reset: { title: '重置合同', ...madeAnew },
  /** Of one that was refused or withdrawn. */
  resubmission: { title: '修改重新提交', ...madeAnew },
} satisfies Record<string, OwnerVariant>
