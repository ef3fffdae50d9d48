import type { ContractFee } from '@/areas/billPlan/api'
import type { PhotoSettings } from '@/areas/people/rules/photos'
import type { PaymentSetting } from '@/areas/billPlan/rules/deposit'
import type { FieldSetting } from '@/core/fieldConfig'
import type { Yuan } from '@/core/money'

export const BOOK_MODULE = 'contract.houseBook'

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
  depositPeriodType: PaymentSetting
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
