/*
 * Tests the settlement form by filling it in and submitting it, with the requests, the pay methods
 * and the navigation replaced. `handleBill` answers with code 400 unless a test gives it another
 * reply, so most cases look at what was sent or which page was opened.
 */
import { mount } from '@vue/test-utils'
import { nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { getBillDetail, type BillRecord } from '@/areas/bills/api/bills'
import { handleBill, type PreHandleBill } from '@/areas/bills/api/settlement'
import { Rest } from '@/areas/bills/codes'
import { payMethodTag } from '@/areas/fees/rules/payment'
import { open } from '@/core/navigation'
import { useSettlement, type Way } from './useSettlement'

/**
 * Mock factories run before the constants of this module are set; hoisting the spy lets them refer
 * to it.
 */
const redirect = vi.hoisted(() => vi.fn())
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => ({ finish() {}, redirect }),
  open: vi.fn(),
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

/**
 * The composable runs in the setup of an empty component, which gives it the instance that
 * lifecycle hooks need. Mounting calls setup at once, so `settlement` is set before it is
 * returned.
 */
function start(of: object = bill) {
  let settlement!: ReturnType<typeof useSettlement>
  mount({ setup: () => ((settlement = useSettlement(() => of as PreHandleBill, 'usual')), () => null) })
  return settlement
}

/**
 * The case's own fields are assigned last and can replace the wallet given here.
 */
function settle(form: object) {
  const settlement = start()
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
  // Both cases share this spy, so the redirect of the first would otherwise count in the second.
  redirect.mockClear()
  await settle({ way: 'wallet' })
  expect(redirect).toHaveBeenCalledTimes(times)
})

it('waives a rest that was to be waived, but no other one after the whole was typed', async () => {
  const { form, totals } = start()
  const [line] = form.lines
  const type = async (money: number) => {
    line!.money = money
    // The wait lets watchers react to the new amount before the total is read.
    await nextTick()
    return totals.value.waived
  }
  await type(99)
  line!.solution = Rest.waive
  // Of 100 open, paying 98 leaves 2 to waive. Paying 100 leaves no rest and ends that choice, so
  // the 50 left over in the last step isn't waived.
  expect([await type(98), await type(100), await type(50)]).toEqual([2, 0, 0])
})

it('lets the platform pay out nothing that is to be received', async () => {
  const lines = [1, 2].map(feeDirection => ({
    id: `l${feeDirection}`,
    feeDirection,
    notOccurredMoney: 100 * feeDirection,
  }))
  const { form, submit } = start({ ...bill, detailList: lines })
  form.way = 'agent'
  // The first line has 100 to receive. Paying 50 on the second is covered by that and opens
  // nothing; paying 150 leaves 50 to pay out, so a page opens once.
  for (const [paid, times] of [
    [50, 0],
    [150, 1],
  ] as const) {
    form.lines[1]!.money = paid
    await submit()
    expect(open).toHaveBeenCalledTimes(times)
  }
})

it('lets the platform pay to cards alone, and keeps the one that was typed there with its kind', () => {
  const { form, payee } = start({ ...bill, payerName: '钱国栋', paymentAccountType: 2, paymentAccount: '138' })
  const account = () => [payee.name, payee.paymentAccountType, payee.bankCardNo]
  form.way = 'agent'
  expect(account()).toEqual(['钱国栋', 1, ''])
  form.way = 'application'
  expect(account()).toEqual(['钱国栋', 2, '138'])
  form.way = 'agent'
  // Assigning the kind to itself turns the proposed card into a chosen one, so it stays with its
  // number when the way changes.
  Object.assign(payee, { paymentAccountType: payee.paymentAccountType, bankCardNo: '6217' })
  form.way = 'application'
  expect(account()).toEqual(['钱国栋', 1, '6217'])
})
