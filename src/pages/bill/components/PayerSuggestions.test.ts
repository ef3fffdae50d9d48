/*
 * Checks what the suggestions hand over when a person is tapped. The choice combines the row of
 * the list with a record that is asked for on the tap, so the endpoints here answer both requests.
 * Fake timers are set before mounting and run to the end, to have the list filled without waiting.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import PayerSuggestions from './PayerSuggestions.vue'

const own = { paymentType: 1, paymentNo: '6222', bank: '工商银行' }
/**
 * The same account under the other field names, which the record uses.
 */
const payee = { payeePaymentType: 1, payeePaymentNo: '6222', payeeBank: '工商银行' }

it.each([
  ['the row', { certificateType: 1, ...own }, {}],
  ['their record', {}, { certificateType: 1, ...payee }],
])('takes a customer over with the account that %s names', async (_where, inRow, inRecord) => {
  vi.useFakeTimers()
  const customer = { id: 'c', name: '陈晓东', phone: '13800001111' }
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: url.endsWith('/view') ? { ...customer, ...inRecord } : [{ ...customer, ...inRow }],
  }))
  const list = mount(PayerSuggestions, { props: { keyword: '陈晓' } })
  await list.findAll('[role=tab]')[1]!.trigger('click')
  await vi.runAllTimersAsync()
  await list.get('.person').trigger('click')
  await flushPromises()
  expect(list.emitted('choose')).toMatchObject([
    [{ payerName: '陈晓东', paymentAccountType: 1, paymentAccount: '6222', bankName: '工商银行' }],
  ])
})

it('takes an employee of whom nothing more is known, but nobody whose record could not be asked for', async () => {
  vi.useFakeTimers()
  const employee = { id: 'e', name: '陈晓东', phone: '13800001111' }
  // One answer for each tap: first a failure, then a success without data.
  const records = [{ code: 500 }, { code: 200 }]
  connectEndpoints(async ({ url }) =>
    url.endsWith('view_info') ? records.shift()! : { code: 200, data: { records: [employee] } },
  )
  const list = mount(PayerSuggestions, { props: { keyword: '陈晓' } })
  await vi.runAllTimersAsync()
  // The first tap must emit nothing. The second hands over the name with an empty account, because
  // a successful answer without data is enough.
  for (const taken of [undefined, [[{ payerName: '陈晓东', paymentAccount: '' }]]]) {
    await list.get('.person').trigger('click')
    await flushPromises()
    if (taken) expect(list.emitted('choose')).toMatchObject(taken)
    else expect(list.emitted('choose')).toBeUndefined()
  }
  expect(toastText.value).toBe('')
})
