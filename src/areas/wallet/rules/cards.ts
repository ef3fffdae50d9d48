/*
 * Decides, from a wallet's platform and holder type, how many bank cards it may bind, what the
 * card form checks and what is sent to bind a card. One `CardForm` feeds both `cardRules` and
 * `toCardBinding`, and each picks its own branch by platform. A field that a platform newly needs
 * must therefore be added to the matching branch of both, or it is asked for and not sent, or sent
 * blank.
 */
import type { FormRule } from '@/components/form/useForm'
import { isValidPhone } from '@/core/phone'
import type { CardBinding } from '../api/cards'
import { HolderType, Platform } from '../codes'

interface Wallet {
  id: string
  platform?: number
  userType: HolderType
}

/**
 * A wallet without a platform counts as limited too, since it equals neither exception.
 */
const limitsCards = ({ platform, userType }: Wallet) =>
  userType === HolderType.enterprise && platform !== Platform.allinpay && platform !== Platform.yeepay

/** Why no further card can be added to those that are bound. */
export const cardLimitProblem = (wallet: Wallet, bound: number): string | undefined =>
  limitsCards(wallet) && bound > 1 ? '企业钱包账户，仅支持绑定一张法人银行卡' : undefined

/** Whether it takes a company's account as well as personal cards. */
export const takesBothKinds = (wallet: Wallet): boolean =>
  wallet.userType === HolderType.enterprise && !limitsCards(wallet)

export const emptyCardForm = (isPublic: boolean) => ({
  isPublic,
  isCredit: false,
  cardholder: '',
  bankAccountName: '',
  idCardNo: '',
  bankCardNo: '',
  bankName: '',
  bankCode: '',
  branchBankName: '',
  branchNumber: '',
  bankReservedPhone: '',
  cvv2: '',
  validThru: '',
  verifyCode: '',
})
export type CardForm = ReturnType<typeof emptyCardForm>
type Rule = FormRule<CardForm>

/**
 * The year may have four digits or two and the tail before the last character two or three, so
 * this pattern alone also matches 16 and 17 characters (6+2+4+3+1 and 6+4+4+2+1). The length test
 * in `hasIdCardForm` leaves only 15 and 18.
 */
const ID_CARD = /^[1-9]\d{5}((1[89]|[23]\d)\d{2}|\d{2})(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{2,3}[\dXx]$/
const hasIdCardForm = (text: string) => ID_CARD.test(text) && [15, 18].includes(text.length)

const number: Rule = { field: 'bankCardNo', message: '请输入银行卡号!' }
const bank: Rule = { field: 'bankName', message: '请检查银行卡号是否输入正确!', test: form => form.bankName !== '' }
const phone = (message = '手机号码输入错误!', mainland?: RegExp): Rule[] => [
  { field: 'bankReservedPhone', message: '请输入银行预留手机号!' },
  { field: 'bankReservedPhone', message, test: form => isValidPhone(form.bankReservedPhone, mainland) },
]

/** What the wallet's platform asks for. The form shows the fields that have a rule. */
export function cardRules({ platform, userType }: Wallet, { isPublic, isCredit }: CardForm): Rule[] {
  if (platform === Platform.adapay) {
    const credit: Rule[] = [
      { field: 'cvv2', message: '请输入信用卡验证码!' },
      { field: 'validThru', message: '请输入信用卡有效期!' },
    ]
    return [number, ...phone(), ...(isCredit ? credit : [])]
  }
  // Takes in wallets without a platform. A company account is identified by its branch number, a
  // personal card by the reserved phone.
  if (platform !== Platform.yeepay) {
    const branchNumber: Rule = {
      field: 'branchNumber',
      message: '请输入12位数字!',
      test: form => /^\d{12}$/.test(form.branchNumber),
    }
    return [
      number,
      bank,
      { field: 'branchBankName', message: '请输入支行名称!' },
      ...(isPublic ? [branchNumber] : phone()),
    ]
  }
  if (userType !== HolderType.enterprise) return [number, bank]
  const code: Rule = { field: 'verifyCode', message: '请输入验证码' }
  return [
    { field: 'cardholder', message: '请输入持卡人姓名!' },
    ...(isPublic ? [] : phone('请输入正确的银行预留手机号!', /^1\d{10}$/)),
    { field: 'idCardNo', message: '请输入持卡人身份证号!' },
    { field: 'idCardNo', message: '请输入正确的持卡人身份证号!', test: form => hasIdCardForm(form.idCardNo) },
    number,
    bank,
    ...(isPublic ? [] : [code]),
  ]
}

export function toCardBinding({ id, platform, userType }: Wallet, form: CardForm): CardBinding {
  // Taking these five out of `details` keeps them from being sent by the spreads below; a branch
  // that wants one names it.
  const { isPublic, isCredit, bankCode, bankAccountName, verifyCode, ...details } = form
  const { bankCardNo, bankName, branchBankName, branchNumber, cardholder, idCardNo, bankReservedPhone } = details
  if (platform === Platform.allinpay)
    return { ...details, bankCode, bankAccountName, bindAccountId: id, isPublicAccount: Number(isPublic) }
  // The form can still hold a code and expiry typed before the user switched away from a credit
  // card. The blanks come after `details`, so they override those values.
  if (platform !== Platform.yeepay)
    return { ...details, bindAccountId: id, ...(!isCredit && { cvv2: '', validThru: '' }) }
  // Zero is the default for a personal card; the company branch sets 1 after the spread, and that
  // order matters.
  const card = { bindAccountId: id, bankCardNo, bankCode, bankName, isPublicAccount: 0 }
  if (userType !== HolderType.enterprise) return { ...card, branchBankName, branchNumber }
  return isPublic
    ? { ...card, isPublicAccount: 1, cardholder, idCardNo, bankAccountName }
    : { ...card, cardholder, idCardNo, bankReservedPhone, verifyCode }
}
