import { pickRows } from '@/components/pickers/pick'
import { paymentColumns, paymentFromPicker, paymentText, pickerFrom, type Payment } from '../rules/payment'

/** The months of deposit and of rent: one of the pairs that are `offered`, or any. */
export async function pickPayment(present: Payment, offered?: readonly Payment[]): Promise<Payment | undefined> {
  const texts = offered?.map(paymentText)
  const picked = await (texts
    ? pickRows('付款方式', [texts], [texts.indexOf(paymentText(present))])
    : pickRows('付款方式', paymentColumns, pickerFrom(present)))
  return picked && (offered ? offered[picked[0]!] : paymentFromPicker(picked))
}
