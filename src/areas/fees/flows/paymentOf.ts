import { shallowReactive, toRaw } from 'vue'
import type { PaymentRecord } from '../rules/payment'

const shown = shallowReactive(new WeakMap<object, PaymentRecord>())

/** Called by `PaymentRecordFields`: how it shows what people chose of a payment. */
export const showPayment = (chosen: PaymentRecord, whole: PaymentRecord): void => void shown.set(toRaw(chosen), whole)

/**
 * A payment as it goes out. The record in a form holds what people chose and nothing else, so that a draft or a step back
 * brings no old proposal; here are the way and the day too that its rows propose.
 */
export const paymentOf = <Chosen extends PaymentRecord>(chosen: Chosen): Chosen =>
  (shown.get(toRaw(chosen)) as Chosen | undefined) ?? chosen
