import { flushPromises, mount } from '@vue/test-utils'
import type { Component } from 'vue'
import { expect, it, vi } from 'vitest'
import FeePaymentPopup from '@/areas/workOrders/components/FeePaymentPopup.vue'
import { usePayee } from '@/areas/people/flows/usePayee'
import type { Held } from '@/areas/people/flows/usePerson'
import { payeeLayouts, type QuitPayee } from '@/areas/people/rules/payee'
import { connectEndpoints } from '@/core/endpoint'
import AddBill from '@/pages/bill/addBill.vue'
import EditForm from '@/pages/bill/components/EditForm.vue'
import FeeLines from '@/pages/bill/components/FeeLines.vue'
import PayerFields from '@/pages/bill/components/PayerFields.vue'
import SettlementForm from '@/pages/bill/components/SettlementForm.vue'
import RentCollectionInfo from '@/pages/contractSubcontract/tenant/rentCollectionInfo.vue'
import EditAccount from '@/pages/paymentApply/editAccount.vue'
import RestartApply from '@/pages/paymentApply/restartApply.vue'
import AddReimbursement from '@/pages/reimbursement/addReimbursement.vue'
import { changes, known } from '../../testPeople'

const screen = vi.hoisted(() => ({ query: {}, input: {}, finish: vi.fn(), redirect: vi.fn(), onDoubt: vi.fn() }))
vi.mock('@/core/navigation', async original => ({
  ...(await original<object>()),
  useScreen: () => screen,
  useScreenContext: () => undefined,
}))
vi.mock('@/core/session', async original => ({ ...(await original<object>()), hasMark: () => true }))

const { name, phone, certificateNo, paymentNo } = known
const bank = { paymentAccountType: 1, bankAccountType: 1, bankName: '工商银行', branchBankName: '西湖支行' }
const payer = {
  payerName: name,
  payerPhone: phone,
  payerIdType: 1,
  payerIdNo: certificateNo,
  paymentAccount: paymentNo,
}
const payeeInfo = { payeeType: 1, name, phone, idNo: certificateNo, bankCardNo: paymentNo, ...bank }
const line = { id: 'l', feeDirection: 2, feeSubjectId: 'f', originalMoney: 100, notOccurredMoney: 100, fileList: [] }
/** One that pays the known person, whichever form reads it. */
const record = {
  ...{ id: 'r', deptId: 'd', bizType: 9, extensionAttr: {}, applyId: 'e', applyEmpName: '周一鸣', applyDeptId: 'd' },
  ...{ detailList: [line], feeInfoList: [line], billDetailList: [{ ...line, money: 100 }] },
  ...{ fileList: [], annexList: [], annexInfoList: [], billAnnexList: [] },
  ...{ ...payer, ...payeeInfo, payeeInfo, payeeName: name, payeePhone: phone },
}
const refund = {
  ...{ paymentName: name, paymentPhone: phone, paymentIdType: 1, paymentIdNo: certificateNo, paymentType: 1 },
  ...{ paymentNo, bankAccountType: 1, bank: '工商银行', subBank: '西湖支行' },
}
const fee = { payName: name, payPhone: phone, userId: paymentNo }

const ofPayer = ['payerName', 'payerPhone', 'payerIdNo']
const ofPayee = ['name', 'phone', 'idNo']
/** What each form calls name, phone and certificate, and what it is opened with. */
const forms: [
  what: string,
  page: Component,
  fields: readonly string[],
  opened?: { query?: object; input?: object; props?: object },
][] = [
  ['a claim', AddReimbursement, ofPayer, { query: { type: 'editIndex', id: 'r' } }],
  ['a new bill', AddBill, ofPayer],
  ['a bill', EditForm, ofPayer, { props: { bill: record } }],
  ['an application', SettlementForm, ofPayee, { props: { bill: record, purpose: 'application' } }],
  ['an application that is made again', RestartApply, ofPayee, { query: { id: 'r', operateType: 'resubmit' } }],
  ['a corrected application', EditAccount, ['payeeName', 'payeePhone', 'idNo'], { input: record }],
  [
    ...(['a refund', RentCollectionInfo, ['paymentName', 'paymentPhone', 'paymentIdNo']] as const),
    { input: { held: { typed: {} }, known: [refund], limits: { required: [], locked: [] } } },
  ],
  ['a work order', FeePaymentPopup, ['payName', 'payPhone'], { props: { show: true, role: '', payee: fee } }],
]

it('takes the number of a payer whose certificate a bill never told for that of an identity card', async () => {
  const sent = vi.fn()
  connectEndpoints(async ({ change, data }) => {
    if (change) sent(data)
    return { code: 200, data: record }
  })
  const bill = { ...record, payerIdType: undefined, payerIdNo: '' }
  const form = mount(EditForm, { props: { bill } as never })
  await form.get('[data-field$=payerIdNo] input').setValue(certificateNo)
  await form.findAll('.van-button--primary').at(-1)!.trigger('click')
  await flushPromises()
  expect(sent.mock.lastCall![0]).toMatchObject({ payerIdType: 1, payerIdNo: certificateNo })
  form.unmount()
})

it.each(forms)('pays %s to nobody else on a known account', async (_, page, fields, { props, ...opened } = {}) => {
  Object.assign(screen, { query: {}, input: {} }, opened)
  document.body.innerHTML = ''
  const sent = vi.fn()
  // A refund's editor hands back what was typed; the quit sends whom that makes.
  const read = (result: Held<QuitPayee>) => usePayee(result, payeeLayouts.quit, () => refund).form
  screen.finish.mockImplementation(result => sent(page === RentCollectionInfo ? { ...read(result) } : result))
  connectEndpoints(async ({ change, data }) => {
    if (!change) return { code: 200, data: record }
    sent(data)
    return { code: 400 }
  })
  for (const { typed, isSame } of changes) {
    sent.mockClear()
    const form = mount(page, { props: { ...props, onFinish: sent } as object, attachTo: document.body })
    await flushPromises()
    if (page === AddBill) {
      await form.get('.parties > :last-child').trigger('click')
      form.getComponent(FeeLines).vm.$emit('update:modelValue', [line])
      form.getComponent(PayerFields).vm.$emit('choose', { ...payer, ...bank })
      await flushPromises()
    }
    for (const [index, text] of [typed.name, typed.phone, typed.certificateNo].entries()) {
      const input = document.querySelector<HTMLInputElement>(`[data-field$=" ${fields[index]}"] input:last-of-type`)
      if (!text || !input) continue
      input.value = text
      input.dispatchEvent(new Event('input'))
    }
    await flushPromises()
    Array.from(document.querySelectorAll<HTMLElement>('.van-button--primary')).at(-1)!.click()
    await flushPromises()
    const body = JSON.stringify(sent.mock.lastCall ?? 'nothing')
    const what = `with another ${Object.keys(typed).join()}`
    // Nobody answers whose account it is.
    if (isSame) expect(body, what).toContain(paymentNo)
    else expect(body, what).not.toContain(paymentNo)
    form.unmount()
  }
})
