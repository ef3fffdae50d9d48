import type { ContractFee } from '@/areas/billPlan/api'
import { feeLikeness } from '@/areas/billPlan/rules/fees'
import { written } from '@/components/form/putBack'
import { withChanges, type Change, type Likeness } from '@/core/changes'

const ofSubject: Likeness<ContractFee> = { ...feeLikeness, isSame: feeLikeness.isKin }
const asItStands: Likeness<ContractFee> = {
  ...feeLikeness,
  isSame: (one, other) => written(one) === written(other),
}

type Changes = readonly Change<ContractFee>[]

// What somebody agreed stays, though another department doesn't ask for it.
const listOf = (usual: readonly ContractFee[], changes: Changes) =>
  withChanges(
    usual,
    changes.map(({ on, to }) => (to ? { to } : { on })),
    ofSubject,
  )

/** The fees that a department asks for, with what people did to them, perhaps while it was another department. */
export const agreedFees = (usual: readonly ContractFee[], changes: Changes): ContractFee[] =>
  listOf(usual, changes).rows.map(({ line }) => line)

/** `before`: what had been done to them until then. */
export const feeChanges = (usual: readonly ContractFee[], agreed: readonly ContractFee[], before: Changes = []) =>
  listOf(usual, before).edit(agreed, asItStands)
