import type { ContractFee } from '@/areas/billPlan/api'
import { written } from '@/components/form/putBack'
import { changesBetween, withChanges, type Change, type Likeness } from '@/core/changes'

/** A contract has one line for each subject. */
const isKin = (one: ContractFee, other: ContractFee) => one.feeSubjectId === other.feeSubjectId
const ofSubject: Likeness<ContractFee> = { isSame: isKin, isKin }
const asItStands: Likeness<ContractFee> = { isSame: (one, other) => written(one) === written(other), isKin }

/** The fees that a department asks for, with what people did to them, perhaps while it was another department. */
export function agreedFees(usual: readonly ContractFee[], changes: readonly Change<ContractFee>[]): ContractFee[] {
  // What was added by hand has its own terms, whatever is asked for that subject by now.
  const added = changes.flatMap(({ on, to }) => (!on && to ? to : []))
  const others = usual.filter(fee => !added.some(own => isKin(fee, own)))
  const { rows, open } = withChanges(others, changes, ofSubject)
  // What somebody agreed stays, though this department doesn't ask for it.
  return [...rows.map(({ line }) => line), ...open.flatMap(({ change }) => change.to ?? [])]
}

export const feeChanges = (usual: readonly ContractFee[], agreed: readonly ContractFee[]): Change<ContractFee>[] =>
  changesBetween(usual, agreed, asItStands)
