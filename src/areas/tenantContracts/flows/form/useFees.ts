import type { ContractFee } from '@/areas/billPlan/api'
import { getHousesPropertyFee } from '@/areas/fees/api'
import { askSubjects } from '@/areas/fees/flows/subjectSource'
import { isDeposit, subjectsOf } from '@/areas/fees/rules/subjects'
import type { RentScheme } from '@/areas/houses/api/houses'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { configuredFees, followsHouses, joinFees, markDeposits, withSchemeFees } from '../../rules/fees'
import type { FormState } from './state'

export type Fees = ReturnType<typeof useFees>

/** The other fees that come from the contract before, from the house and from the department. */
export function useFees({ form, fields, latest, origin, mode, variant }: FormState) {
  let depositIds: string[] = []
  /** The subjects that nobody has added by hand. */
  let presetIds: (string | undefined)[] = []
  /** Those of the contract before, where they give way as soon as the department lists fees of its own. */
  let formerIds: (string | undefined)[] = []

  // A new contract takes no deposit over, even where it follows on another.
  const former = () => (mode === 'new' ? [] : (origin.view?.renterContractViewDTO.otherExpenses ?? []))
  const carried = () =>
    mode === 'renewal' && variant.carriesFees ? former() : former().filter(line => line.isNotCalculate)
  const take = (lines: readonly ContractFee[]) => (form.otherExpenses = markDeposits(lines, depositIds, carried()))

  void latest.run('subjects', okReply(askSubjects({ withoutRent: true })), reply => {
    depositIds = subjectsOf(reply?.data ?? [])
      .filter(isDeposit)
      .map(({ id }) => id)
    take(form.otherExpenses)
  })

  function presets(scheme: RentScheme | undefined): ContractFee[] {
    const lines = joinFees(scheme?.otherExpensesList ?? [], configuredFees(fields.value.otherExpenses))
    presetIds = lines.map(({ feeSubjectId }) => feeSubjectId)
    return lines
  }

  const mark = () => take(form.otherExpenses)

  async function recount() {
    if (!form.otherExpenses.some(followsHouses)) return
    const idList = form.houses.map(({ houseId }) => houseId)
    const fee: Promise<{ data?: number } | undefined> = idList.length
      ? okReply(getHousesPropertyFee({ idList }))
      : Promise.resolve({ data: 0 })
    await latest.run('propertyFee', fee, reply => {
      if (!reply) return toast('物业费计算失败，请核对金额')
      for (const line of form.otherExpenses.filter(followsHouses)) line.price = reply.data ?? 0
    })
  }

  return {
    mark,
    recount,

    /** The lines are those of the contract before. */
    inherit() {
      if (!variant.keepsPayment) formerIds = form.otherExpenses.map(({ feeSubjectId }) => feeSubjectId)
      mark()
    },

    /** For another house or department: their fees take the place of the former ones. */
    preset(scheme: RentScheme | undefined) {
      const replaced = fields.value.otherExpenses?.length ? [...presetIds, ...formerIds.splice(0)] : presetIds
      const own = form.otherExpenses.filter(({ feeSubjectId }) => !replaced.includes(feeSubjectId))
      take(joinFees(withSchemeFees(own, scheme), presets(scheme)))
    },

    /** For another payment period. True when fees were dropped by that. */
    rebuild(scheme: RentScheme | undefined): boolean {
      if (!variant.keepsPayment && !scheme?.otherExpensesList?.length) return false
      const before = form.otherExpenses
      const lines = take(joinFees(carried(), presets(scheme)))
      void recount()
      return before.some(({ feeSubjectId }) => !lines.some(line => line.feeSubjectId === feeSubjectId))
    },
  }
}
