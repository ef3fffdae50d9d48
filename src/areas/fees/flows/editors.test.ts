/*
 * Checks the rules of the fee-line editors and of the payment fields, dates and remarks around
 * them. Most tests open a variant through `edit`, which runs the real `useFeeLines` without a
 * screen and enters values the way a row would. The sheet of subjects is mocked, and requests get
 * canned answers that are set up anew before each test. Expectations look either at the line on
 * the screen or at `result`, which has passed through `onSave`; the two can differ.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { columnRules, settingOf, type Column } from '@/components/configured/columns'
import DateField from '@/components/form/DateField.vue'
import { useForm } from '@/components/form/useForm'
import PickerSelect from '@/components/pickers/PickerSelect.vue'
import { parseDate } from '@/core/date'
import { connectEndpoints } from '@/core/endpoint'
import { toastText } from '@/core/feedback'
import type { CheckInFee, WithSubject } from '../api'
import PaymentRecordFields from '../components/PaymentRecordFields.vue'
import { useFeeLines } from '../components/useFeeLines'
import { lineRights } from '../rules/lineRights'
import { paidAt, type PaymentRecord } from '../rules/payment'
import { subjectsOf } from '../rules/subjects'
import { checkInFeeEditor, frameworkFeeEditor, type FrameworkFee } from './checkInFees'
import type { FeeEditor, FeeLinesInput } from './editor'
import { extensionFeeEditor, followSpan } from './extensionFees'
import { contractFeeEditor, houseFeeEditor, resetFeeEditor } from './otherFees'
import { checkOutLineEditor, ownerQuitLineEditor, quitLineEditor, type QuitFeeLine } from './settlementLines'
import { paymentOf } from './paymentOf'
import { pickFeeSubject } from './subjects'
import { askSubjects } from './subjectSource'

// Replaces the sheets by empty mocks; `choose` decides what the user picks.
vi.mock('./subjects')

/**
 * `key` is a deposit through its group, while `property` carries the tag of the property fee, for
 * which an amount can be computed.
 */
const groups = [
  { id: 'g1', name: '押金', lable: 'FEESUBJECT@DEPOSIT', metaList: [{ id: 'key', name: '钥匙押金' }] },
  {
    id: 'g2',
    name: '服务',
    lable: 'FEESUBJECT@SERVICE',
    metaList: [{ id: 'property', name: '物业费', tag: 'PROPERTY_FEE' }],
  },
]

/**
 * The answers refer to this very object, so a test can change the setting between two requests. A
 * new one before each test keeps such changes from leaking.
 */
let collected: { default?: string; unEditable?: number } = {}
beforeEach(() => {
  collected = { default: 'pos' }
  const answers: [path: string, data: unknown][] = [
    [
      'by_pid',
      [
        { id: 'cash', name: '现金', tag: 'CRASH' },
        { id: 'bank', name: '银行转账' },
        { id: 'pos', name: 'POS机', tag: 'ALLINPAY_POS' },
      ],
    ],
    ['dictionary', groups],
    ['property_fee', 8400],
    ['bear_percent', 2500],
    [
      'module_field_config',
      {
        fieldsObj: {
          collectionPaymentMethod: collected,
          paymentMethod: { default: 'bank' },
          paymentNotePaid: { required: 1 },
        },
      },
    ],
  ]
  // The first path contained in the URL wins, so the order of the answers matters. Other requests
  // succeed without data.
  connectEndpoints(async ({ url }) => ({ code: 200, data: answers.find(([path]) => url.includes(path))?.[1] }))
})

/** The editor's first line, handled as its rows would. */
function edit<Line extends WithSubject>(
  editor: FeeEditor<Line>,
  lines: Line[] = [],
  task: FeeLinesInput['task'] = 'add',
) {
  // Runs outside a component, so nothing is drawn and the columns are read straight from the
  // computed cards.
  const screen = useFeeLines({ editor, lines, task })
  // Read anew each time, because columns are rebuilt after a change; `line` below can be kept, as
  // it stays the same reactive object.
  const card = () => screen.cards.value[0]!
  const column = (prop: Column<Line>['prop']) => card().columns.find(column => column.prop === prop)!
  return {
    ...screen,
    line: card().line,
    column,
    /** Why the row is locked: its tip, or true. */
    lock: (prop: Column<Line>['prop']) =>
      Boolean(settingOf(column(prop).disabled, card().line)) && (column(prop).lockedTip ?? true),
    rules: () => columnRules({ columns: card().columns }, card().line),
    async enter(prop: keyof Line & string, value: unknown) {
      // The old value is read before the assignment, since the callback needs it to tell what was
      // changed.
      const [{ cb }, before] = [column(prop), card().line[prop]]
      Object.assign(card().line, { [prop]: value })
      cb?.(card().line, before)
      await flushPromises()
    },
    async choose(id: string) {
      // Choosing the subject that the line already has does nothing, as `chooseSubject` ignores
      // it.
      vi.mocked(pickFeeSubject).mockResolvedValue(subjectsOf(groups).find(subject => subject.id === id))
      await column('feeSubjectId').click!(card().line)
      // Waits for `onSubject`, which may still be asking for something, such as the occupant's
      // share.
      await screen.settled()
    },
  }
}

/**
 * The rights arrive as JSON text inside the setting. In the cases below, `feeAdd` 1 permits both
 * directions, 2 only receivables and 3 only payables.
 */
const rights = (onOff: number, feeAdd: string) => lineRights({ onOff, value: JSON.stringify({ feeAdd }) })
const water = {
  feeSubjectId: 'water',
  feeSubjectName: '水费',
  feeDirection: 1,
  amount: 1200,
  beginDate: '2024-04-01',
  endDate: '2024-05-01',
}

// Both lines have the same subject, so only the position tells which one is changed. The typed 0
// has to survive as an amount and not turn into an empty value.
test("a changed line keeps its other fields and its place, and the opener's list stays untouched", async () => {
  const lines = [
    { ...water, belongingMeterId: 'm1' },
    { ...water, amount: 5 },
  ]
  const { enter, result } = edit(quitLineEditor({ quiteDate: '2024-05-01' }), lines, 0)
  await enter('amount', 0)
  expect(result()).toEqual([
    { ...water, belongingMeterId: 'm1', amount: 0, comment: '2024.05.01退租费用清算"水费"' },
    lines[1],
  ])
  expect(lines[0]!.amount).toBe(1200)
})

const generated = '退租自动生成的费用不支持修改!'
const cleaning = '退租加收保洁费不支持修改!'

// The last column lists the locks of direction, subject and amount: a text is the tip shown, true
// a lock without a tip, false an open row. A missing amount stays open even where editing is
// forbidden, because somebody has to fill it in. The cleaning fee is known by its remark, whatever
// date stands before it.
test.each<[string, Partial<QuitFeeLine>, [number, string], unknown[]]>([
  ['all allowed', { systemFul: true }, [1, '1'], [false, false, false]],
  ['only receivables may be added', {}, [1, '2'], ['不支持添加支出账单!', false, false]],
  ['only payables may be added', {}, [1, '3'], ['不支持添加收入账单!', false, false]],
  ['generated, no editing', { systemFul: true }, [0, '1'], [generated, generated, generated]],
  ['generated without an amount', { systemFul: true, amount: null }, [0, '1'], [generated, generated, false]],
  [
    'the cleaning fee',
    { systemFul: true, comment: '2024.05.01退租加收保洁费' },
    [1, '1'],
    [cleaning, cleaning, cleaning],
  ],
  ['unchangeable', { unchangeable: 1 }, [1, '1'], [true, true, false]],
])('locks direction, subject and amount of a quit line: %s', (_, changes, [onOff, feeAdd], locks) => {
  const { lock } = edit(quitLineEditor({ operate: rights(onOff, feeAdd) }), [{ ...water, ...changes }], 0)
  expect([lock('feeDirection'), lock('feeSubjectId'), lock('amount')]).toEqual(locks)
})

test('an amount that staff have filled in for the system can be put right', () => {
  const worked = { ...water, systemFul: true, amount: null }
  // `worked` is the line as the system made it, still without an amount. With 5000 filled in, the
  // line alone would look like a generated one that is locked, so the editor has to compare the
  // two.
  const { lock } = edit(quitLineEditor({ operate: rights(0, '1'), worked }), [{ ...worked, amount: 5000 }], 0)
  expect(lock('amount')).toBe(false)
})

// Only payables may be added here, so the line must start with direction 2; a locked row with the
// wrong direction could not be corrected.
test('a new line of a check-out holds to the directions that may be added', () => {
  const { line, lock } = edit(checkOutLineEditor({ operate: rights(1, '3') }))
  expect([line.feeDirection, lock('feeDirection')]).toEqual([2, '不支持添加收入账单!'])
})

// The remark with the earlier day is rewritten on opening, before anything is entered. A period
// that is missing must not block the save, so only subject and amount have rules.
test("an owner's line may lack a period, and its remark follows the day of the quit unless it was typed", () => {
  const stored = { feeSubjectId: 'water', feeSubjectName: '水费', feeDirection: 2, amount: 1200 }
  const open = (comment: string) => edit(ownerQuitLineEditor('2024-05-02'), [{ ...stored, comment }], 0)
  const { line, rules } = open('2024.05.01退租费用清算"水费"')
  expect(rules().map(({ field }) => field)).toEqual(['feeSubjectId', 'amount'])
  expect([line.comment, open('少收100').line.comment]).toEqual(['2024.05.02退租费用清算"水费"', '少收100'])
})

// The remark names subject and direction, so it is rewritten with each of them as long as it is
// still the generated one. Once it reads otherwise, a change of direction leaves it alone. The new
// begin lies after any end the line started with, which empties the end.
test("a reduction's remark follows subject and direction; crossing days empty the other end", async () => {
  const { line, choose, enter } = edit(quitLineEditor({ leavingAddresses: ['A栋101', 'A栋102'] }))
  await choose('property')
  expect(line.comment).toMatch(/操作“A栋101，A栋102”缩租，新增物业费付款$/)
  await enter('feeDirection', 1)
  expect(line.comment).toMatch(/物业费收款$/)
  line.comment = '按约定退一半'
  await choose('property')
  await enter('feeDirection', 2)
  expect(line.comment).toBe('按约定退一半')
  await enter('beginDate', '2099-01-01')
  expect([line.endDate, toastText.value]).toEqual([undefined, '开始日期不能大于结束日期'])
})

// The remark that came with the line spoke of water and would be wrong for the new subject, so it
// gives way although it isn't one of the generated reduction remarks.
test('a line that was worked out for a reduction says what staff have made of it', async () => {
  const line = { ...water, comment: '2024年5月水费' }
  const { choose, result } = edit(quitLineEditor({ leavingAddresses: ['A栋101'] }), [line], 0)
  await choose('property')
  expect(result()[0]!.comment).toMatch(/缩租，新增物业费收款$/)
})

// 8400 is the answer to the request for the houses' property fee. Typing 9000 turns type 3,
// automatic, into type 1, fixed. The discount has to be gone as a key and not merely be undefined.
test('a property fee is computed until its amount is typed, which also drops a discount', async () => {
  const { line, choose, enter } = edit(contractFeeEditor({ houseIdList: ['h'] }))
  line.discountType = 1
  await choose('property')
  await enter('type', 3)
  expect(line.price).toBe(8400)
  await enter('price', 9000)
  expect([line.type, 'discountType' in line]).toEqual([1, false])
})

// An empty list still offers all three ways to an amount; only an undefined one leaves the
// automatic way out.
test('a form that knows no houses offers no computed property fee, which would be nothing', async () => {
  const rulesOffered = async (houseIdList?: string[]) => {
    const { choose, column } = edit(contractFeeEditor({ houseIdList }))
    await choose('property')
    return (column('type').options as unknown[]).length
  }
  expect([await rulesOffered([]), await rulesOffered()]).toEqual([3, 2])
})

// Direction 1 is income and 2 is expense. The deposit sets the direction in both cases, but only
// for a tenant does it also lock the row.
test.each([
  [{ withDirection: true }, 1, true],
  [{ withDirection: true, ofOwner: true }, 2, false],
])('tenants pay deposits, and an owner gets them: %o', async (options, direction, isLocked) => {
  const { line, choose, column } = edit(contractFeeEditor(options))
  await choose('key')
  expect([line.feeDirection, Boolean(column('feeDirection').disabled)]).toEqual([direction, isLocked])
})

// The stored property fee isn't on the screen while a line is added, yet its subject counts as
// taken. 99 is `PayCycle.once`.
test("a house's deposit is paid once, and a subject in use isn't offered again", async () => {
  const { line, choose, lock } = edit(houseFeeEditor(), [{ feeSubjectId: 'property', type: 1 }])
  await choose('key')
  expect(vi.mocked(pickFeeSubject).mock.lastCall?.[1]?.disabled).toEqual(['property'])
  expect([line.periodMonth, lock('periodMonth')]).toEqual([99, true])
})

// The terms are entered before the slip, so that there is something to put back. While the deposit
// is chosen the cycle is 99; back at the property fee, cycle 3 and direction 2 must return.
test.each([
  ['a house', () => houseFeeEditor()],
  ['a contract', () => contractFeeEditor({ withDirection: true })],
  ['a check-in', () => checkInFeeEditor({})],
  ['a framework contract', () => frameworkFeeEditor()],
])('a slip to a deposit changes no other fee of %s', async (_, editor) => {
  const { line, choose } = edit<WithSubject & { periodMonth?: number; feeDirection?: number }>(editor() as never)
  await choose('property')
  const terms = { periodMonth: 3, feeDirection: 2 }
  Object.assign(line, terms)
  await choose('key')
  expect(line.periodMonth).toBe(99)
  await choose('property')
  expect(line).toMatchObject(terms)
})

// The stored line doesn't name the group of its subject, so the lock depends on the list of
// subjects. That is requested on opening, hence the flush before the check.
test("a reservation's deposit stays paid once in a check-in", async () => {
  const { lock } = edit(checkInFeeEditor({}), [{ feeSubjectId: 'key', periodMonth: 99 }], 0)
  await flushPromises()
  expect(lock('periodMonth')).toBe(true)
})

// In the second half no cycle was chosen before the slip. There is nothing to put back, and
// `payOnce` fills the gap with 99.
test('a framework contract knows a stored deposit by its subject, and leaves a fee paid once after a slip to one', async () => {
  const { lock } = edit(frameworkFeeEditor(), [{ feeSubjectId: 'key', periodMonth: 99 } as FrameworkFee], 0)
  await flushPromises()
  expect(lock('periodMonth')).toBe(true)
  const { line, choose } = edit(frameworkFeeEditor())
  await choose('key')
  await choose('property')
  expect(line.periodMonth).toBe(99)
})

// The deposit turns direction 2 into 1 for as long as it is chosen. What would be sent then has
// type 1 with the 8400 kept, since a deposit isn't computed. Choosing the property fee again
// brings back every term, type 3 included.
test('in a reset of bills, a slip to a deposit turns no payment into income, and a typed amount is no longer computed', async () => {
  const fee = {
    feeSubjectId: 'property',
    feeSubjectName: '物业费',
    feeDirection: 2,
    periodMonth: 1,
    type: 3,
    price: 8400,
  }
  const { line, choose, enter, result } = edit(resetFeeEditor(), [fee], 0)
  await flushPromises()
  await choose('key')
  expect(line.feeDirection).toBe(1)
  expect(result()).toMatchObject([{ type: 1, price: 8400 }])
  await choose('property')
  expect(line).toMatchObject(fee)
  await enter('price', 9000)
  expect(line).toMatchObject({ type: 1, price: 9000 })
})

// Without contracts the occupant bears everything, 10,000 hundredths of a percent. Where contracts
// exist but none is chosen, nothing can be asked and the share stays open. Contract `c` answers
// 2500, which is 25%.
test.each([
  [{}, 10_000],
  [{ hasContracts: true }, undefined],
  [{ contractId: 'c' }, 2500],
])("the occupant's share of a check-in %o", async (stay, share) => {
  const { line, choose } = edit(checkInFeeEditor(stay))
  await choose('property')
  expect(line.bearPercent).toBe(share)
})

// The deposit is chosen first and gets its share of 2500, then the endpoint starts to fail. A
// refusal keeps the new subject and clears the share; a lost request clears the subject, so the
// row has to be chosen again. With no subject left, the share isn't compared.
test.each([
  ['is refused', () => Promise.resolve({ code: 500 }), 'property'],
  ['is lost', () => Promise.reject(new Error()), undefined],
])("a fee never keeps the occupant's share of another one when its own %s", async (_, answer, subject) => {
  const { line, choose } = edit(checkInFeeEditor({ contractId: 'c' }))
  await choose('key')
  connectEndpoints(answer)
  await choose('property')
  expect([line.feeSubjectId, subject && line.bearPercent]).toEqual([subject, undefined])
})

// With cycle 1 the row is open although the stay is paid at once, because otherwise the fee could
// not be switched over. After 99 is chosen, it locks and there is no way back to monthly.
test('a monthly fee follows a stay that is paid at once now', async () => {
  const fee = { feeSubjectId: 'property', feeSubjectName: '物业费', periodMonth: 1 } as CheckInFee
  const { lock, enter } = edit(checkInFeeEditor({ periodMonth: 99 }), [fee], 0)
  expect(lock('periodMonth')).toBe(false)
  await enter('periodMonth', 99)
  expect(lock('periodMonth')).toBe(true)
})

// Type 9 replaces the amount row by a plain text without a rule, and the 1250 typed before is
// emptied. The discount of 0 goes out as an empty text, as `onSave` treats both as nothing.
test('a framework fee that is set on signing needs no amount, and no discount travels as an empty text', async () => {
  const { enter, rules, result } = edit(frameworkFeeEditor())
  await enter('amountValue', 1250)
  await enter('amountType', 9)
  await enter('discountValue', 0)
  expect(rules().map(rule => rule.message)).not.toContain('请输入金额')
  expect(result()).toMatchObject([{ amountValue: '', discountValue: '' }])
})

// The figure of the kind that is left is set aside, the field is emptied for the new kind, and
// coming back restores it. 5000 as an amount off would otherwise be read as tenths.
test('each kind of amount keeps its own figure over a slip, and none goes out with another', async () => {
  const framework = edit(frameworkFeeEditor())
  await framework.enter('discountValue', 5000)
  await framework.enter('discountType', 2)
  expect(framework.line.discountValue).toBe('')
  await framework.enter('discountType', 1)
  expect(framework.line.discountValue).toBe(5000)

  // Here the two kinds have fields of their own. The one not in use is neutralized, price to 0 or
  // percent to null, so that a fee never carries both.
  const { line, enter } = edit(contractFeeEditor())
  await enter('price', 5000)
  await enter('type', 2)
  await enter('percent', 10)
  expect(line.price).toBe(0)
  await enter('type', 1)
  expect([line.price, line.percent]).toEqual([5000, null])
  await enter('type', 2)
  expect([line.price, line.percent]).toEqual([0, 10])
})

// A stored price of 0 counts as not typed, so the computed 8400 is kept on the way back to a fixed
// amount, while 5000 is restored.
test('a typed amount outlives a look at the computed one, which stays where none was typed', async () => {
  const fee = { feeSubjectId: 'property', feeSubjectName: '物业费', type: 1 }
  const after = async (price: number) => {
    const { line, enter } = edit(contractFeeEditor({ houseIdList: ['h'] }), [{ ...fee, price }], 0)
    await enter('type', 3)
    expect(line.price).toBe(8400)
    await enter('type', 1)
    return line.price
  }
  expect([await after(5000), await after(0)]).toEqual([5000, 8400])
})

// The value is changed to 1 first: the old one must stay among the options because the stored line
// had it, not because the line still has it.
test.each([
  ['a contract', contractFeeEditor, 'periodMonth', 100],
  ['a house', houseFeeEditor, 'periodMonth', 4],
  ['a framework contract', frameworkFeeEditor, 'amountType', 2],
])('a stored fee of %s can have its own terms again that new ones aren’t offered', async (_, editor, field, own) => {
  const line = { feeSubjectId: 'property', [field]: own }
  const { enter, column } = edit<WithSubject>(editor() as never, [line], 0)
  await enter(field as never, 1)
  expect(column(field as never).options).toContainEqual(expect.objectContaining({ id: own }))
})

// `paymentOf` tells what would be sent, while the model holds only what somebody has entered.
// Keeping the defaults out of the model lets them follow the direction and the day.
test('way and day of a payment follow the direction of the money until somebody has chosen', async () => {
  const model: PaymentRecord = reactive({})
  const shown = () => [paymentOf(model).paymentMethod, paymentOf(model).practicalTime]
  let check = () => false
  // The form's check is taken out of the setup, so that the test can ask it whether the fields
  // below are complete.
  const Form = defineComponent(
    (props: { net: number; deptId?: string }) => {
      ;({ check } = useForm({}, []))
      return () => h(PaymentRecordFields, { model, ...props })
    },
    { props: ['net', 'deptId'] },
  )
  async function show(net: number, deptId?: string) {
    const form = mount(Form, { props: { net, deptId } })
    await flushPromises()
    return form
  }
  // Only `Date` is faked; with the timers stopped too, `flushPromises` could wait forever.
  vi.useFakeTimers({ now: parseDate('2024-03-05'), toFake: ['Date'] })
  const form = await show(0)
  expect(shown()).toEqual(['cash', '2024-03-05'])
  // A negative sum is money paid out, for which other settings hold: `bank` is the usual way and a
  // note is required.
  await form.setProps({ net: -1 })
  expect([shown()[0], check(), toastText.value]).toEqual(['bank', false, '请输入支付备注！'])
  // Taken up again on another day: nobody has chosen anything.
  expect(JSON.stringify(model)).toBe('{}')
  vi.setSystemTime('2024-03-06T04:00Z')
  const again = await show(0)
  expect(shown()).toEqual(['cash', '2024-03-06'])
  expect(again.getComponent(DateField).props('max'), 'nothing was paid after today').toBe('2024-03-06')
  // `cash` was already shown as the default, but now it is a choice and must outlast the change of
  // direction that led to `bank` before.
  again.getComponent(PickerSelect).vm.$emit('update:modelValue', 'cash')
  await again.setProps({ net: -1 })
  expect(shown()[0]).toBe('cash')
  again.unmount()
  // What the company has fixed holds all the same.
  Object.assign(collected, { default: 'bank', unEditable: 1 })
  // The fixed way covers the chosen one without erasing it: for the next department, where nothing
  // is fixed, `cash` is back.
  await show(0, 'strict')
  expect(shown()[0]).toBe('bank')
  Object.assign(collected, { default: undefined, unEditable: 0 })
  await show(0, 'other')
  expect(shown()[0]).toBe('cash')
  // Set up without a usual way, it is to be chosen.
  model.paymentMethod = undefined
  expect(shown()[0]).toBeUndefined()
  vi.useRealTimers()
})

// A payment dated today gets the current time of day. An earlier day stays at its beginning, a
// time that was given is kept, and no date gives no moment.
test.each([
  ['2024-03-05', '2024-03-05 13:07:09'],
  ['2024-03-04', '2024-03-04'],
  ['2024-03-05 09:30', '2024-03-05 09:30'],
  [undefined, undefined],
])('a payment of %s was made at %s', (practicalTime, moment) => {
  vi.useFakeTimers({ now: parseDate('2024-03-05 13:07:09') })
  expect(paidAt({ practicalTime })).toBe(parseDate(moment)?.getTime())
  vi.useRealTimers()
})

// `followSpan` answers whether the days of the fee were moved, in which case its amount may no
// longer fit. `part` ends on the 5th and not with the old span, so its days stay, but the span
// named in its bill remark is still brought up to date.
test('a fee for a whole extension follows its days, and one for some of them stays', () => {
  const whole = extensionFeeEditor('2024-03-01', '2024-03-10').newLine(true)
  const part = { ...whole, feeEndTime: '2024-03-05' }
  const follow = (fee: typeof whole) => followSpan(fee, ['2024-03-01', '2024-03-10'], ['2024-03-01', '2024-03-20'])
  expect([whole, part].map(follow), 'the amount is to be looked at').toEqual([true, false])
  expect([whole.feeEndTime, whole.billComment]).toEqual(['2024-03-20', '2024.03.01-2024.03.20合同延期产生的费用'])
  expect([part.feeEndTime, part.billComment]).toEqual(['2024-03-05', whole.billComment])
  // The begin moves this time, and the day of payment goes with it.
  followSpan(whole, ['2024-03-01', '2024-03-20'], ['2024-03-11', '2024-03-20'])
  expect([whole.feeBeginTime, whole.payDate]).toEqual(['2024-03-11', '2024-03-11'])
})

// A generated remark is recognized with or without a subject and whatever days it names, and it is
// rebuilt from the editor's own span. An empty one is filled in the same way, while wording of
// another form stays.
test.each([
  ['2024.03.01-2024.03.10合同延期产生的费用', '2024.03.01-2024.03.10合同延期产生的租金费用'],
  ['2024.03.01-2024.03.05合同延期产生的物业费费用', '2024.03.01-2024.03.10合同延期产生的租金费用'],
  ['', '2024.03.01-2024.03.10合同延期产生的租金费用'],
  ['按天收取，已与租客说明', '按天收取，已与租客说明'],
])('another subject for an extension makes of the remark "%s": "%s"', (detailComment, after) => {
  const editor = extensionFeeEditor('2024-03-01', '2024-03-10')
  const line = { ...editor.newLine(true), detailComment }
  editor.onSubject!(line, { id: 'rent', name: '租金', bigId: 'r', parentLable: '' }, undefined)
  expect(line.detailComment).toBe(after)
})

// `key` is both on offer and stored, and must appear once. `old` is missing from the groups, so it
// comes from the stored ones and is put at the end.
test('a subject that was chosen stays on offer once the company has disabled it', async () => {
  const stored = [
    { id: 'key', name: '钥匙押金' },
    { id: 'old', name: '网费' },
  ]
  const offered = subjectsOf((await askSubjects({ stored })).data!)
  expect(offered.map(({ id }) => id)).toEqual(['key', 'property', 'old'])
})
