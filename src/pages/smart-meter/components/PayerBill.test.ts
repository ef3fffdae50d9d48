import { flushPromises, mount } from '@vue/test-utils'
import { nextTick, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { newBill, type PayerDraft } from '@/areas/meters/rules/bills'
import PayerBill from './PayerBill.vue'

vi.mock('@/core/api/lookups', () => ({
  getBankName: async ({ no }: { no: string }) => ({
    code: no === 'lost' ? -1 : 200,
    data: no === '6222' ? '中国银行' : null,
  }),
}))

it('finds the bank of a number on record once it turns out to be a card', async () => {
  const model = reactive(newBill('2026-12-28', { paymentAccountType: 2, paymentAccount: '6222' }))
  const form = mount(PayerBill, { props: { model, section: 'bill', mayBePaid: true, isFixed: () => false } })
  form.getComponent({ name: 'PickerSelect' }).vm.$emit('update:modelValue', 1)
  await flushPromises()
  expect(model.bankName).toBe('中国银行')
})

it('leaves no card’s bank with a number that was typed beside another kind of account', async () => {
  const model = reactive(newBill('2026-12-28', { paymentAccount: '6200', bankName: '工商银行' }))
  const form = mount(PayerBill, { props: { model, section: 'bill', mayBePaid: true, isFixed: () => false } })
  for (const kind of [2, 1]) {
    form.getComponent({ name: 'PickerSelect' }).vm.$emit('update:modelValue', kind)
    model.paymentAccount = '6217'
    await flushPromises()
  }
  expect(model.bankName).toBe('')
})

it.each<[string, changes: Partial<PayerDraft>, bankAfter: string]>([
  ['leaves a bank as it was named while its number stays', {}, '工商银行'],
  ['takes the former number’s bank away where no bank knows the new one', { paymentAccount: '6217' }, ''],
  ['finds that of a number which was copied in groups', { paymentAccount: '62 22' }, '中国银行'],
  ['takes it away as well where nobody could be asked', { paymentAccount: 'lost' }, ''],
])('%s', async (_name, changes, bankAfter) => {
  const model = reactive(newBill('2026-12-28', { paymentAccount: '6200', bankName: '工商银行' }))
  const form = mount(PayerBill, { props: { model, section: 'bill', mayBePaid: true, isFixed: () => false } })
  const rowOf = (label: string) =>
    form.findAllComponents({ name: 'FormField' }).find(row => row.props('label') === label)!
  const account = rowOf('账号').get('input')
  if (changes.paymentAccount) await account.setValue(changes.paymentAccount)
  await account.trigger('blur')
  await flushPromises()
  expect(model.bankName).toBe(bankAfter)
})

it('keeps the bank that was named for an unknown number after a look at another bearer', async () => {
  const known = { paymentAccount: '6217', bankName: '工商银行' }
  const model = reactive(newBill('2026-12-28', known))
  const form = mount(PayerBill, { props: { model, section: 'bill', mayBePaid: true, isFixed: () => false } })
  const account = form
    .findAllComponents({ name: 'FormField' })
    .find(row => row.props('label') === '账号')!
    .get('input')
  for (const shown of [
    { bizType: 3, paymentAccount: '', bankName: '' },
    { bizType: 2, ...known },
  ]) {
    Object.assign(model, shown)
    await nextTick()
    await account.trigger('blur')
    await flushPromises()
  }
  expect(model.bankName).toBe('工商银行')
})
