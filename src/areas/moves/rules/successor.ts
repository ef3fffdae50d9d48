import type { NewRenter } from '@/areas/afterRent/api/applications'
import { endOfWholeMonths } from '@/areas/billPlan/rules/dates'
import { CertificateKind } from '@/areas/people/codes'
import { emptyForm, type ContractForm } from '@/areas/tenantContracts/rules/convert'
import { NO_RENT_FREE } from '@/areas/tenantContracts/rules/term'
import { noSegments } from '@/areas/tenantContracts/rules/periods'
import { moveKinds, type MoveKind } from '../codes'

/** The contract that takes the place of `old`: for the rest of its term, or for a year where nothing is left of that. */
export function successorOf(
  kind: MoveKind,
  old: ContractForm,
  { contractPid, beginTime, today }: { contractPid: string; beginTime: string; today: string },
): ContractForm {
  const endTime = old.endTime > beginTime ? old.endTime : endOfWholeMonths(beginTime, 12)
  const togetherList = old.signer.togetherList.map(person => ({ ...person, beginTime, endTime }))
  return {
    ...old,
    ...NO_RENT_FREE,
    ...noSegments(),
    ...{ contractPid, beginTime, endTime, predictBeginTime: beginTime, predictEndTime: endTime },
    ...{ contractNo: '', files: [], isRevertSign: undefined, isDynamicPricing: undefined, isTmallTrade: 0 },
    signType: moveKinds[kind].signType,
    signTime: today,
    isProduceRentDeposit: 1,
    // Every deposit goes back with the settlement, so all fees are charged anew.
    otherExpenses: old.otherExpenses.map(fee => ({
      ...fee,
      ...{ isNotCalculate: undefined, beginTime: undefined, endTime: undefined },
    })),
    signer: { ...old.signer, togetherList },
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
