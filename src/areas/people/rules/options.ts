import { optionLists, type OptionRow } from '@/core/options'
import { CertificateKind, CustomerType, Sex } from '../codes'

// The choices that forms about people offer, for `PickerSelect` and for the columns of a section.

const kinds = (ids: readonly number[]): OptionRow[] => optionLists.idTypeData.filter(({ id }) => ids.includes(id))
const withTextIds = (rows: readonly OptionRow[]) => rows.map(({ id, name }) => ({ id: String(id), name }))

const { employeeNumber: _employeeNumber, studentCard: _studentCard, ...offered } = CertificateKind
export const certificateKinds = kinds(Object.values(offered))
/** With the kind that a record has already, which a form may offer no more. */
export const certificateKindsWith = (present: number | undefined): OptionRow[] =>
  kinds([...Object.values(offered), Number(present)])
/** Whoever signs for an enterprise is a person. */
export const principalCertificateKinds = certificateKinds.filter(({ id }) => id !== CertificateKind.creditCode)
export const payeeCertificateKinds = kinds([CertificateKind.identityCard, CertificateKind.creditCode])

export const accountKinds = optionLists.payData
export const cardKinds = optionLists.bankAccountTypeData
export const maritalStatuses = optionLists.marriageData
export const politicalStatusList = optionLists.politicalData
/** Records keep these two as text. */
export const professionList = withTextIds(optionLists.professionData)
export const relationList = withTextIds(optionLists.relationData)
/** Records keep the name itself. */
export const ethnicGroups = optionLists.nationData.map(({ name }) => name)

export const sexes = [
  { label: '男', value: Sex.male },
  { label: '女', value: Sex.female },
]
export const customerTypes = [
  { label: '个人客户', value: CustomerType.person },
  { label: '企业客户', value: CustomerType.enterprise },
]
