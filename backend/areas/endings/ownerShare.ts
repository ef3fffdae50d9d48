// An owner who shares in a house's income also shares in what a quit brings in or gives back.
import { FeeDirection } from '@/areas/bills/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { fail } from '../../context'
import type { Store } from '../../store'
import { isEarnestCredit } from '../billPlan/generator'
import { anyRoom } from '../houses/rooms'
import { isSplitOn } from '../ownerContracts/state'
import { isDeposit } from './lines'
import type { Leaver } from './model'
import { leaverOf } from './state'
import type { OwnerContract } from '../ownerContracts/model'
import { daysOf, standingShares } from '../ownerContracts/payouts'
import { sharesOf, withholdingsOf, type Income } from '../ownerContracts/shares'
import type { QuitPayee } from '@/areas/people/rules/payee'
import { formatDate } from '@/core/date'
import { formatYuan } from '@/core/money'

function sharingContract(store: Store, { kind, roomIds, rowId }: Leaver) {
  if (kind !== 'tenantContract' || roomIds.length !== 1 || rowId) return undefined
  return store.ownerContracts
    .by('home', anyRoom(store, roomIds[0])?.home.id)
    .findLast(({ ended, mode, begin }) => !ended && mode === OwnerMode.sharedRent && begin <= store.now())
}

const withoutDebts = { isOnline: false, commissionDue: 0, recoveryDue: 0 }

/** Undefined for what is no income: deposits, balances, and a reservation's deposit. */
function incomeOf(line: QuitLine, leavingDay: string): Income | undefined {
  const { feeSubjectId: subjectId = '', feeSubjectName: subjectName = '', billDetailExt: billed } = line
  if (isDeposit({ subjectId }) || isEarnestCredit({ subjectName }) || line.belongingMeterId || line.belongingDeviceType)
    return undefined
  const [day, lastDay] = [formatDate(line.beginDate) || leavingDay, formatDate(line.endDate) || leavingDay]
  const amount = line.amount ?? 0
  const money = signed(line.feeDirection, amount)
  const whole = (billed?.extOccurredMoney ?? 0) + (billed?.extNotOccurredMoney ?? 0) || amount
  return { subjectId, subjectName, day, lastDay, money, part: money / whole }
}

/** The owner's share of each of the tenant's lines, as a payment would be shared. Nothing is asked back that the owner never got. */
export function ownerLines(store: Store, leaver: Leaver, day: string, lines: readonly QuitLine[]): QuitLine[] {
  const contract = sharingContract(store, leaver)
  const config = contract?.details.ownerContractAllocationConfig
  if (!contract || !config) return []
  const shares = standingShares(store, contract)
  const received = shares.flatMap(({ incomes }) => incomes)
  const wasShared = ({ subjectId }: Income) =>
    shares.some(one => one.tenantContractId === leaver.id && one.incomes.some(its => its.subjectId === subjectId))

  return lines.flatMap(line => {
    const income = incomeOf(line, day)
    const counts = income && (income.money < 0 ? wasShared(income) : isSplitOn(contract))
    const shared = counts ? sharesOf(contract.details, daysOf(contract), income, received) : []
    const share = sumOf(shared, one => one.share)
    if (!income || !share) return []
    received.push(...shared)
    const fee = sumOf(withholdingsOf(config, shared, { ...withoutDebts, part: income.part }), ({ money }) => money)
    const { feeSubjectId, feeSubjectName, beginDate, endDate } = line
    const percent = Number(((100 * share) / sumOf(shared, one => one.money)).toFixed(1))
    return {
      ...{ feeSubjectId, feeSubjectName, beginDate, endDate },
      feeDirection: share > fee ? FeeDirection.pay : FeeDirection.receive,
      amount: Math.abs(share - fee),
      comment: `租客退租，业主分成${percent}%${fee ? `，已减公寓管理费${formatYuan(Math.abs(fee))}` : ''}`,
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

const payeeOfOwner = ({ signer }: OwnerContract): QuitPayee => ({
  paymentName: signer.payeeName,
  paymentPhone: signer.payeePhone,
  ...(signer.payeeIdNo && { paymentIdType: signer.payeeIdType, paymentIdNo: signer.payeeIdNo }),
  paymentType: signer.payeePaymentType,
  bankAccountType: signer.payeeBankAccountType,
  paymentNo: signer.payeePaymentNo,
  bank: signer.payeeBank,
  subBank: signer.payeeSubBank,
})
