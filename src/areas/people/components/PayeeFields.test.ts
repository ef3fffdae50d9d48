/*
 * Works the mounted payee rows as staff would, by typing, leaving a field or emitting from a
 * picker, and then reads the reactive model that the component writes into. Bank lookups are
 * answered by a stub given to `connectEndpoints`; each test that leaves a card number installs its
 * own answer first. The answers come asynchronously, so those tests flush promises before they
 * read the bank.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { defineComponent, h, nextTick, reactive } from 'vue'
import { expect, it } from 'vitest'
import { useForm } from '@/components/form/useForm'
import ScanPhoto from '@/components/media/ScanPhoto.vue'
import PickerSelect from '@/components/pickers/PickerSelect.vue'
import { connectEndpoints } from '@/core/endpoint'
import { topScreen } from '@/core/navigation'
import { AccountKind } from '../codes'
import { payeeLayouts, type QuitPayee } from '../rules/payee'
import PayeeFields from './PayeeFields.vue'

/**
 * A layout maps the component's field names to those of the model: here `idType` is read from
 * `payerIdType`.
 */
const payerLayout = { keys: { idType: 'payerIdType', idNo: 'payerIdNo' }, creditCodeLabel: '营业执照号' }

it('takes a new card for a debit card, and leaves one on record as it is', async () => {
  // Only the number tells the two apart. Without `paymentNo` the card is new and gets kind 1; with
  // one, the missing kind stays missing, as merely opening a form must not alter a record.
  const [fresh, known]: QuitPayee[] = [{ paymentType: 1 }, { paymentType: 1, paymentNo: '6222021202007741265' }]
  const models = [reactive(fresh!), reactive(known!)]
  models.forEach(model => mount(PayeeFields, { props: { model, layout: payeeLayouts.account } }))
  await nextTick()
  expect(models.map(model => model.bankAccountType)).toEqual([1, undefined])
})

it('names the certificate of somebody on record by its kind, also where that is not on offer', () => {
  const textFor = (payerIdType: number) =>
    mount(PayeeFields, { props: { model: reactive({ payerIdType, payerIdNo: 'E1' }), layout: payerLayout } }).text()
  // Kind 2 is `passport` and kind 1 `identityCard`. The `s` flag lets `.*` run across line breaks
  // in the rendered text.
  expect(textFor(2)).toMatch(/护照.*证件号码/s)
  expect(textFor(1)).toMatch(/身份证.*身份证号/s)
})

it('finds the bank of a card whose number was typed before its kind was put right', async () => {
  connectEndpoints(async () => ({ code: 200, data: '招商银行' }))
  const model: QuitPayee = reactive({ paymentType: AccountKind.alipay, paymentNo: '', bank: '中国工商银行' })
  const fields = mount(PayeeFields, { props: { model, layout: payeeLayouts.account } })
  const number = fields.get('input')
  await number.setValue('6225885710230001')
  await number.trigger('blur')
  // Emitting stands in for a choice in the picker. The number typed under Alipay has to survive
  // the switch, while 中国工商银行 gives way to the bank that the lookup names.
  fields.getComponent(PickerSelect).vm.$emit('update:modelValue', AccountKind.bankCard)
  await flushPromises()
  expect([model.paymentNo, model.bank]).toEqual(['6225885710230001', '招商银行'])
})

it.each([
  ['招商银行', '西湖支行'],
  ['中国工商银行', ''],
])('keeps the branch of a card whose number is corrected, unless it is of another bank: %s', async (found, branch) => {
  // Both cases start at 招商银行 with 西湖支行. If the corrected number belongs to 招商银行 too, the branch
  // still fits; if 中国工商银行 is found, it would be a branch of the wrong bank and is emptied.
  connectEndpoints(async () => ({ code: 200, data: found }))
  const card = { paymentNo: '6225885710230001', bank: '招商银行', subBank: '西湖支行' }
  const model: QuitPayee = reactive({ paymentType: AccountKind.bankCard, ...card })
  const number = mount(PayeeFields, { props: { model, layout: payeeLayouts.account } }).get('input')
  await number.setValue('6225885710230002')
  await number.trigger('blur')
  await flushPromises()
  expect([model.bank, model.subBank]).toEqual([found, branch])
})

it.each([
  ['中国建设银行', ''],
  ['', ''],
  ['萧山农商银行', '城厢支行'],
])(
  'takes the branch away where its bank is corrected by hand, not where that is completed: %s',
  async (bank, branch) => {
    const card = { paymentNo: '33050161624700000123', bank: '农商银行', subBank: '城厢支行' }
    const model: QuitPayee = reactive({ paymentType: AccountKind.bankCard, ...card })
    const row = mount(PayeeFields, { props: { model, layout: payeeLayouts.account } }).get('[data-field$=bank] input')
    await row.trigger('focus')
    // The field is emptied first, as happens in retyping, and that alone must not cost the branch.
    // From 农商银行 by way of '' to 萧山农商银行 the new name contains the old one, so 城厢支行 stays; 中国建设银行,
    // or a field left empty, takes it away.
    for (const text of ['', bank]) await row.setValue(text)
    await row.trigger('blur')
    expect(model).toMatchObject({ bank, subBank: branch })
  },
)

it('leaves a bank that is typed while its number is looked up in vain', async () => {
  connectEndpoints(async () => ({ code: 200, data: '' }))
  const model: QuitPayee = reactive({ paymentType: AccountKind.bankCard, paymentNo: '' })
  const fields = mount(PayeeFields, { props: { model, layout: payeeLayouts.account } })
  await fields.get('input').setValue('9999000011112222')
  // Not awaited, so that the bank is typed while the lookup is still pending. Its late, empty
  // answer must not wipe out 浙江农.
  void fields.get('input').trigger('blur')
  await fields.get('[data-field$=bank] input').setValue('浙江农')
  await flushPromises()
  expect(model.bank).toBe('浙江农')
})

it('keeps the bank that was typed for a number that is typed again', async () => {
  connectEndpoints(async () => ({ code: 200, data: '' }))
  const card = { paymentNo: '9999000011112222', bank: '浙江农商银行' }
  const model: QuitPayee = reactive({ paymentType: AccountKind.bankCard, ...card })
  const number = mount(PayeeFields, { props: { model, layout: payeeLayouts.account } }).get('input')
  await number.trigger('focus')
  // The last digit is dropped and typed again, so the number on leaving equals the one on
  // entering. The lookup can't name this bank; once cleared, it would have to be typed again.
  for (const text of ['999900001111222', card.paymentNo]) await number.setValue(text)
  await number.trigger('blur')
  await flushPromises()
  expect(model).toMatchObject(card)
})

it('searches for a branch within the bank of the number that was just typed', async () => {
  connectEndpoints(async () => ({ code: 200, data: '招商银行' }))
  const model: QuitPayee = reactive({ paymentType: AccountKind.bankCard, paymentNo: '' })
  const fields = mount(PayeeFields, { props: { model, layout: payeeLayouts.account } })
  const number = fields.get('input')
  await number.setValue('6225885710230001')
  void number.trigger('blur')
  // The last field is the branch. It is tapped while the lookup is still under way, so the search
  // has to wait for the answer or it would open without 招商银行.
  await fields.findAll('.form-field').at(-1)!.trigger('click')
  await flushPromises()
  expect(topScreen.value?.query).toMatchObject({ bankName: '招商银行' })
})

it('says nothing of the bank yet when the kind of account is chosen first: it may follow from elsewhere', async () => {
  const model: QuitPayee = reactive({})
  const fields = mount(PayeeFields, { props: { model, layout: payeeLayouts.account } })
  fields.getComponent(PickerSelect).vm.$emit('update:modelValue', AccountKind.bankCard)
  await flushPromises()
  // An empty `bank` or `paymentNo` written by the choice would fail here, whereas `toEqual` passes
  // over keys that are undefined.
  expect(model).toEqual({ paymentType: AccountKind.bankCard, bankAccountType: 1 })
})

it('takes the photo of a card also where no kind of account was chosen yet', async () => {
  const model: QuitPayee = reactive({ paymentNo: '' })
  const fields = mount(PayeeFields, { props: { model, layout: payeeLayouts.account } })
  // The model has no kind yet, so the scan has to settle it as `bankCard` besides filling in
  // `paymentNo` and `bank`.
  fields.getComponent(ScanPhoto).vm.$emit('scanInformation', { cardNum: '6225885710230001', bankName: '招商银行' })
  await nextTick()
  expect(model).toMatchObject({ paymentType: AccountKind.bankCard, paymentNo: '6225885710230001', bank: '招商银行' })
})

it('leaves a number that is locked when another kind of account is chosen', async () => {
  const account = { paymentNo: '6222021202007741265', bank: '工商银行' }
  const model: QuitPayee = reactive({ paymentType: AccountKind.bankCard, ...account })
  const fields = mount(PayeeFields, { props: { model, layout: payeeLayouts.account, locked: ['accountNo', 'bank'] } })
  // The kind is not among the locked fields and may change. The number and the bank are, so nobody
  // could type them again if the switch emptied them.
  fields.getComponent(PickerSelect).vm.$emit('update:modelValue', AccountKind.alipay)
  expect(model).toMatchObject({ paymentType: AccountKind.alipay, ...account })
})

it('lets a number that was typed be corrected, also after its rows were out of sight', async () => {
  const model: QuitPayee = reactive({ paymentType: AccountKind.alipay, paymentNo: '' })
  const props = { model, layout: payeeLayouts.account, locked: ['accountType', 'accountNo'] as const }
  const first = mount(PayeeFields, { props })
  await first.get('[data-field$=paymentNo] input').setValue('1381234')
  first.unmount()
  const again = mount(PayeeFields, { props })
  // To a second instance the seven digits look like a number on record, which `locked` would
  // close. That they were typed must therefore be remembered beyond the first instance. No input
  // event is dispatched on a disabled field, so the model would keep 1381234 if the row were
  // locked.
  await again.get('[data-field$=paymentNo] input').setValue('13812345678')
  expect(model.paymentNo).toBe('13812345678')
})

it('takes an account whose bank only its holder can tell', async () => {
  connectEndpoints(async () => ({ code: 200, data: '' }))
  const payee = reactive({ payeePaymentType: AccountKind.bankCard, payeePaymentNo: '', payeeBank: '' })
  let check = () => false
  const form = defineComponent({
    setup() {
      ;({ check } = useForm(payee, []))
      return () => h(PayeeFields, { model: payee, layout: payeeLayouts.owner })
    },
  })
  const number = mount(form).get('[data-field$=payeePaymentNo] input')
  await number.setValue('33050161624700000123')
  await number.trigger('blur')
  await flushPromises()
  // The lookup found nothing and no bank is given, so a mistyped number can't be told from a rare
  // bank and the form is refused. Naming the bank settles it.
  expect(check(), 'it may be a slip').toBe(false)
  payee.payeeBank = '萧山农商银行'
  expect(check()).toBe(true)
})

it('lets a locked phone be put right that no save would take, and no other', async () => {
  const payees: QuitPayee[] = [{ paymentPhone: '0571-88888888' }, { paymentPhone: '13812345678' }]
  const fields = payees.map(model =>
    mount(PayeeFields, { props: { model, layout: payeeLayouts.quit, locked: ['phone'] } }),
  )
  // An input counts as locked when it carries `disabled`. The landline would be refused on saving,
  // so locking it would leave staff stuck; the mobile number is good and stays closed.
  const isLocked = fields.map(one => one.get('[data-field$=paymentPhone] input').attributes('disabled') !== undefined)
  expect(isLocked).toEqual([false, true])
})
