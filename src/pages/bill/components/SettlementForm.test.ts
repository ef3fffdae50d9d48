/*
 * Switches the settlement form between ways to pay and checks that the payee picked from the books
 * is still known afterwards. The number K7 comes with the picked record and is needed later to
 * look up that payee's accounts.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { PreHandleBill } from '@/areas/bills/api/settlement'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import { session } from '@/core/session'
import { buildSettings } from '@/core/settings'
import BillPayee from './BillPayee.vue'
import SettlementForm from './SettlementForm.vue'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  // The form is mounted without a screen around it, so the functions it takes from one are stubs.
  useScreen: () => ({ finish: vi.fn(), redirect: vi.fn() }),
  open: vi.fn(),
}))

it('still finds the accounts of a payee from the books after a look at another way to pay', async () => {
  buildSettings.isforbidInput = true
  connectEndpoints(async () => ({ code: 200, data: undefined }))
  session.marks.value = new Set(['mk_finance_bill_fk', 'mk_finance_bill_sqfk'])
  const line = { id: 'l', feeDirection: 2, originalMoney: 100, notOccurredMoney: 100 }
  const bill = {
    id: 'b',
    deptId: 'd',
    payerName: '钱国栋',
    detailList: [line],
    extensionAttr: {},
  } as never as PreHandleBill
  const form = mount(SettlementForm, { props: { bill, purpose: 'usual' } })
  // Finds the control by its exact text, whether it is a button, a radio or a tab.
  const turnTo = async (way: string) => {
    await form
      .findAll('button, [role=radio], [role=tab]')
      .find(one => one.text() === way)!
      .trigger('click')
    await flushPromises()
  }
  // Looks for BillPayee anew on each tap, as a switch between ways may have replaced it.
  const tap = async (field: string) => {
    await form.getComponent(BillPayee).get(`[data-field$=" ${field}"]`).trigger('click')
    await flushPromises()
  }
  await turnTo('申请付款')
  vi.mocked(open).mockResolvedValueOnce({ name: '孙立', idNo: '1', number: 'K7' } as never)
  await tap('name')
  await turnTo('线下付款')
  await turnTo('申请付款')
  await tap('bankCardNo')
  // Without the number kept from the first choice, this lookup would not be tied to the payee.
  expect(open).toHaveBeenLastCalledWith('pages/bill/skipBankCardNo', {}, expect.objectContaining({ number: 'K7' }))
})
