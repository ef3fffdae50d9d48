import type { EnterpriseMember, Member, MemberAccount } from '@/areas/people/api/customers'
import { photoFiles, photoSchemes, photosFromFiles } from '@/areas/people/rules/photos'
import { parseDate } from '@/core/date'
import { filesByIds } from '../../core/files'
import type { Store } from '../../store'
import type { Customer } from './model'

export const customerTags = ['老客户', '准时缴费', '养宠物', '应届毕业生', '企业员工', '重点关注'].map(
  (name, index) => ({
    id: `customerTag-${index + 1}`,
    name,
  }),
)

export function accountOf(customer: Customer | undefined): MemberAccount | undefined {
  if (!customer?.profile?.paymentNo) return undefined
  const { paymentType, paymentNo, bank, subBank, bankAccountType } = customer.profile
  return { paymentType, paymentNo, bank, subBank, bankAccountType }
}

export function toMember(store: Store, { profile = {}, ...customer }: Customer): Member {
  const { birthday, maritalDate, interest, customerLableList, fileIds, ...details } = profile
  return {
    ...details,
    ...customer,
    birthday: parseDate(birthday)?.getTime(),
    maritalDate: parseDate(maritalDate)?.getTime(),
    ...(!details.payeePaymentNo && {
      payeePaymentType: details.paymentType,
      payeePaymentNo: details.paymentNo,
      payeeBank: details.bank,
      payeeSubBank: details.subBank,
      payeeBankAccountType: details.bankAccountType,
    }),
    customerLable: customerLableList?.join(),
    interest: interest?.join(),
    fileList: filesByIds(store, fileIds),
  }
}

export function toEnterpriseMember(store: Store, customer: Customer): EnterpriseMember {
  const { profile = {}, managerName, managerPhone, ...company } = customer
  const { principalGender, principalIdType, principalIdNo, fileIds, ...details } = profile
  const fileList = filesByIds(store, fileIds)
  const ofPrincipal = photoFiles(photosFromFiles(fileList, photoSchemes.principal), photoSchemes.storedPrincipal)
  return {
    ...company,
    ...details,
    fileList,
    manageInfo: { managerName, managerPhone, principalGender, principalIdType, principalIdNo, fileList: ofPrincipal },
  }
}
