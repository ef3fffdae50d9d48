import { mount } from '@vue/test-utils'
import { nextTick, reactive } from 'vue'
import { expect, it } from 'vitest'
import { payeeLayouts, type QuitPayee } from '../rules/payee'
import PayeeFields from './PayeeFields.vue'

it('takes a new card for a debit card, and leaves one on record as it is', async () => {
  const [fresh, known]: QuitPayee[] = [{ paymentType: 1 }, { paymentType: 1, paymentNo: '6222021202007741265' }]
  const models = [reactive(fresh!), reactive(known!)]
  models.forEach(model => mount(PayeeFields, { props: { model, layout: payeeLayouts.account } }))
  await nextTick()
  expect(models.map(model => model.bankAccountType)).toEqual([1, undefined])
})
