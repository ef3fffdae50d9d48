/*
 * Mounts the popup with teleport stubbed, so that its content stays inside the wrapper where text
 * and checkboxes can be found.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { ReceiptLine } from '../api/receipts'
import ReceiptLinesPopup from './ReceiptLinesPopup.vue'

test('sums what can still be receipted of the chosen lines, however much of it has been paid', async () => {
  const line = (billDetailId: string, occurredMoney: number, availableAmount: number): ReceiptLine => ({
    billDetailId,
    feeSubjectName: '房租',
    originalMoney: 300_000,
    occurredMoney,
    issuedAmount: 0,
    appliedAmount: 0,
    availableAmount,
    beginTime: 0,
    endTime: 0,
  })
  // At first 300_000 + 12_345 fen make ¥3,123.45 over two lines; the third has nothing available
  // and isn't counted. Clicking the first checkbox leaves 12_345 fen, ¥123.45.
  const lines = [line('part', 30_000, 300_000), line('unpaid', 0, 12_345), line('receipted', 300_000, 0)]
  const popup = mount(ReceiptLinesPopup, { props: { lines, show: true }, global: { stubs: { teleport: true } } })
  expect(popup.text()).toContain('已选2条明细合计：¥3,123.45')
  await popup.findAll('[role=checkbox]')[0]!.trigger('click')
  expect(popup.text()).toContain('已选1条明细合计：¥123.45')
})
