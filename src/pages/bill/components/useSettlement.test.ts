import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { handleBill, type PreHandleBill } from '@/areas/bills/api/settlement'
import { payMethodTag } from '@/areas/fees/rules/payment'
import { useSettlement, type Way } from './useSettlement'

vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ finish() {}, redirect() {} }),
}))
vi.mock('@/areas/fees/components/usePayMethods', () => ({
  usePayMethods: () => ({ methods: { value: ['CRASH', 'ALLINPAY_POS'].map(tag => ({ id: tag, tag })) }, load() {} }),
}))
vi.mock('@/areas/bills/api/settlement', async original => ({
  ...(await original<object>()),
  handleBill: vi.fn(async () => ({ code: 400 })),
}))

it.each<[Way, method: string, sent: string | undefined]>([
  ['offline', payMethodTag.cash, '2026122801'],
  ['offline', payMethodTag.terminal, undefined],
  ['wallet', payMethodTag.cash, undefined],
])('%s by %s: sends %s for the serial number typed before', async (way, paymentMethod, sent) => {
  const bill = { id: 'b1', detailList: [{ id: 'l1', feeDirection: 1, notOccurredMoney: 100 }], extensionAttr: {} }
  let settlement!: ReturnType<typeof useSettlement>
  mount({ setup: () => ((settlement = useSettlement(() => bill as unknown as PreHandleBill, 'usual')), () => null) })
  Object.assign(settlement.form, { way, wallet: { id: 'w1', label: '' } })
  settlement.form.payInfo = { paymentMethod, practicalTime: '2026-12-28', txSerialNo: '2026122801' }
  await settlement.submit()
  expect(vi.mocked(handleBill).mock.lastCall?.[0].txSerialNo).toBe(sent)
})
