import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { payeeLayouts, type QuitPayee } from '../rules/payee'
import { outdatedKind, turnAccount } from './enteredKinds'
import { usePerson } from './usePerson'

const [card, alipay] = [1, 2]

it('tells that another kind of account is prescribed by now', () => {
  const prescribed = reactive({ kind: 0 })
  const { form } = usePerson<{ name: string; kind?: number }>(
    { typed: {} },
    {
      name: 'name',
      blank: () => ({ name: '', kind: prescribed.kind }),
      isFixed: field => field === 'kind' && prescribed.kind > 0,
    },
  )
  Object.assign(form, { name: '王一', kind: card })
  prescribed.kind = alipay
  expect(outdatedKind(form, 'kind')).not.toBe('')
})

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
