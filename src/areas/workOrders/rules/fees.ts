import type { Fen } from '@/core/money'
import type { ExpenseItem, Finisher, Payee } from '../api/records'
import { nameIn, Undertaker } from '../codes'
import type { FeeStage } from './decisions'

export const undertakers = [
  { id: Undertaker.tenant, name: '租客', tip: '账单归属于租客合同（含大客户合同）' },
  { id: Undertaker.owner, name: '业主', tip: '账单归属于业主合同' },
  { id: Undertaker.company, name: '公司', tip: '账单归属于出租企业（即系统方）' },
  { id: Undertaker.occupant, name: '入住', tip: '账单归属于大客户合同下的入住人' },
]
export const undertakerTips = undertakers.map(({ name, tip }) => `${name}：${tip}`)

export const isPaidOut = (row: ExpenseItem) => Number(row.undertaker) === Undertaker.company

/** What the company receives counts up, what it pays counts down. */
export const signedAmount = (row: ExpenseItem): Fen => Math.abs(row.money ?? 0) * (isPaidOut(row) ? -1 : 1) || 0
export const feeTotal = (rows: readonly ExpenseItem[]): Fen => rows.reduce((sum, row) => sum + signedAmount(row), 0)

export const undertakerName = (row: ExpenseItem) => row.undertakerName || nameIn(undertakers, Number(row.undertaker))
export const payeeText = ({ payName, payPhone }: Payee) =>
  payName ? [payName, payPhone].filter(Boolean).join('-') : ''

/** "公司·朱师傅-139…" */
export const bearerText = (row: ExpenseItem): string =>
  [undertakerName(row) ?? '-', isPaidOut(row) && payeeText(row)].filter(Boolean).join('·')

/** The company has preset it, and it stays. */
export const isPreset = (row: ExpenseItem) =>
  [row.undertakerUnEditable, row.feeSubjectIdUnEditable, row.moneyUnEditable].includes(1)

/** What the company pays may be recorded as less than nothing. */
const hasAmount = ({ money }: ExpenseItem, takesZero: boolean) =>
  typeof money === 'number' && (takesZero || money !== 0)

export const isComplete = (row: ExpenseItem, takesZero = true) =>
  !!row.feeSubjectId && !!row.undertaker && hasAmount(row, takesZero)

/** A preset row can't be removed, so what is locked in it without a value would hold up the work for good. */
export const openWhereEmpty = (row: ExpenseItem, takesZero = true): ExpenseItem => ({
  ...row,
  undertakerUnEditable: row.undertaker ? row.undertakerUnEditable : 0,
  feeSubjectIdUnEditable: row.feeSubjectId ? row.feeSubjectIdUnEditable : 0,
  moneyUnEditable: hasAmount(row, takesZero) ? row.moneyUnEditable : 0,
})

/** Money goes to whoever did the work; an advance is only known at acceptance. */
export const paysSupplier = (rows: readonly ExpenseItem[], stage: FeeStage) =>
  rows.some(row => isPaidOut(row) || (stage === 'acceptance' && row.replacePayment === 1))

export const finisherAsPayee = ({ finisherName = '', finisherPhone = '', finisherId = '' }: Finisher): Payee => ({
  payName: finisherName,
  payPhone: finisherPhone,
  userId: finisherId,
})

/** Who gets the money: whoever did the work, unless the line names somebody else. */
export const payeeOf = ({ payName, payPhone, userId }: Payee, finisher: Finisher): Payee =>
  payName ? { payName, payPhone, userId } : finisherAsPayee(finisher)

/** How a line keeps its payee. The finisher isn't named, and so the line follows once that is somebody else. */
export const payeeToKeep = ({ payName, payPhone, userId }: Payee, finisher: Finisher): Payee =>
  payeeText({ payName, payPhone }) === payeeText(finisherAsPayee(finisher))
    ? { payName: undefined, payPhone: undefined, userId: undefined }
    : { payName, payPhone, userId }

/** A missing end of the period is `today`. */
export const withPeriod = (row: ExpenseItem, today: number): ExpenseItem => ({
  ...row,
  beginTime: row.beginTime || today,
  endTime: row.endTime || today,
})
