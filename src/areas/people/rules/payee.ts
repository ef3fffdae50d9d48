import type { FormRule } from '@/components/form/useForm'
import { validateCertificateNo } from '@/core/certificate'
import { pick } from '@/core/copy'
import { isLocked, isRequired, type FieldSetting } from '@/core/fieldConfig'
import { isGoodPhone } from '@/core/phone'
import { AccountKind, CertificateKind, CustomerType } from '../codes'
import { payeeCertificateKinds } from './options'

/** Who gets or pays money, and through which account. */
export interface Payee {
  idType?: number
  name?: string
  phone?: string
  idNo?: string
  accountType?: number
  /** Like `bank` and `branch`, only for bank cards. */
  cardType?: number
  accountNo?: string
  bank?: string
  branch?: string
}

export type PayeeField = keyof Payee

/** Nobody could be asked for the bank of a card. */
export const BANK_UNKNOWN = '未能查询所属银行，请自行填写'

/** How one kind of record holds a payee, and the words of its form. */
export interface PayeeLayout {
  /** The record's names for the fields, in the order of the rows. What is left out has no row. */
  keys: Partial<Record<PayeeField, string>>
  idTypes?: readonly { id: number; name: string }[]
  /** What stands for an enterprise in `idTypes`, where that isn't 5. */
  creditCodeType?: number
  /** Names a credit code in messages. */
  creditCodeLabel?: string
  labels?: Partial<Record<PayeeField, string>>
  /** Said when a required field is empty; `enterpriseNo` for an enterprise's number, `badPhone` for a wrong phone. */
  messages?: Partial<Record<PayeeField | 'enterpriseNo' | 'badPhone', string>>
  /** A landline will do. */
  takesAnyPhone?: boolean
  /** The certificate's number goes as it stands. */
  takesAnyNumber?: boolean
  /** Nothing can be paid to accounts of another kind. */
  takesCardsOnly?: boolean
  /** A photo of the identity card fills in the name, too. */
  scansName?: boolean
  /** How many characters an account number may have, where that isn't 50. */
  longestAccountNo?: number
  /** Further checks of a field: what is wrong, if anything. */
  checks?: Partial<Record<PayeeField, (payee: Payee) => string | undefined>>
  /** Leaving the account number looks its bank up, and says this when there is none. `PayeeFields` then demands it. */
  unknownCard?: string
  /** Where the record keeps the payee's sex. Their identity card is verified when it has been typed, and tells it. */
  sexKey?: string
  /** Said at once when the number of an identity card is required and left empty; elsewhere the save says so. */
  emptyNo?: string
}

/** The payee of a contract's end; signers have the same account fields. */
export interface QuitPayee {
  paymentName?: string
  paymentPhone?: string
  paymentIdType?: number
  paymentIdNo?: string
  paymentType?: number
  bankAccountType?: number
  paymentNo?: string
  bank?: string
  subBank?: string
}

const signerAccount = {
  accountType: 'paymentType',
  cardType: 'bankAccountType',
  accountNo: 'paymentNo',
  bank: 'bank',
  branch: 'subBank',
}

export const payeeLayouts = {
  account: { keys: signerAccount },
  quit: {
    keys: {
      name: 'paymentName',
      phone: 'paymentPhone',
      idType: 'paymentIdType',
      idNo: 'paymentIdNo',
      ...signerAccount,
    },
  },
  /** A check-out has no room for the kind of a card, nor for the branch of its bank. */
  checkOut: {
    keys: {
      name: 'paymentName',
      phone: 'paymentPhone',
      idType: 'paymentIdType',
      idNo: 'paymentIdNo',
      accountType: 'paymentType',
      accountNo: 'paymentNo',
      bank: 'bank',
    },
  },
  /** The owner's payee on a contract. */
  owner: {
    keys: {
      name: 'payeeName',
      phone: 'payeePhone',
      idType: 'payeeIdType',
      idNo: 'payeeIdNo',
      accountType: 'payeePaymentType',
      cardType: 'payeeBankAccountType',
      accountNo: 'payeePaymentNo',
      bank: 'payeeBank',
      branch: 'payeeSubBank',
    },
    messages: { idNo: '请输入证件号', badPhone: '手机号码输入错误!' },
    sexKey: 'payeeGender',
    unknownCard: '银行卡输入有误',
  },
  /** Of an application for payment. */
  application: {
    keys: {
      idType: 'payeeType',
      name: 'payeeName',
      phone: 'payeePhone',
      idNo: 'idNo',
      accountType: 'paymentAccountType',
      cardType: 'bankAccountType',
      accountNo: 'bankCardNo',
      bank: 'bankName',
      branch: 'branchBankName',
    },
    idTypes: [
      { id: CustomerType.person, name: '个人' },
      { id: CustomerType.enterprise, name: '企业' },
    ],
    creditCodeType: CustomerType.enterprise,
    creditCodeLabel: '营业执照号',
    labels: { idType: '收款方类型', name: '收款方名称', phone: '电话' },
    messages: {
      idType: '请选择收款方类型',
      name: '请输入收款方名称',
      phone: '请输入电话',
      badPhone: '电话格式错误',
      idNo: '请输入身份证号',
      enterpriseNo: '请输入营业执照',
      accountType: '请选择收款账号类型',
      accountNo: '请输入收款账号',
      bank: '请输入所属银行',
    },
  },
} satisfies Record<string, PayeeLayout>

const usualMessages = {
  idType: '请选择收款人证件类型!',
  name: '请输入收款人姓名!',
  phone: '请输入收款人电话!',
  badPhone: '收款人电话格式错误!',
  idNo: '请输入收款人证件信息!',
  accountType: '请输入收款账号类型!',
  cardType: '请选择银行卡类型!',
  accountNo: '请输入收款账号!',
  bank: '请输入所属银行!',
  branch: '请选择收款账号支行名称！',
}

const fieldsOf = ({ keys }: PayeeLayout) => Object.keys(keys) as PayeeField[]

/** The payee within a record. */
export const readPayee = (record: object, layout: PayeeLayout): Payee =>
  Object.fromEntries(fieldsOf(layout).map(field => [field, (record as Record<string, unknown>)[layout.keys[field]!]]))

/** A payee, or a part of one, under a record's names. */
export const payeePatch = (payee: Payee, layout: PayeeLayout): object =>
  Object.fromEntries(fieldsOf(layout).flatMap(field => (field in payee ? [[layout.keys[field], payee[field]]] : [])))

export const idTypesOf = (layout: PayeeLayout) => layout.idTypes ?? payeeCertificateKinds
export const isEnterprise = ({ idType }: Payee, layout: PayeeLayout) =>
  Number(idType) === (layout.creditCodeType ?? CertificateKind.creditCode)
export const isBankCard = ({ accountType }: Payee) => Number(accountType) === AccountKind.bankCard

const isNoCard = (kind: number | string | undefined) => Boolean(kind) && Number(kind) !== AccountKind.bankCard

/** What was entered for a card is out of sight beside any other account, and doesn't go out with that. */
export const withoutCard = (
  person: Partial<Record<'paymentType' | 'payeePaymentType' | 'paymentAccountType', number | string>>,
) => ({
  ...(isNoCard(person.paymentType) && { bank: '', subBank: '' }),
  ...(isNoCard(person.payeePaymentType) && { payeeBank: '', payeeSubBank: '' }),
  ...(isNoCard(person.paymentAccountType) && { bankName: '', branchBankName: '' }),
})

const ofBankCards: PayeeField[] = ['cardType', 'bank', 'branch']

export const shownFields = (payee: Payee, layout: PayeeLayout): PayeeField[] =>
  fieldsOf(layout).filter(field => isBankCard(payee) || !ofBankCards.includes(field))

/** The fields that hold something. A kind of 0 means that none was chosen. */
export const filledFields = (payee: Payee): PayeeField[] =>
  (Object.keys(payee) as PayeeField[]).filter(field => Boolean(payee[field]) && String(payee[field]).trim() !== '')

/** What changes where a payee is filled in from elsewhere. Nothing of somebody else stays, nor of another account. */
export function payeeFilledFrom(present: Payee, sent: Payee): Payee {
  // A bank says that it is a card where the kind of account doesn't.
  const source = sent.bank && !Number(sent.accountType) ? { ...sent, accountType: AccountKind.bankCard } : sent
  const given = filledFields(source).filter(field => isBankCard(source) || !ofBankCards.includes(field))
  const isOther = (field: PayeeField) => given.includes(field) && source[field] !== present[field]
  return {
    ...(isOther('name') && { phone: '', idNo: '' }),
    ...((isOther('name') || isOther('accountNo')) && { accountNo: '', bank: '', branch: '' }),
    ...pick(source, given),
  }
}

/** The rules for the payee as the record holds it now; `useForm` takes them from a getter. */
export function payeeRules<Model extends object>(
  record: Model,
  layout: PayeeLayout,
  required: readonly PayeeField[] = [],
): FormRule<Model>[] {
  const payee = readPayee(record, layout)
  const { creditCodeType, creditCodeLabel } = layout
  const messages = { ...usualMessages, ...layout.messages }
  const enterprise = isEnterprise(payee, layout)

  const missing = (field: PayeeField) => {
    if (!required.includes(field) || filledFields(payee).includes(field)) return ''
    return (field === 'idNo' && enterprise && messages.enterpriseNo) || messages[field]
  }
  const wrong = (field: PayeeField) =>
    field === 'phone' && !layout.takesAnyPhone && payee.phone && !isGoodPhone(payee.phone)
      ? messages.badPhone
      : layout.checks?.[field]?.(payee)

  const wrongNumber = () =>
    validateCertificateNo(payee.idNo, payee.idType, enterprise ? creditCodeLabel : '', { creditCodeType })
  const problems: [PayeeField, string | undefined][] = [
    ['idNo', layout.takesAnyNumber ? undefined : wrongNumber()],
    ...shownFields(payee, layout).map((field): [PayeeField, string | undefined] => [
      field,
      missing(field) || wrong(field),
    ]),
  ]
  return problems.flatMap(([field, message]) =>
    message ? [{ field: layout.keys[field] as keyof Model & string, message, test: () => false }] : [],
  )
}

export type QuitPayeeSettings = Partial<
  Record<'paymentName' | 'paymentPhone' | 'paymentIdType' | 'paymentType', FieldSetting<number | string>>
>

export interface PayeeLimits {
  required: PayeeField[]
  locked: PayeeField[]
}

/** What the settings of a contract's end require and lock of its payee. */
export function quitPayeeLimits(settings: QuitPayeeSettings, payee: QuitPayee = {}): PayeeLimits {
  const { paymentName, paymentPhone, paymentIdType, paymentType } = settings
  const where = (holds: boolean, ...fields: PayeeField[]) => (holds ? fields : [])
  return {
    required: [
      ...where(isRequired(paymentName), 'name'),
      ...where(isRequired(paymentPhone), 'phone'),
      ...where(isRequired(paymentIdType), 'idNo'),
      ...where(isRequired(paymentType), 'accountType', 'accountNo', 'bank'),
    ],
    locked: [
      ...where(isLocked(paymentName), 'name'),
      ...where(isLocked(paymentPhone), 'phone'),
      ...where(isLocked(paymentIdType), 'idType'),
      // A company that pays to bank cards alone can't use an account of another kind as it stands.
      ...where(isLocked(paymentType) && isBankCard(readPayee(payee, payeeLayouts.quit)), 'accountType'),
    ],
  }
}
