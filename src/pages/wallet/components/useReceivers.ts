import { computed, reactive, toRaw, toRef } from 'vue'
import { refsOf } from '@/areas/people/flows/refsOf'
import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import type { CardPayee } from '@/areas/wallet/api/transactions'
import type { Fen } from '@/core/money'
import { newUniqueId } from '@/core/text'

type Receiver = Omit<CardPayee, 'amount' | 'summary'>
const nobody: Receiver = { receiverName: '', bankAccountType: 1, bankCardNo: '', bankName: '', bankCode: '' }

/** A payment to a card, as a draft keeps it. */
export const newPayment = () => ({
  key: newUniqueId(),
  receiver: { typed: {} } as Held<Receiver>,
  amount: undefined as Fen | undefined,
  summary: '',
})
type Payment = ReturnType<typeof newPayment>

function begin(payment: Payment) {
  const { form: receiver } = usePerson(payment.receiver, { name: 'receiverName', blank: () => nobody })
  // Not `toRefs`: what is taken up again has no field yet for an amount that was still empty.
  const own = { amount: toRef(payment, 'amount'), summary: toRef(payment, 'summary') }
  return { receiver, payee: reactive({ key: payment.key, ...own, ...refsOf(() => receiver) }) }
}

/** The payments with whoever receives them: each `payee` reads and writes as one record. */
export function useReceivers(payments: () => Payment[]) {
  const begun = new WeakMap<Payment, ReturnType<typeof begin>>()
  return computed(() =>
    payments().map(payment => {
      const row = begun.get(toRaw(payment)) ?? begin(payment)
      begun.set(toRaw(payment), row)
      return row
    }),
  )
}
