import { watch } from 'vue'
import { getHousesPropertyFee } from '@/areas/fees/api'
import { askSubjects } from '@/areas/fees/flows/subjectSource'
import { isDeposit, subjectsOf } from '@/areas/fees/rules/subjects'
import { askUntilCome } from '@/components/form/askUntilCome'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { followsHouses } from '@/areas/billPlan/rules/fees'
import type { FormState } from './state'

/** What is asked about the other fees: which are deposits, and what the houses' property fee comes to. */
export function askAboutFees({ form, answers, latest, isBegun }: FormState) {
  // Without them, a renewal would charge a deposit again that the contract before holds.
  const subjects = askUntilCome(
    options => askSubjects({ withoutRent: true }, options),
    reply =>
      (answers.depositIds = subjectsOf(reply?.data ?? [])
        .filter(isDeposit)
        .map(({ id }) => id)),
  )
  void latest.run('subjects', subjects(), () => {})

  function askPropertyFee(houseIds: string) {
    const fee: Promise<{ data?: number } | undefined> = houseIds
      ? okReply(getHousesPropertyFee({ idList: houseIds.split(',') }))
      : Promise.resolve({ data: 0 })
    return latest.run('propertyFee', fee, reply => {
      answers.propertyFee = reply?.data ?? 0
      if (!reply) toast('物业费计算失败，请核对金额')
    })
  }
  watch(
    () => isBegun.value && form.otherExpenses.some(followsHouses) && form.houses.map(({ houseId }) => houseId).join(),
    houseIds => houseIds !== false && void askPropertyFee(houseIds),
    { flush: 'sync' },
  )
}
