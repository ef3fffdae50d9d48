import type { Payer } from '@/areas/bills/api/bills'
import { filledOf } from '@/core/copy'
import type { OwnerContract } from './model'

/** Whom a contract names to be paid in the owner's place, and the account. */
export const payeeOf = ({ signer }: OwnerContract): Partial<Payer> =>
  filledOf({
    payerName: signer.payeeName,
    payerPhone: signer.payeePhone,
    ...(signer.payeeIdNo && { payerIdType: signer.payeeIdType, payerIdNo: signer.payeeIdNo }),
    paymentAccountType: signer.payeePaymentType,
    bankAccountType: signer.payeeBankAccountType,
    paymentAccount: signer.payeePaymentNo,
    bankName: signer.payeeBank,
    branchBankName: signer.payeeSubBank,
  })
