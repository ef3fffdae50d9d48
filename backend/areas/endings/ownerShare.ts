// An owner who shares in a house's income also shares in what a quit brings in or gives back.
import { FeeDirection } from '@/areas/bills/codes'
import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import { WHOLE_SHARE } from '@/areas/fees/codes'
import { ShareType } from '@/areas/ownerContracts/codes'
import { fail } from '../../context'
import type { Store } from '../../store'
import { anyRoom } from '../houses/rooms'
import { isSplitOn } from '../ownerContracts/state'
import { isDeposit } from './lines'
import type { Leaver } from './model'
import { leaverOf } from './state'
import type { OwnerContract } from '../ownerContracts/model'
import type { QuitPayee } from '@/areas/people/rules/payee'

function sharingContract(store: Store, { kind, roomIds, rowId }: Leaver) {
  if (kind !== 'tenantContract' || roomIds.length !== 1 || rowId) return undefined
  return store.ownerContracts.by('home', anyRoom(store, roomIds[0])?.home.id).find(one => !one.ended && isSplitOn(one))
}

/** The owner's percentage of each of the tenant's lines, the other way round. Deposits and balances are no income. */
export function ownerLines(store: Store, leaver: Leaver, day: string, lines: readonly QuitLine[]): QuitLine[] {
  const periods = sharingContract(store, leaver)?.details.ownerContractAllocationConfig?.allocationDetailList ?? []
  const period = periods.findLast(({ beginDate = '' }) => beginDate <= day)
  return lines.flatMap(line => {
    const { feeSubjectId = '', feeSubjectName, beginDate, endDate } = line
    const rule = period?.costAllocationList.find(one => period.isWholeAllocation || one.feeSubjectId === feeSubjectId)
    const isIncome = !isDeposit({ subjectId: feeSubjectId }) && !line.belongingMeterId && !line.belongingAccount
    if (!isIncome || rule?.type !== ShareType.percent || !rule.value) return []
    return {
      ...{ feeSubjectId, feeSubjectName, beginDate, endDate },
      feeDirection: line.feeDirection === FeeDirection.receive ? FeeDirection.pay : FeeDirection.receive,
      amount: Math.round((line.amount! * rule.value) / WHOLE_SHARE),
      comment: `租客退租，业主分成${rule.value / 100}%`,
    }
  })
}

/** The owner's side of a tenant's quit, as a settlement of its own. Undefined where it has no lines. */
export function ownerSide(store: Store, leaver: Leaver, request: QuitRequest): [Leaver, QuitRequest] | undefined {
  const { ownerBillDetails: billDetails, terminateType, quiteDate, predictTime } = request
  if (!billDetails?.length) return undefined
  const contract = sharingContract(store, leaver) ?? fail('该房源没有分账的业主合同，请重新计算费用')
  return [
    { ...leaverOf(store, 'ownerContract', contract.id), begin: leaver.begin },
    {
      ...{ id: contract.id, terminateType, quiteDate, predictTime, billDetails },
      ...payeeOfOwner(contract),
      renterPayMethodType: request.ownerPayMethodType,
      renterPayInfo: request.ownerPayInfo,
      badDebtReason: request.ownerPayMethodRemark,
    },
  ]
}

export const payeeOfOwner = ({ signer }: OwnerContract): QuitPayee => ({
  paymentName: signer.payeeName,
  paymentPhone: signer.payeePhone,
  ...(signer.payeeIdNo && { paymentIdType: signer.payeeIdType, paymentIdNo: signer.payeeIdNo }),
  paymentType: signer.payeePaymentType,
  bankAccountType: signer.payeeBankAccountType,
  paymentNo: signer.payeePaymentNo,
  bank: signer.payeeBank,
  subBank: signer.payeeSubBank,
})
