import { AccountKind, CertificateKind, CustomerType, DEBIT_CARD } from '@/areas/people/codes'
import { normalizeCertificateNo } from '@/core/certificate'
import { parseDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { withoutMasked } from '@/core/text'
import type { BillFee, Payer } from '../api/bills'
import type { PayeeInfo, PreHandleBill, SettleLine } from '../api/settlement'
import { Rest } from '../codes'
import { signedSum } from './amounts'

/** A fee line with what is to be settled of it now. */
export interface DraftLine extends BillFee {
  money?: Fen | null
  solution: Rest
}

/** Gateways may leave out that nothing is open. */
export const toDraft = ({ notOccurredMoney = 0, ...line }: BillFee): DraftLine => ({
  ...line,
  notOccurredMoney,
  money: notOccurredMoney,
  solution: Rest.remind,
})

export const restOf = ({ notOccurredMoney, money }: DraftLine): Fen => notOccurredMoney - (money ?? 0)

const keepsRest = (line: DraftLine) => restOf(line) > 0 && line.solution === Rest.remind

export function settlementTotals(lines: readonly DraftLine[], couponAmount: Fen = 0) {
  return {
    open: signedSum(lines, line => line.notOccurredMoney),
    now: signedSum(lines, line => line.money) - couponAmount,
    kept: signedSum(lines.filter(keepsRest), restOf),
    waived: signedSum(
      lines.filter(line => !keepsRest(line)),
      restOf,
    ),
  }
}

const toSettleLine = (line: DraftLine): SettleLine => ({
  billDetailId: line.id,
  money: line.money ?? 0,
  solution: restOf(line) === 0 ? Rest.remind : line.solution,
  feeDirection: line.feeDirection,
  feeSubjectId: line.feeSubjectId,
})

/** A line that has nothing open is sent with nothing on it. */
export const toSettleLines = (lines: readonly DraftLine[]): SettleLine[] => lines.map(toSettleLine)

/** For the agent payment, which takes the lines with all that they say. */
export const toAgentLines = (lines: readonly DraftLine[]): (SettleLine & BillFee)[] =>
  lines.map(line => ({ ...line, billDetailId: line.id, money: line.money ?? 0 }))

/** What is outstanding of a bill; negative where it is to be paid. */
export const outstandingOf = ({ detailList }: Pick<PreHandleBill, 'detailList'>): Fen =>
  signedSum(detailList, line => line.notOccurredMoney)

/** Another text once something was booked on the bill. */
export const standingOf = ({ detailList }: PreHandleBill): string =>
  detailList.map(line => line.notOccurredMoney).join()

/** When the payer is reminded of what stays open: at once unless a day was chosen. A deposit has its day also when it is paid. */
export const remindDateOf = (
  lines: readonly DraftLine[],
  chosenDay: string | undefined,
  now: number,
  isDeposit = false,
): number | null =>
  lines.some(line => (isDeposit ? line.solution === Rest.remind : keepsRest(line)))
    ? (parseDate(chosenDay)?.getTime() ?? now)
    : null

export function walletLabel({ alias, name, phone }: { alias?: string; name?: string; phone?: string }): string {
  const holder = [name, phone].filter(Boolean).join('-')
  return alias ? `${alias}(${holder})` : holder
}

export function presetWallet(bill: PreHandleBill) {
  const holder = bill.extensionAttr.recvWalletAccountId ? bill.extensionAttr : bill
  const { recvWalletAccountId: id, recvWalletName: name, recvWalletPhone: phone } = holder
  return id ? { id, label: walletLabel({ alias: bill.recvWalletAlias, name, phone }) } : undefined
}

export const newCard: PayeeInfo = {
  ...{ paymentAccountType: AccountKind.bankCard, bankAccountType: DEBIT_CARD },
  ...{ bankCardNo: '', bankName: '', branchBankName: '' },
}

/** Whom a bill pays. Where payees come from the company's books, only the account is taken over. */
export function payeeOf(bill: Payer, isLookedUp: boolean): PayeeInfo {
  const isEnterprise = bill.payerIdType === CertificateKind.creditCode
  const hasNumber = isEnterprise || bill.payerIdType === CertificateKind.identityCard
  const payeeType = isEnterprise ? CustomerType.enterprise : CustomerType.person
  const idNo = hasNumber
    ? normalizeCertificateNo(bill.payerIdNo, payeeType, { creditCodeType: CustomerType.enterprise })
    : ''
  return withoutMasked({
    payeeType,
    ...(!isLookedUp && { name: bill.payerName, phone: bill.payerPhone, idNo }),
    paymentAccountType: bill.paymentAccountType,
    bankAccountType: bill.bankAccountType || DEBIT_CARD,
    bankCardNo: bill.paymentAccount,
    bankName: bill.bankName,
    branchBankName: bill.branchBankName,
  })
}
