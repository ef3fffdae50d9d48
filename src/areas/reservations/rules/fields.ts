import type { ContractFee } from '@/areas/billPlan/api'
import type { PhotoSettings } from '@/areas/people/rules/photos'
import type { Payment } from '@/areas/billPlan/rules/payment'
import type { FieldSetting } from '@/core/fieldConfig'
import type { Yuan } from '@/core/money'

export const BOOK_MODULE = 'contract.houseBook'

type Pairs = { deposit: number; periodType: number; default?: number }[]

/** What a company sets for the reservation form. */
export interface BookFields extends PhotoSettings {
  money: FieldSetting<Yuan | ''>
  bookType?: FieldSetting<number>
  gender?: FieldSetting<number>
  certificateType: FieldSetting<number>
  domicileAddress?: FieldSetting
  /** `limitKeeper`: within how many days staff may set the move. */
  signDate: FieldSetting & { limit?: { limitKeeper?: number | '' } }
  predictContractDate?: FieldSetting
  comment?: FieldSetting
  picIdList?: FieldSetting
  rentInfo: FieldSetting & { rentYear?: number; rentMonth?: number; rentDay?: number }
  applyTypeId?: FieldSetting<string>
  inviteSign?: FieldSetting<number>
  templateId?: FieldSetting<string>
  agreePrice?: FieldSetting
  agreeDeposit?: FieldSetting
  /** With `depositPeriodTypeDiy` only the pairs of the first list are offered; the second names the usual pair otherwise. */
  depositPeriodType: {
    depositPeriodTypeDiy: number
    depositPeriodTypeList_01?: Pairs
    depositPeriodTypeList_02?: Pairs
  }
  signEmpId?: FieldSetting
  /** In yuan. */
  otherExpenses: ContractFee[]
}

export const usualFields = (): BookFields => ({
  money: { required: 1 },
  certificateType: { default: 1 },
  signDate: { required: 1 },
  rentInfo: { rentYear: 1, rentMonth: 0, rentDay: 0 },
  depositPeriodType: { depositPeriodTypeDiy: 0 },
  otherExpenses: [],
})

/** Where the setting for the day of the move lacks its limit, it is no whole one, and the form's own stands. */
export const validFields = (fields: BookFields): BookFields =>
  fields.signDate.limit ? fields : { ...fields, signDate: usualFields().signDate }

export const usualPayment: Payment = { depositMonth: 1, periodMonth: 3 }

export function paymentChoices({ depositPeriodType: setting }: BookFields): { offered?: Payment[]; usual?: Payment } {
  const pair = ({ deposit, periodType }: Pairs[number]) => ({
    depositMonth: Number(deposit),
    periodMonth: Number(periodType),
  })
  const { depositPeriodTypeList_01: listed = [], depositPeriodTypeList_02: [fixed] = [] } = setting
  if (!setting.depositPeriodTypeDiy) return { usual: fixed && Number(fixed.default) === 1 ? pair(fixed) : undefined }
  const usual = listed.findLast(one => Number(one.default) === 1) ?? listed[0]
  return usual ? { offered: listed.map(pair), usual: pair(usual) } : {}
}
