import { AccountKind, CertificateKind, CustomerType, DEBIT_CARD } from '@/areas/people/codes'
import { payeeLayouts, type Payee, type PayeeLayout } from '@/areas/people/rules/payee'
import type { EmployeePayee } from '@/core/api/staff'
import { filledOf } from '@/core/copy'
import { isIdCardNo } from '@/core/identity'
import { isValidPhone } from '@/core/phone'
import { withoutMasked } from '@/core/text'
import type { Payer } from '../api/bills'
import type { PayeeInfo } from '../api/settlement'

const { keys, idTypes, creditCodeType } = payeeLayouts.application
/** The names in a `PayeeInfo`. */
export const payeeInfoKeys = { ...keys, name: 'name', phone: 'phone' }
const MAINLAND = /^1\d{10}$/
const STRICT_PLATFORM = 1

export interface PayeeDemands {
  /** The company itself pays from its wallet, which reaches only persons' bank cards. */
  isAgentPayment: boolean
  storeWalletPlatform?: number
  /** Payees come from the company's books. */
  isLookedUp: boolean
}

const when = (isWrong: boolean, message: string) => (isWrong ? message : undefined)
const isBankCard = ({ accountType }: Payee) => accountType === AccountKind.bankCard

/** The payee of a bill, checked as the way of paying asks. */
export function billPayeeLayout({ isAgentPayment, storeWalletPlatform, isLookedUp }: PayeeDemands): PayeeLayout {
  const isStrict = isAgentPayment || storeWalletPlatform === STRICT_PLATFORM
  return {
    keys: payeeInfoKeys,
    idTypes,
    creditCodeType,
    labels: { idType: '收款方类型' },
    // Elsewhere a company may be reached at a number of any kind.
    takesAnyPhone: true,
    takesCardsOnly: isAgentPayment,
    checks: {
      idType: ({ idType }) =>
        when(isAgentPayment && idType === CustomerType.enterprise, '平台代付仅支持付给个人，请选择其他付款方式'),
      name: ({ name = '' }) =>
        when(isAgentPayment && !name, '请输入收款人姓名！') ?? when(name.length < 2, '收款人姓名不能少于2个汉字！'),
      phone: ({ phone }) => when(isStrict && !isValidPhone(phone, MAINLAND), '请输入收款人手机号！'),
      idNo: ({ idType, idNo }) =>
        idType === CustomerType.enterprise
          ? when(isStrict && !idNo, '请输入收款人营业执照！')
          : when(isStrict && !isIdCardNo(idNo), '请输入收款人身份证号！'),
      accountType: payee =>
        when(!payee.accountType, '请选择收款账号类型') ??
        when(isAgentPayment && !isBankCard(payee), '请输入收款人银行卡号！'),
      accountNo: ({ accountNo }) => when(!accountNo, '请输入收款账号！'),
      bank: ({ bank }) => when(!bank, '请输入所属银行！'),
      branch: ({ branch }) => when(isLookedUp && !branch, '请选择收款账号支行名称！'),
    },
  }
}

const [ACCOUNT_PROOF, AUTHORISATION] = [5, 7]

/** Where payees come from the books, the account needs proof, and another payee than the bill's an authorisation. */
export function annexDemands(payee: PayeeInfo, payerName: string): { subBizType: number; message: string }[] {
  return [
    { subBizType: ACCOUNT_PROOF, message: '请上传客户收款信息!' },
    ...(payee.name === payerName ? [] : [{ subBizType: AUTHORISATION, message: '请上传委托收款书 ！' }]),
  ]
}

/** The payer of a bill that is added or edited. */
export const payerLayout: PayeeLayout = {
  keys: {
    name: 'payerName',
    phone: 'payerPhone',
    idType: 'payerIdType',
    idNo: 'payerIdNo',
    accountType: 'paymentAccountType',
    cardType: 'bankAccountType',
    accountNo: 'paymentAccount',
    bank: 'bankName',
    branch: 'branchBankName',
  },
  idTypes: [
    { id: CertificateKind.identityCard, name: '身份证' },
    { id: CertificateKind.creditCode, name: '营业执照' },
  ],
  creditCodeLabel: '营业执照号',
  labels: { name: '姓名', phone: '电话', accountType: '账号类型', accountNo: '账号' },
  messages: { name: '请输入收/付款人姓名', phone: '请输入收/付款人电话', badPhone: '收/付款人电话格式错误' },
}

export const payerFields = Object.values(payerLayout.keys) as (keyof Payer)[]

export const newPayer = (): Required<Payer> => ({
  ...{ payerName: '', payerPhone: '', payerIdType: CertificateKind.identityCard, payerIdNo: '' },
  ...{ paymentAccountType: AccountKind.bankCard, bankAccountType: DEBIT_CARD, paymentAccount: '' },
  ...{ bankName: '', branchBankName: '' },
})

/** Somebody with the account that they are paid to, as far as their record is `known`. What came masked has to be typed. */
export function asPayer(entry: Partial<EmployeePayee>, known: Partial<EmployeePayee> = {}): Required<Payer> {
  const person = withoutMasked({ ...entry, ...filledOf(known) })
  const usual = newPayer()
  return {
    payerName: person.name ?? '',
    payerPhone: person.phone ?? '',
    payerIdType: person.idType || usual.payerIdType,
    payerIdNo: person.idCardNo ?? '',
    paymentAccountType: person.payeePaymentType || usual.paymentAccountType,
    bankAccountType: person.payeeBankAccountType || usual.bankAccountType,
    paymentAccount: person.payeePaymentNo ?? '',
    bankName: person.payeeBank ?? '',
    branchBankName: person.payeeSubBank ?? '',
  }
}

/** Only a bank card is of a kind and has a bank. */
export const accountOf = <Account extends Partial<Payer>>(payer: Account) =>
  payer.paymentAccountType === AccountKind.bankCard
    ? payer
    : { ...payer, bankAccountType: '' as const, bankName: '', branchBankName: '' }
