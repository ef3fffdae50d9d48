import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { session } from '@/core/session'
import HandleBill from './handleBill.vue'

const screen = vi.hoisted(() => ({ reload: () => {} }))
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ query: { id: 'b' }, onDoubt: (reload: () => void) => (screen.reload = reload) }),
}))

it('offers the ways to pay a bill that has turned into one to be paid', async () => {
  session.marks.value = new Set(['mk_finance_bill_fk'])
  let open = 300
  const lines = () => [
    { id: 'l1', feeSubjectName: '租金', feeDirection: 1, notOccurredMoney: open },
    { id: 'l2', feeSubjectName: '押金', feeDirection: 2, notOccurredMoney: 100 },
  ]
  connectEndpoints(async ({ url }) => ({
    code: 200,
    data: url.endsWith('pre_handle') ? { id: 'b', extensionAttr: {}, detailList: lines() } : [],
  }))
  const page = mount(HandleBill)
  await flushPromises()
  expect(page.text()).not.toContain('申请付款')
  open = 0
  screen.reload()
  await flushPromises()
  expect(page.text()).toContain('申请付款')
})
