import { maskPhone } from '../../../src/core/phone'
import type { Person } from '../accounts/model'

/** Who may see the whole phone number of whom: everybody where no mark is named. */
const marks = {
  tenant: 'mk_contract_tenant_zkdh',
  owner: 'mk_contract_owner_yzdh',
  reservation: 'mk_contract_reserve_zkdh',
  checkIn: 'mk_house_chec_in_ckrzrdh',
  repair: 'mk_workorder_repair_ckbxrdh',
  clean: 'mk_workorder_clean_cksqrdh',
  distribution: 'mk_workorder_distribution_cksqrdh',
  universal: 'mk_workorder_universal_cksqrdh',
  complaint: undefined,
  payer: 'mk_finance_bill_flow_cksfkrdh',
  payee: 'mk_payment_apply_ckskrdh',
  appointment: 'mk_room_check_in_apply_cksqrdh',
} as const

export type PhoneOf = keyof typeof marks

/** The number as far as the person may see it. */
export const phoneFor = (me: Person, whose: PhoneOf, phone: string): string =>
  !marks[whose] || me.marks.has(marks[whose]) ? phone : maskPhone(phone)
