import type { HeldMarks, Mark } from '@/core/marks'
import { BillParty } from '../codes'

/** The kinds of bill that can be added by hand, in the order in which they are offered, and the right to each. */
export const addingMarks = new Map<BillParty, Mark>([
  [BillParty.tenant, 'mk_finance_bill_czkk'],
  [BillParty.house, 'mk_finance_bill_cfyk'],
  [BillParty.owner, 'mk_finance_bill_cyzk'],
  [BillParty.checkIn, 'mk_finance_bill_crzk'],
  [BillParty.employee, 'mk_finance_bill_cygk'],
  [BillParty.project, 'mk_finance_bill_cxmk'],
  [BillParty.other, 'mk_finance_bill_cqtk'],
])

/** The kind that the form opens with; `passedOver` are those that the edition never begins with. */
export const defaultParty = (marks: HeldMarks, passedOver: readonly BillParty[] = []): BillParty =>
  [BillParty.tenant, BillParty.house, BillParty.owner, BillParty.other, BillParty.employee].find(
    party => marks.has(addingMarks.get(party)!) && !passedOver.includes(party),
  ) ?? BillParty.tenant

/** Only tenants and occupants are urged. */
export const canBeUrged = (bizType: number) => bizType === BillParty.tenant || bizType === BillParty.checkIn

/** Tenants' and owners' numbers need a right. */
export const phoneMarks: Record<number, Mark> = {
  [BillParty.tenant]: 'mk_contract_tenant_zkdh',
  [BillParty.owner]: 'mk_contract_owner_yzdh',
  [BillParty.split]: 'mk_contract_owner_yzdh',
}
