import { expect, it } from 'vitest'
import { payeeLayouts, type QuitPayee } from '../rules/payee'
import { usePayee } from './usePayee'

it('sends neither number nor account of a payee with somebody else who is typed over them', () => {
  const known = {
    ...{ paymentName: '王芳', paymentPhone: '13800000009', paymentIdType: 1, paymentIdNo: '330106199005011229' },
    ...{ paymentType: 1, bankAccountType: 1, paymentNo: '6222', bank: '中国银行', subBank: '西湖支行' },
  }
  const { form, choose } = usePayee<QuitPayee>({ typed: {} }, payeeLayouts.quit, () => known)
  form.paymentPhone = '13800000008'
  expect({ ...form }).toEqual({ ...known, paymentPhone: '13800000008' })
  form.paymentName = '李志强'
  expect(form).toMatchObject({ paymentIdNo: '', paymentNo: '', bank: '', subBank: '', paymentType: 1 })
  Object.assign(form, { paymentIdNo: '330106198803022319', paymentNo: '6333' })
  Object.assign(form, { paymentName: known.paymentName, paymentPhone: known.paymentPhone })
  expect(form, 'after a slip').toEqual(known)
  const son = { paymentName: '李志强', paymentPhone: '13800000008' }
  choose({ paymentName: '周立夏', paymentPhone: '13687654321', paymentNo: '6444' })
  Object.assign(form, son)
  expect(form.paymentNo, 'as it was typed for him').toBe('6333')
  choose({ ...son, paymentNo: '6555' })
  expect(form.paymentNo).toBe('6555')
  Object.assign(form, { paymentName: known.paymentName, paymentPhone: known.paymentPhone })
  expect(form.paymentNo, 'after a wrong choice').toBe(known.paymentNo)
  // Her brother's certificate makes him of what reads as a corrected name.
  Object.assign(form, { paymentName: '王磊', paymentPhone: known.paymentPhone })
  expect(form.paymentNo).toBe(known.paymentNo)
  form.paymentIdNo = '110101199003074477'
  expect(form.paymentNo).toBe('')
})

it('keeps a number in sight that was typed before its name, and gives whoever is back their own', () => {
  const known = { paymentName: '王芳', paymentPhone: '13800000009', paymentIdNo: '330106199005011229' }
  const begin = () => usePayee<QuitPayee>({ typed: {} }, payeeLayouts.quit, () => known).form
  const [number, son] = [{ paymentIdNo: '330106198803022319' }, { paymentName: '李志强', paymentPhone: '13800000008' }]
  expect(Object.assign(begin(), number, son)).toMatchObject({ ...number, ...son })
  const { paymentIdNo: _, ...named } = known
  expect(Object.assign(begin(), son, number, named)).toMatchObject(known)
})

it('sends no text where the kind of an account or a certificate is unknown', () => {
  const { form } = usePayee<QuitPayee>({ typed: {} }, payeeLayouts.quit, () => ({ paymentName: '王芳' }))
  expect(JSON.parse(JSON.stringify(form))).toEqual({
    ...{ paymentName: '王芳', paymentPhone: '', paymentIdNo: '' },
    ...{ paymentNo: '', bank: '', subBank: '' },
  })
})
