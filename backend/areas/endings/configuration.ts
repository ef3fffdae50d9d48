import { confirmsRefund, meterCarryOver, needsBillsSettled } from '@/areas/endings/rules/decisions'
import { on, type Configuration } from '../../core/companySettings'
import { feeSubjects } from '../billPlan/generator'

/** Late fees are billed while a contract runs, and not when it ends. */
const withheld = feeSubjects.flatMap(({ id, name }) => (name === '滞纳金' ? { id } : []))

export const configuration: Configuration = {
  fields: { 'contract.cancelByMaintainer': { disabledCost: withheld, disabledBreachCost: withheld } },
  decisions: { [meterCarryOver.mark]: on({ deviceList: [1, 2, 3, 4], isEdit: 1 }) },
  departments: {
    // At the riverside store only the term's last day is a normal quit, and refunds are read twice.
    d112: {
      decisions: { [confirmsRefund.mark]: on(), [needsBillsSettled.mark]: on() },
      fields: {
        'contract.cancelByMaintainer': { quiteDate: { unEditable: 1, canBeforeCurrent: 30, canLaterCurrent: 30 } },
      },
    },
  },
}
