import type { NewRenter } from '@/areas/afterRent/api/applications'
import { addDays, endOfWholeMonths } from '@/areas/billPlan/rules/dates'
import type { CheckInRecord, Occupant } from '@/areas/checkIns/api'
import { fromOccupant, sharedDetails, toContactFields } from '@/areas/checkIns/rules/person'
import { occupantOf } from '@/areas/checkIns/rules/record'
import { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import type { ContractView } from '@/areas/tenantContracts/api/record'
import { emptyForm, type ContractForm } from '@/areas/tenantContracts/rules/convert'
import { risenRent } from '@/areas/tenantContracts/rules/entry'
import { stayingOn } from '@/areas/tenantContracts/rules/people'
import { DynamicPricing } from '@/areas/tenantContracts/rules/rent'
import { NO_RENT_FREE } from '@/areas/tenantContracts/rules/term'
import { noSegments } from '@/areas/billPlan/rules/periods'
import { formatDate } from '@/core/date'
import { moveKinds, type MoveKind } from '../codes'

/** The old house is left before the new one is paid for. From tomorrow on, the user says how long both are needed. */
export const leavingBefore = (beginTime: string, today: string) =>
  beginTime <= today ? { quiteDate: addDays(beginTime, -1), predictTime: today } : undefined

/** The last day that was paid for under the contract before this one. */
export const leftFor = ({ renterContractViewDTO: { beginTime } }: ContractView): string =>
  addDays(formatDate(beginTime), -1)

/** The contract that takes the place of `old`: for the rest of its term at the rent by then, or for a year where nothing is left of that. */
export function successorOf(
  kind: MoveKind,
  old: ContractForm,
  { contractPid, beginTime, today }: { contractPid: string; beginTime: string; today: string },
): ContractForm {
  const endTime = old.endTime > beginTime ? old.endTime : endOfWholeMonths(beginTime, 12)
  return {
    ...old,
    ...risenRent(old, beginTime),
    ...NO_RENT_FREE,
    ...noSegments(),
    ...{ contractPid, beginTime, endTime, predictBeginTime: beginTime, predictEndTime: endTime },
    ...{ contractNo: '', files: [], isRevertSign: undefined, isDynamicPricing: DynamicPricing.off, isTmallTrade: 0 },
    signType: moveKinds[kind].signType,
    signTime: today,
    // Another room is signed for on its department's usual template.
    templateId: kind === 'change' ? undefined : old.templateId,
    isProduceRentDeposit: 1,
    // The new department says whether its tenants may ask for invoices.
    isAllowApplyInvoice: 0,
    // Every deposit goes back with the settlement, so all fees are charged anew. One that was held is no longer fixed.
    otherExpenses: old.otherExpenses.map(fee => ({
      ...fee,
      ...{ isNotCalculate: undefined, beginTime: undefined, endTime: undefined },
      unEditable: fee.isNotCalculate ? undefined : fee.unEditable,
    })),
    signer: stayingOn(old.signer, { beginTime, endTime }),
  }
}

function partyOf(occupant: Occupant) {
  const person = fromOccupant(occupant)
  const { name, phone, gender = Sex.male, idNo: certificateNo, birthday, nation, maritalDate, interest } = person
  const contact = person.emergencyList.find(one => one.name)
  return {
    ...sharedDetails(person),
    ...{ name, phone, gender, certificateNo, birthday, nation, maritalDate, interest },
    ...(contact && toContactFields(contact)),
  }
}

/** A contract for a year with the people of a check-in. */
export function contractAfter(stay: CheckInRecord, beginTime: string): Partial<ContractForm> {
  const endTime = endOfWholeMonths(beginTime, 12)
  const occupant = occupantOf(stay)
  const { customerType = CustomerType.person, managerName, idType, phone, photos } = fromOccupant(occupant)
  const togetherList = stay.togetherPersonList.map(person => ({
    ...partyOf(person),
    ...{ certificationType: person.idType, fileDTOList: person.fileList, beginTime, endTime },
  }))
  return {
    ...{ beginTime, endTime, predictBeginTime: beginTime, predictEndTime: endTime },
    signer: {
      ...{ ...emptyForm('').signer, ...partyOf(occupant), customerType, photos, togetherList },
      ...(customerType === CustomerType.enterprise && { phone: '', managerName, managerPhone: phone }),
      certificateType: idType || CertificateKind.identityCard,
    },
  }
}

/** In a sublet nothing of the old tenant stays in the form. */
export const ofNewRenter = (renter: NewRenter = {}): Partial<ContractForm> => ({
  invoiceInfo: {},
  internalComment: undefined,
  signer: {
    ...emptyForm('').signer,
    name: renter.newRenterName ?? '',
    phone: renter.newRenterPhone ?? '',
    certificateType: renter.certificateType || CertificateKind.identityCard,
    certificateNo: renter.certificateNo ?? '',
  },
})
