import { expect, it } from 'vitest'
import { payeeLayouts, type QuitPayee } from '../rules/payee'
import { turnAccount } from './enteredKinds'

const [card, alipay] = [1, 2]

it('finds the number of each kind of account again after a slip to another', () => {
  const record: QuitPayee = { paymentNo: '6222021202007741265', bank: '工商银行', subBank: '文三路支行' }
  const turn = (from: number, to: number) => turnAccount(record, payeeLayouts.quit, from, to)
  turn(card, alipay)
  expect(record).toEqual({ paymentNo: '', bank: '', subBank: '' })
  record.paymentNo = '13800001111'
  turn(alipay, card)
  expect(record).toEqual({ paymentNo: '6222021202007741265', bank: '工商银行', subBank: '文三路支行' })
  turn(card, alipay)
  expect(record.paymentNo).toBe('13800001111')
})

it('leaves a number that was typed before its kind was chosen', () => {
  const record: QuitPayee = { paymentNo: '13800001111', bank: '' }
  turnAccount(record, payeeLayouts.quit, card, alipay)
  expect(record.paymentNo).toBe('13800001111')
})

it("brings nobody's number back under another name", () => {
  const record: QuitPayee = { paymentName: '王一', paymentNo: '6222021202007741265', bank: '工商银行' }
  turnAccount(record, payeeLayouts.quit, card, alipay)
  Object.assign(record, { paymentName: '李二', paymentNo: '13800001111' })
  turnAccount(record, payeeLayouts.quit, alipay, card)
  expect(record.paymentNo).toBe('13800001111')
})
