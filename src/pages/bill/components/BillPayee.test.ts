import { flushPromises, mount } from '@vue/test-utils'
import { reactive } from 'vue'
import { expect, it } from 'vitest'
import type { PreHandleBill } from '@/areas/bills/api/settlement'
import { payeeOf } from '@/areas/bills/rules/settlement'
import PickerSelect from '@/components/pickers/PickerSelect.vue'
import { connectEndpoints } from '@/core/endpoint'
import BillPayee from './BillPayee.vue'

it.each([
  [undefined, false],
  [3, true],
])('locks the kind of a card only where the bill tells it: %s', async (bankAccountType, isLocked) => {
  connectEndpoints(async () => ({ code: 200, data: { onOff: 0 } }))
  const account = { paymentAccountType: 1, paymentAccount: '33050161624700000123', bankAccountType }
  const bill = { deptId: 'd', payerName: '杭州青禾公司', ...account, extensionAttr: {} } as PreHandleBill
  const payee = reactive(payeeOf(bill, false))
  const fields = mount(BillPayee, { props: { payee, bill, isAgentPayment: false } })
  await flushPromises()
  const pickers = fields.findAllComponents(PickerSelect).map(one => one.props() as object)
  expect(pickers).toContainEqual(expect.objectContaining({ label: '收款账号类型', disabled: true }))
  expect(pickers).toContainEqual(expect.objectContaining({ label: '银行卡类型', disabled: isLocked }))
})
