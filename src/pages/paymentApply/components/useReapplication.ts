import { computed, reactive, watch } from 'vue'
import type { BillFee } from '@/areas/bills/api/bills'
import { applyBillPayment, type PayeeInfo } from '@/areas/bills/api/settlement'
import { payeeInfoKeys } from '@/areas/bills/rules/payee'
import { nameSubjects } from '@/areas/fees/flows/subjectSource'
import {
  payAgain,
  previewPayingAgain,
  previewRestart,
  viewApplication,
  type AgainLine,
  type AgainPreview,
  type PaidLine,
  type RestartPreview,
} from '@/areas/payments/api/applications'
import { annexChanges } from '@/areas/payments/rules/annexes'
import { usePayee } from '@/areas/people/flows/usePayee'
import type { Held } from '@/areas/people/flows/usePerson'
import { payeeLayouts, withoutCard, type PayeeLayout } from '@/areas/people/rules/payee'
import { useKeptDraft } from '@/components/form/useDraft'
import { useRecord } from '@/components/frame/useRecord'
import type { FileRecord } from '@/core/api/files'
import { update } from '@/core/copy'
import { formatDate, getNowDay, momentOn } from '@/core/date'
import type { Fen } from '@/core/money'
import { okReply, type Envelope } from '@/core/request'
import { withoutMasked } from '@/core/text'

/** Of an application that is restarted, it also tells how its bill's line stands. */
export type ReappliedLine = AgainLine & Partial<Pick<BillFee, 'occurredMoney' | 'notOccurredMoney'>>

export const againComment = () => `${getNowDay()}再次付款产生费用科目`

/** `appliedFor`: the lines of the old application, where its record can be read. */
type Restart = RestartPreview & { appliedFor?: PaidLine[] }

/** What was applied for of each open line. Where nobody can tell, it is all that is open. */
function amountsOf(open: readonly BillFee[], appliedFor: readonly PaidLine[]): Fen[] {
  const isNamed = appliedFor.some(line => line.billDetailId)
  // A gateway may not name the lines. As many in the same directions are the same ones.
  const isAlike =
    appliedFor.length === open.length && open.every((line, at) => line.feeDirection === appliedFor[at]!.feeDirection)
  return open.map(({ id, notOccurredMoney }, at) => {
    if (isNamed) return appliedFor.find(line => line.billDetailId === id)?.payAmount ?? 0
    return isAlike ? appliedFor[at]!.payAmount : notOccurredMoney
  })
}

function fromRestart({ appliedFor = [], ...preview }: Restart) {
  const open = preview.detailList.filter(line => line.notOccurredMoney)
  const amounts = amountsOf(open, appliedFor)
  const { payeeType, payeeName: name, payeePhone: phone, idNo } = preview
  const { paymentAccountType, bankAccountType, bankCardNo, bankName, branchBankName } = preview
  return {
    payeeInfo: {
      payeeType,
      name,
      phone,
      idNo,
      paymentAccountType,
      bankAccountType,
      bankCardNo,
      bankName,
      branchBankName,
    },
    annexList: preview.annexList,
    lines: open.map((line, at) => ({ ...line, billDetailId: line.id, money: amounts[at], solution: 0 as const })),
  }
}

const fromPaid = (preview: AgainPreview) => ({
  payeeInfo: { ...preview.payeeInfo },
  annexList: preview.annexInfoList,
  lines: preview.billDetailList.map(line => ({ ...line, comment: againComment() })),
  predictDay: formatDate(preview.predictTime),
})

function contentOf(preview: Restart | AgainPreview) {
  const content = 'payeeInfo' in preview ? fromPaid(preview) : fromRestart(preview)
  return { ...content, payeeInfo: withoutMasked<PayeeInfo>(content.payeeInfo) }
}

async function previewNamed(id: string): Promise<Envelope<Restart>> {
  const [{ data, ...reply }, old] = await Promise.all([
    previewRestart({ id }),
    okReply(viewApplication({ id }, { silent: true })),
  ])
  await nameSubjects(data?.detailList ?? [], { silent: true })
  return { ...reply, data: data && { ...data, appliedFor: old?.data?.feeList } }
}

/** The form of a new application, filled from the old one, and its request. */
export function useReapplication(id: string, paysAgain: boolean) {
  const usual = payeeLayouts.application
  const layout: PayeeLayout = {
    ...usual,
    keys: payeeInfoKeys,
    messages: { ...usual.messages, badPhone: '收款人电话格式错误', accountType: '收款账号类型' },
    // Who was paid once can be paid again, also where the payee is locked.
    takesAnyNumber: paysAgain,
  }
  const form = reactive({
    lines: [] as ReappliedLine[],
    payee: { typed: {} } as Held<PayeeInfo>,
    annexList: [] as FileRecord[],
    applyRemarks: '',
    billComment: '',
    remindDay: '',
    predictDay: '',
  })
  const restore = useKeptDraft(`reapplicationOf/${id}/${paysAgain}`, form)
  let oldFiles: FileRecord[] = []

  const preview = useRecord<Restart | AgainPreview>(
    () => (paysAgain ? previewPayingAgain({ id }) : previewNamed(id)),
    data => {
      const { applyRemarks, billComment, billRemindDate } = data
      const { payeeInfo: _payee, ...own } = contentOf(data)
      oldFiles = [...own.annexList]
      update(form, own, { applyRemarks, billComment, remindDay: formatDate(billRemindDate) })
      restore()
    },
  )

  /** Whom the old one pays. */
  const known = () => (preview.data ? contentOf(preview.data).payeeInfo : {})
  const payee = computed(() => usePayee(form.payee, layout, known).form)

  // Somebody else may have paid a part meanwhile: no more than is left of a line can be applied for. What is paid
  // again was paid before, and gets a bill of its own.
  watch(
    () => preview.data,
    () => {
      for (const line of paysAgain ? [] : form.lines)
        if ((line.money ?? 0) > (line.notOccurredMoney ?? Infinity)) line.money = line.notOccurredMoney
    },
  )

  function send(): Promise<Envelope> {
    const { applyRemarks = '', billComment = '', remindDay, predictDay } = form
    const before = preview.data as Partial<AgainPreview>
    const isSameDay = !!remindDay && remindDay === formatDate(before.billRemindDate)
    const sent = { ...payee.value, ...withoutCard(payee.value) }
    const shared = {
      payeeInfo: { ...sent, branchBankName: sent.branchBankName || undefined },
      applyRemarks,
      billComment,
      billRemindDate: isSameDay ? before.billRemindDate : remindDay || getNowDay(),
      ...annexChanges(form.annexList, oldFiles),
    }
    const toSent = ({ billDetailId, money = 0, solution, feeDirection, feeSubjectId }: ReappliedLine) => ({
      billDetailId: billDetailId!,
      money,
      solution,
      feeDirection,
      feeSubjectId,
    })
    return paysAgain
      ? payAgain({
          ...shared,
          billDetailList: form.lines.map(line => ({ ...toSent(line), comment: line.comment ?? '' })),
          sourcePaymentApplyId: id,
          predictTime: predictDay ? momentOn(predictDay, before.predictTime) : undefined,
        })
      : applyBillPayment({
          ...shared,
          billDetailList: form.lines.map(toSent),
          billId: preview.data!.billId,
        })
  }

  return { preview, layout, known, payee, form, send }
}
