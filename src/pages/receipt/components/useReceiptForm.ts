/*
 * Runs the form by which a receipt is applied for, issued, or both in one go. Whether `id` is set
 * decides the path: without it the record is a preview over the chosen lines, with it the view of
 * an existing receipt. The record fills `chosen`, a kept draft is laid over that, and `choices`
 * adds proposals for the type and the notifications. `submit` checks the form, applies where there
 * is no receipt yet, and then issues if asked to.
 */
import { computed, reactive, ref } from 'vue'
import { ReceiptType } from '@/areas/bills/codes'
import {
  applyReceipt,
  getReceiptView,
  issueReceipt,
  previewReceiptApply,
  type ReceiptForm,
  type ReceiptItem,
  type ReceiptPreview,
} from '@/areas/payments/api/receipts'
import { proposedAmount, RECEIPT_MODULE, receiptFieldDefaults, receiptTypesOf } from '@/areas/payments/rules/receipts'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { useKeptDraft } from '@/components/form/useDraft'
import { useForm, type FormRules } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { useRecord } from '@/components/frame/useRecord'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { toYuan, type Fen } from '@/core/money'
import { useScreen } from '@/core/navigation'
import { isGoodPhone } from '@/core/phone'
import { outcomeOf, type Envelope } from '@/core/request'
import { withoutMasked } from '@/core/text'

type Form = ReceiptForm & { lines: ReceiptItem[] }
/**
 * These fields have a proposal in `choices`; the rest, in `Plain`, hold just what was filled in or
 * typed.
 */
type Proposed = Pick<Form, 'receiptType' | 'isSmsNotify' | 'isEmailNotify'>
type Plain = Omit<Form, keyof Proposed>

/** What was paid out is negative. */
const isCovered = (money: Fen, most: Fen) => (most < 0 ? money <= 0 && money >= most : money <= most)

const rulesOf = ({ lines }: Form): FormRules<Form> => [
  { field: 'customerName', message: '请输入客户名称!' },
  { field: 'customerPhone', message: '请输入客户电话!' },
  { field: 'customerPhone', message: '客户电话格式不正确!', test: form => isGoodPhone(form.customerPhone) },
  { field: 'fullAddress', message: '请输入地址!' },
  ...lines.flatMap(({ feeSubjectName: name, issueMoney = 0, availableAmount }, index) => {
    // The index is part of the path, so that a message belongs to one line even where two have the
    // same name.
    const field = `lines.${index}.issueMoney` as const
    return [
      { field, message: `请输入${name}金额!` },
      {
        field,
        message: `${name}金额不得大于${toYuan(availableAmount)}`,
        // With 900 available, 900 passes and 901 fails. With -500 available, -300 passes, while
        // 100 and -600 fail.
        test: () => isCovered(issueMoney, availableAmount),
      },
    ]
  }),
]

/** How it went; the back end's reason stands behind the failure. */
async function attempt<Data>(request: Promise<Envelope<Data>>) {
  // Only a refusal is told here. Callers have to compare with `done`, as any other outcome also
  // means that the step didn't succeed.
  const outcome = await outcomeOf(request)
  if (outcome.kind === 'refused') toast(`开收据失败!${outcome.msg ?? ''}`)
  return outcome
}

/** The form that applies for a receipt over fee lines, issues one, or does both. */
export function useReceiptForm() {
  const { query, input, redirect } = useScreen<'pages/receipt/confirmReceiptInfo'>()
  // The chosen lines are lost with a reload.
  if (!query.id) useScreen<'pages/receipt/confirmReceiptInfo'>({ needsInput: true })
  // The input counts only together with `source`. With at least one line `id` starts undefined,
  // which marks a new application; otherwise it is a string, even if an empty one.
  const idList = query.source ? input?.map(line => line.billDetailId) : undefined
  /** Set once there is a receipt, so that an issue that has failed is tried again on the same one. */
  const id = ref(idList?.length ? undefined : (query.id ?? ''))
  // `receiptType` is left out on purpose: as long as nothing is chosen, the proposal below
  // applies.
  const chosen = reactive<Plain & Partial<Proposed>>({
    customerName: '',
    customerPhone: '',
    fullAddress: '',
    isSmsNotify: 0,
    isEmailNotify: 0,
    lines: [],
  })

  // `idList` is certain to be there when `id` is undefined. A new application's draft is kept
  // under its line ids, so another selection has another draft.
  const restore = useKeptDraft(`receipt/${id.value ?? idList!.join()}`, chosen)

  const source = useRecord<ReceiptPreview>(
    () => (id.value === undefined ? previewReceiptApply({ idList: idList! }) : getReceiptView({ id: id.value })),
    ({
      customerName,
      customerPhone,
      fullAddress,
      comment,
      isSmsNotify,
      isEmailNotify,
      notifyPhone,
      notifyEmail,
      receiptDetailList,
    }) => {
      // What was applied for, and perhaps approved, is what is issued.
      const isApplied = id.value !== undefined
      const proposed = proposedAmount(receiptDetailList, input)
      // For an existing receipt the line's own amount comes first, even if it is 0. A new
      // application passes over the preview's `issueMoney` and takes the proposed amount.
      const lines = receiptDetailList.map(line => ({
        ...line,
        measurementInfo: line.measurementInfo ?? '',
        issueMoney: (isApplied ? line.issueMoney : undefined) ?? proposed(line),
      }))
      // The draft is restored after both updates, or the record would overwrite what was typed.
      // The record's `receiptType` isn't copied, but reaches the form as a proposal.
      update(chosen, { customerName, customerPhone, fullAddress, comment, lines })
      const reached = { notifyPhone, notifyEmail }
      // An existing receipt keeps phone and email as they came, also when masked; a new
      // application starts without masked ones.
      update(chosen, { isSmsNotify, isEmailNotify }, isApplied ? reached : withoutMasked(reached))
      restore()
    },
  )
  const config = useFieldConfig(RECEIPT_MODULE, () => source.data?.deptId, receiptFieldDefaults)
  const choices: Choices<Plain, Proposed> = useChoices<Plain, Proposed>(
    chosen,
    {
      // A receipt that was applied for keeps the type that was asked for.
      receiptType: () => (id.value && source.data?.receiptType) || receiptTypesOf(config.fieldsObj).usual,
      // Also what a paper receipt reads and sends: a fixed field gives this 0 in place of the
      // chosen value.
      isSmsNotify: () => 0,
      isEmailNotify: () => 0,
    },
    // One on paper is handed over, and nobody can switch off then what was switched on before.
    { isFixed: field => field !== 'receiptType' && choices.form.receiptType === ReceiptType.paper },
  )
  const { form } = choices

  // The rules are built from the present lines, whose number and limits are known only once the
  // record has come.
  const { check } = useForm(form, () => rulesOf(form))

  const { busy, submit } = useSubmit(async (issues: boolean) => {
    if (!check()) return false
    // Copies the values before `id` is set. From then on the proposed type comes from the record,
    // and reading the form later could give another one.
    const { lines, ...content } = form
    const items = lines.map(line => ({ ...line, originalMoney: null }))
    // Skipped when an earlier attempt has already applied, so that trying a failed issue again
    // makes no second application.
    if (id.value === undefined) {
      const applied = await attempt(applyReceipt({ ...content, receiptApplyDetailList: items }, { silent: true }))
      if (applied.kind !== 'done') return false
      id.value = applied.data
      // The preview may name another type.
      form.receiptType = content.receiptType
    }
    const issuing = { ...content, id: id.value!, receiptIssueDetailList: items }
    // When the issue fails, `id` stays set and the screen stays open for another attempt. Without
    // `issues` the application alone is the success.
    if (issues && (await attempt(issueReceipt(issuing, { silent: true }))).kind !== 'done') return false
    toast(issues ? '收据开具成功' : '申请开收据成功')
    redirect('pages/receipt/receiptResult', {}, { id: id.value!, isIssued: issues })
    return true
  })

  const types = computed(() => receiptTypesOf(config.fieldsObj).options)
  return { source, form, types, isNew: computed(() => id.value === undefined), busy, submit }
}
