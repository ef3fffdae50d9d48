/*
 * Checks on the mounted transfer page that an amount above the balance is first cut and announced,
 * and that the next screen opens only at the second attempt. The requests are answered from a
 * small table, and `open` is a mock, so the test can see whether the page went on and with what.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import { open } from '@/core/navigation'
import { Grant, Platform } from '@/areas/wallet/codes'
import TransferPreyee from '../transferPreyee.vue'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  open: vi.fn(),
  // The hooks do nothing here, so the page has to get its data from being mounted.
  useScreen: () => ({ query: { id: 'w' }, onShow() {}, onPullDown() {} }),
}))

it('shows that an amount was cut to the balance before it goes on with it', async () => {
  const wallet = { id: 'w', platform: Platform.yeepay, operationList: [Grant.transfer] }
  const replies: Record<string, object> = {
    list_auth: [wallet],
    amount_stat: { allAmount: 300_000, freezenAmount: 0 },
    get_bank_name_code: { bankName: '招商银行', bankCode: 'CMB' },
  }
  // The first key found in the address picks the reply; any other request gets an empty object.
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: Object.entries(replies).find(([name]) => url.includes(name))?.[1] ?? {},
  }))
  // The stub renders the footer slot as well, so that buttons placed there can be found.
  const page = mount(TransferPreyee, {
    attachTo: document.body,
    global: { stubs: { AppScreen: { template: '<div><slot /><slot name="footer" /></div>' } } },
  })
  await flushPromises()
  const field = (name: string) => page.get<HTMLInputElement>(`[data-field$="payees.0.${name}"] input`)
  await field('receiverName').setValue('顾晨')
  await field('bankCardNo').setValue('6225885710230001')
  await field('amount').setValue('5000')
  const next = page.findAll('button').at(-1)!
  const goOn = async () => {
    await field('amount').trigger('blur')
    await next.trigger('click')
    await flushPromises()
  }

  await goOn()
  // 5000 yuan are 500_000 fen, more than the 300_000 in the wallet, so the field falls to 3000 and
  // this attempt ends with the message.
  expect([field('amount').element.value, toastText.value]).toEqual(['3000', '转账金额不能超过3000元'])
  expect(open).not.toHaveBeenCalled()
  await goOn()
  expect(vi.mocked(open).mock.calls).toMatchObject([
    ['pages/wallet/transferyee', {}, { payees: [{ amount: 300_000 }] }],
  ])
})
