import { expect, it } from 'vitest'
import { payeeLayouts, type QuitPayee } from '../rules/payee'
import { usePayee } from './usePayee'

it('sends no text where the kind of an account or a certificate is unknown', () => {
  const { form } = usePayee<QuitPayee>({ typed: {} }, payeeLayouts.quit, () => ({ paymentName: '王芳' }))
  expect(JSON.parse(JSON.stringify(form))).toEqual({
    ...{ paymentName: '王芳', paymentPhone: '', paymentIdNo: '' },
    ...{ paymentNo: '', bank: '', subBank: '' },
  })
})
