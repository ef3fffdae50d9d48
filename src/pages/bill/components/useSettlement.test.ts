import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { getBillDetail, type BillRecord } from '@/areas/bills/api/bills'
import { handleBill, type PreHandleBill } from '@/areas/bills/api/settlement'
import { payMethodTag } from '@/areas/fees/rules/payment'
import { useSettlement, type Way } from './useSettlement'

const redirect = vi.hoisted(() => vi.fn())
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ finish() {}, redirect }),
}))
vi.mock('@/areas/bills/api/bills', async original => ({ ...(await original<object>()), getBillDetail: vi.fn() }))
vi.mock('@/areas/fees/components/usePayMethods', () => ({
  usePayMethods: () => ({ methods: { value: ['CRASH', 'ALLINPAY_POS'].map(tag => ({ id: tag, tag })) }, load() {} }),
}))
vi.mock('@/areas/bills/api/settlement', async original => ({
  ...(await original<object>()),
  handleBill: vi.fn(async () => ({ code: 400 })),
}))

const bill = { id: 'b1', detailList: [{ id: 'l1', feeDirection: 1, notOccurredMoney: 100 }], extensionAttr: {} }

function settle(form: object) {
  let settlement!: ReturnType<typeof useSettlement>
  mount({ setup: () => ((settlement = useSettlement(() => bill as unknown as PreHandleBill, 'usual')), () => null) })
  Object.assign(settlement.form, { wallet: { id: 'w1', label: '' } }, form)
  return settlement.submit()
}

it.each<[Way, method: string, sent: string | undefined]>([
  ['offline', payMethodTag.cash, '2026122801'],
  ['offline', payMethodTag.terminal, undefined],
  ['wallet', payMethodTag.cash, undefined],
])('%s by %s: sends %s for the serial number typed before', async (way, paymentMethod, sent) => {
  await settle({ way, payInfo: { paymentMethod, practicalTime: '2026-12-28', txSerialNo: '2026122801' } })
  expect(vi.mocked(handleBill).mock.lastCall?.[0].txSerialNo).toBe(sent)
})

it.each([
  [0, 1],
  [1, 0],
])('a payment from the wallet whose approval stands at %i is confirmed at once %i times', async (status, times) => {
  const billBizInfo = { billBizId: 'p1', bizAuditStatus: status }
  vi.mocked(handleBill).mockResolvedValueOnce({ code: 200, data: {} })
  vi.mocked(getBillDetail).mockResolvedValueOnce({ code: 200, data: { billBizInfo } as BillRecord })
  redirect.mockClear()
  await settle({ way: 'wallet' })
  expect(redirect).toHaveBeenCalledTimes(times)
})
