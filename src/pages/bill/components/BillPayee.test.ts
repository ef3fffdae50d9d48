/*
 * Mounts the payee fields of a bill and checks which of them are locked, what survives a lost
 * session and what a newly chosen payee replaces. Each test builds a bill, derives the payee from
 * it with payeeOf and hands both to the component. Endpoints are connected before mounting, and
 * flushPromises lets their answers arrive before anything is checked. Where a screen would be
 * opened, the mocked open gives the chosen record straight away.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { defineComponent, h, reactive } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import type { PreHandleBill } from '@/areas/bills/api/settlement'
import { payeeInfoKeys } from '@/areas/bills/rules/payee'
import { payeeOf } from '@/areas/bills/rules/settlement'
import { usePayee } from '@/areas/people/flows/usePayee'
import { useDraft } from '@/components/form/useDraft'
import PickerSelect from '@/components/pickers/PickerSelect.vue'
import { connectEndpoints } from '@/core/endpoint'
import { open } from '@/core/navigation'
import { session } from '@/core/session'
import { buildSettings } from '@/core/settings'
import BillPayee from './BillPayee.vue'

// The rest of the navigation stays real; only open is replaced, so that a test can decide what
// comes back.
vi.mock('@/core/navigation', async original => ({ ...(await original<object>()), open: vi.fn() }))

// The first bill names an account but no kinds, which leaves both kinds to the user. The second
// names them, and they are locked.
it.each([
  [{}, false],
  [{ bankAccountType: 3, payerIdType: 5, payerIdNo: '91330106MA2ABCD12X' }, true],
])('locks the kinds of card and payee only where the bill tells them: %o', async (kinds, isLocked) => {
  connectEndpoints(async () => ({ code: 200, data: { onOff: 0 } }))
  const account = { paymentAccountType: 1, paymentAccount: '33050161624700000123', ...kinds }
  const bill = { deptId: 'd', payerName: '杭州青禾公司', ...account, extensionAttr: {} } as PreHandleBill
  const payee = reactive(payeeOf(bill, false))
  const fields = mount(BillPayee, { props: { payee, bill, isAgentPayment: false } })
  await flushPromises()
  const pickers = fields.findAllComponents(PickerSelect).map(one => one.props() as object)
  // The kind of account is locked in both rows, since both bills bring paymentAccountType.
  expect(pickers).toContainEqual(expect.objectContaining({ label: '收款账号类型', disabled: true }))
  expect(pickers).toContainEqual(expect.objectContaining({ label: '银行卡类型', disabled: isLocked }))
  expect(pickers).toContainEqual(expect.objectContaining({ label: '收款方类型', disabled: isLocked }))
})

it.each([
  ['6222021202007741265', true],
  ['', false],
])(
  'after a lost session, locks the account only where it is the bill’s own: "%s"',
  async (paymentAccount, isLocked) => {
    connectEndpoints(async () => ({ code: 200, data: { onOff: 0 } }))
    const account = { paymentAccountType: 1, paymentAccount, bankAccountType: 1 }
    const bill = { deptId: 'd', payerName: '钱国栋', ...account, extensionAttr: {} } as PreHandleBill
    const form = defineComponent({
      setup() {
        // Every mount starts with an empty object, so what the second one shows can have come only
        // through the draft.
        const held = reactive({ typed: {} })
        useDraft('settlement', held)
        const { form: payee } = usePayee(held, { keys: payeeInfoKeys }, () => payeeOf(bill, false))
        return () => h(BillPayee, { payee, bill, isAgentPayment: false })
      },
    })
    const first = mount(form)
    const { payee } = first.getComponent(BillPayee).props()
    // With an account in the bill the number stays the same; without one, the beginning of a
    // number stands for half-finished typing.
    Object.assign(payee, { bankCardNo: paymentAccount || '622202', branchBankName: '工商银行西湖支行' })
    // The session must end while the form is still mounted, as that is the case under test.
    session.end()
    first.unmount()
    const again = mount(form)
    await flushPromises()
    expect(again.getComponent(BillPayee).props('payee').branchBankName).toBe('工商银行西湖支行')
    // A disabled attribute has an empty string as its value, so its presence is checked and not
    // its value.
    expect('disabled' in again.get('[data-field$=bankCardNo] input').attributes()).toBe(isLocked)
  },
)

it('asks for a masked phone, also where the payee is locked', async () => {
  connectEndpoints(async () => ({ code: 200, data: { onOff: 0 } }))
  const payer = { payerName: '钱国栋', payerPhone: '138****1234', payerIdType: 1, payerIdNo: '330106197805061234' }
  const bill = { deptId: 'd', ...payer, extensionAttr: {} } as PreHandleBill
  const payee = reactive(payeeOf(bill, false))
  const fields = mount(BillPayee, { props: { payee, bill, isAgentPayment: true } })
  await flushPromises()
  const phone = fields.get<HTMLInputElement>('input[type="tel"]')
  // The masked number can't be used as a phone number, so the field starts empty and stays open to
  // typing.
  expect([phone.element.value, phone.element.disabled]).toEqual(['', false])
})

it('leaves nothing of a company’s account with the person who was paid before', async () => {
  connectEndpoints(async () => ({ code: 200, data: { onOff: 1 } }))
  // Type 3 comes with the company's account and must not remain once a person is chosen; the last
  // check expects 1.
  const account = { paymentAccountType: 1, paymentAccount: '33050161624700000123', bankAccountType: 3 }
  const bill = { deptId: 'd', payerName: '杭州青禾公司', ...account, extensionAttr: {} } as PreHandleBill
  const payee = reactive(payeeOf(bill, false))
  // The component hands over the former payee by an event, and this handler merges it as the
  // parent would.
  const fields = mount(BillPayee, {
    props: { payee, bill, isAgentPayment: true, onChoose: former => Object.assign(payee, former) },
  })
  await flushPromises()
  vi.mocked(open).mockResolvedValueOnce({ name: '钱国栋', bankCardNo: '6222021202007741265' } as never)
  await fields.get('button').trigger('click')
  await flushPromises()
  expect(payee).toMatchObject({ name: '钱国栋', bankCardNo: '6222021202007741265', bankAccountType: 1 })
})

// The name is the same in both rows, so the identity number decides. One ending in 0038 is another
// person and the account is emptied. The other differs from the payer's only in a capital X and
// counts as the same person.
it.each([
  ['leaves the payer’s account with them where a namesake', '110101199003070038', ''],
  ['keeps the payer’s account where they themselves', '11010119900307002X', '6222021202007741265'],
])('%s is looked up in the books', async (_what, idNo, bankCardNo) => {
  buildSettings.isforbidInput = true
  // The settings are shared by the whole file, so the flag is put back even when the test fails.
  onTestFinished(() => void (buildSettings.isforbidInput = false))
  connectEndpoints(async () => ({ code: 200, data: { onOff: 1 } }))
  const payer = { payerName: '钱国栋', payerIdType: 1, payerIdNo: '11010119900307002x' }
  const bill = { deptId: 'd', ...payer, paymentAccount: '6222021202007741265', extensionAttr: {} } as PreHandleBill
  const payee = reactive(payeeOf(bill, true))
  const fields = mount(BillPayee, { props: { payee, bill, isAgentPayment: false } })
  vi.mocked(open).mockResolvedValueOnce({ name: '钱国栋', idNo, number: 'K1' } as never)
  await fields.get('[data-field$=" name"]').trigger('click')
  await flushPromises()
  expect(payee).toMatchObject({ idNo, bankCardNo })
})
