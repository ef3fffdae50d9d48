/*
 * Puts the deposit subjects' ids and the houses' property fee into `answers`, and turns edits of
 * the fee list into `form.feeChanges`. The subjects are asked for once, at setup, the property fee
 * whenever the houses it depends on change. Edits are kept as differences from what `feeList`
 * worked out, not as lines.
 */
import { watch } from 'vue'
import type { ContractFee } from '@/areas/billPlan/api'
import { getHousesPropertyFee } from '@/areas/fees/api'
import { askSubjects } from '@/areas/fees/flows/subjectSource'
import { isDeposit, subjectsOf } from '@/areas/fees/rules/subjects'
import { changesBetween, type OpenChange } from '@/core/changes'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { feeLikeness, followsHouses } from '../../rules/fees'
import type { FormState } from './state'

/** The other fees: those that the contract before, the house and the department give, with what people did to them. */
export function useFees({ form, feeList, answers, latest, isBegun }: FormState) {
  void latest.run('subjects', okReply(askSubjects({ withoutRent: true })), reply => {
    answers.depositIds = subjectsOf(reply?.data ?? [])
      .filter(isDeposit)
      .map(({ id }) => id)
  })

  function askPropertyFee(houseIds: string) {
    const fee: Promise<{ data?: number } | undefined> = houseIds
      ? okReply(getHousesPropertyFee({ idList: houseIds.split(',') }))
      : Promise.resolve({ data: 0 })
    return latest.run('propertyFee', fee, reply => {
      // A failed request leaves the former amount in place.
      if (reply) answers.propertyFee = reply.data ?? 0
      else toast('物业费计算失败，请核对金额')
    })
  }
  // False means nothing to ask: the form hasn't begun, or no fee follows the houses. Joined ids
  // compare by value, so a new array with the same houses in the same order asks nothing.
  watch(
    () => isBegun.value && form.otherExpenses.some(followsHouses) && form.houses.map(({ houseId }) => houseId).join(),
    houseIds => houseIds !== false && void askPropertyFee(houseIds),
    { flush: 'sync' },
  )

  return {
    edit(lines: readonly ContractFee[]) {
      const { worked, open } = feeList.value
      // Open changes are carried along, or an edit would drop them undecided.
      form.feeChanges = [...changesBetween(worked, lines, feeLikeness), ...open.map(({ change }) => change)]
    },
    decide: (open: OpenChange<ContractFee>, holds: boolean) =>
      void (form.feeChanges = feeList.value.decide(open, holds)),
  }
}
