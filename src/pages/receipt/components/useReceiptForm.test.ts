/*
 * Runs the receipt form against stubbed endpoints and a stubbed screen. It checks which amounts a
 * receipt is issued over, what is left after an application succeeds and its issue fails, and how
 * a paper receipt treats notifications. Each case sets `screen.present` first, because the form
 * reads its query and input while it is being set up.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { ReceiptType } from '@/areas/bills/codes'
import { connectEndpoints } from '@/core/endpoint'
import { useReceiptForm } from './useReceiptForm'

/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be hoisted as well.
 */
const screen = vi.hoisted(() => ({ present: {} }))
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => screen.present,
}))

async function openForm(answers: Record<string, object>) {
  // Answers are chosen by the last part of the URL. A `code` among them replaces the 200, and an
  // endpoint that isn't listed succeeds without data.
  connectEndpoints(async ({ url }) => ({ code: 200, ...answers[url.split('/').at(-1)!] }))
  let receipt!: ReturnType<typeof useReceiptForm>
  mount({ setup: () => void (receipt = useReceiptForm()), render: () => null })
  await flushPromises()
  return receipt
}

it('issues a receipt over what was applied for, not over all that could be', async () => {
  // The 0 has to survive as an amount that was applied for; only a missing `issueMoney` gives way
  // to the default of 300, and then to 0. The 900 available is never proposed.
  const lines = [{ issueMoney: 500 }, { issueMoney: 0 }, { defaultAmount: 300 }, {}]
  const receiptDetailList = lines.map((line, id) => ({ id: String(id), availableAmount: 900, ...line }))
  screen.present = { query: { id: 'r1' } }
  const receipt = await openForm({ view: { data: { id: 'r1', deptId: 'd1', receiptDetailList } } })
  expect(receipt.form.lines.map(line => line.issueMoney)).toEqual([500, 0, 300, 0])
})

it('keeps the type that was applied for when the issue fails', async () => {
  screen.present = { query: { source: 'applyBillPreview' }, input: [{ billDetailId: 'l1' }] }
  const customer = { customerName: '张三', customerPhone: '13800000001', fullAddress: '1-101' }
  const preview = { ...customer, deptId: 'd1', receiptType: ReceiptType.paper, receiptDetailList: [] }
  // The preview names paper while the form proposes electronic. Once the application has gone
  // through, the preview's type would win if the form didn't put its own back.
  const receipt = await openForm({ apply_preview: { data: preview }, apply: { data: 'r1' }, issue: { code: 300 } })
  await receipt.submit(true)
  expect([receipt.isNew.value, receipt.form.receiptType]).toEqual([false, ReceiptType.electronic])
})

it('sends no message of a receipt on paper, though one was asked for before that was chosen', async () => {
  screen.present = { query: { id: 'r1' } }
  const { form } = await openForm({ view: { data: { id: 'r1', deptId: 'd1', receiptDetailList: [] } } })
  form.isSmsNotify = 1
  const notices = [ReceiptType.paper, ReceiptType.electronic].map(type => {
    form.receiptType = type
    return form.isSmsNotify
  })
  // The wish is only covered while paper is chosen: it reads 0 then, and 1 again with the
  // electronic type.
  expect(notices).toEqual([0, 1])
})
