import type { PaymentWords } from '@/areas/fees/rules/payment'
import { certificateKinds } from '@/areas/people/rules/options'
import { payeeLayouts, type PayeeLayout } from '@/areas/people/rules/payee'

/** What a form of an ending is about, and what it says when something is missing. */
export interface QuitWords {
  party: string
  /** Who may bear a part of the settlement. */
  lessee?: string
  step: string
  term: string
  day: string
  noDay: string
  beforeBegin: string
  confirmation: string
  payment: PaymentWords & { mark: string }
}

export const tenantWords: QuitWords = {
  party: '租客',
  lessee: '框架合同',
  step: '退租',
  term: '租期',
  day: '实际离房日期',
  noDay: '请输入实际离房日期!',
  beforeBegin: '实际离房日期不能小于合同开始日期!',
  confirmation: '邀请租客确认',
  payment: { mark: '!', methodLabel: '支付途径' },
}

export const ownerWords: QuitWords = {
  ...tenantWords,
  party: '业主',
  lessee: undefined,
  term: '托管期',
  day: '退租日期',
  noDay: '请选择退租日期!',
  confirmation: '邀请业主确认',
  payment: { ...tenantWords.payment, noDate: '请输入支付日期' },
}

export const stayWords: QuitWords = {
  party: '入住人',
  lessee: '承租方',
  step: '退房',
  term: '租期',
  day: '实际离房日期',
  noDay: '请选择实际离房日期',
  beforeBegin: '退租日期不能小于入住开始日期!',
  confirmation: '邀请入住人签署退租协议',
  payment: { mark: '', methodLabel: '支付途径', dateLabel: '实收时间' },
}

const incomplete = '请完善租客退租账号信息!'

export const tenantPayee: PayeeLayout = {
  ...payeeLayouts.quit,
  messages: Object.fromEntries(Object.keys(payeeLayouts.quit.keys).map(field => [field, incomplete])),
  // Its editor asks for a right one; a number that is on record doesn't hold the quit up.
  takesAnyPhone: true,
}

export const ownerPayee: PayeeLayout = {
  ...payeeLayouts.quit,
  idTypes: certificateKinds,
  messages: { badPhone: '退租收款人电话格式错误!' },
}

export const stayPayee: PayeeLayout = {
  ...payeeLayouts.checkOut,
  labels: { accountType: '退款账号类型', accountNo: '退款账号', bank: '银行名称' },
  messages: {
    name: '请输入收款人姓名',
    phone: '请输入收款人电话',
    badPhone: '收款人电话格式错误',
    idNo: '请输入收款人证件信息',
    accountType: '请选择退款账号类型',
    accountNo: '请输入退款账号',
    bank: '请输入银行名称',
  },
}
