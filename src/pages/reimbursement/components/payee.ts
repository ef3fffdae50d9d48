import type { ClaimParties } from '@/areas/payments/api/claims'
import { CertificateKind } from '@/areas/people/codes'
import { employeeViewInfo, type EmployeePayee } from '@/core/api/staff'
import { update } from '@/core/copy'
import { okReply } from '@/core/request'

/**
 * Makes an employee the payee, with nothing left of the former one. Whoever may not read a colleague's account gets
 * only their name, and types the rest.
 */
export async function takePayee(form: ClaimParties, { id, name, phone }: { id: string; name: string; phone?: string }) {
  const known: Partial<EmployeePayee> = (await okReply(employeeViewInfo({ id }, { silent: true })))?.data ?? {}
  update(form, {
    payerName: known.name ?? name,
    payerPhone: known.phone ?? phone ?? '',
    payerIdType: known.idType ?? CertificateKind.identityCard,
    payerIdNo: known.idCardNo ?? '',
    paymentAccountType: known.payeePaymentType,
    bankAccountType: known.payeeBankAccountType,
    paymentAccount: known.payeePaymentNo ?? '',
    bankName: known.payeeBank ?? '',
    branchBankName: known.payeeSubBank ?? '',
  })
}
