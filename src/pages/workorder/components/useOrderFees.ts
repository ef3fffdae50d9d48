import { computed, reactive } from 'vue'
import { addFeeLines, changeFeeLine } from '@/areas/fees/flows/editor'
import { viewSupplier } from '@/areas/workOrders/api/orders'
import type { ExpenseItem, Finisher, Settlement, WorkOrder } from '@/areas/workOrders/api/records'
import type { JobKind } from '@/areas/workOrders/codes'
import { orderFeeEditor } from '@/areas/workOrders/flows/fees'
import { acceptanceRule, type FeeStage } from '@/areas/workOrders/rules/decisions'
import {
  isComplete,
  isPaidOut,
  openWhereEmpty,
  payeeOf,
  payeeToKeep,
  paysSupplier,
  withPeriod,
} from '@/areas/workOrders/rules/fees'
import { configMarkOf, kinds } from '@/areas/workOrders/rules/kinds'
import { useDecision } from '@/components/configured/useDecision'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { proposeFrom, useChoices } from '@/components/form/useChoices'
import { useDraft } from '@/components/form/useDraft'
import { useLookup } from '@/components/form/useLookup'
import { getDayStartTimestamp } from '@/core/date'
import { toast } from '@/core/feedback'
import { isLocked, type FieldSetting } from '@/core/fieldConfig'
import { toFen, type Yuan } from '@/core/money'
import { session } from '@/core/session'

interface FeeSettings {
  /** The rows that a completion begins with. */
  subjectList?: (Omit<ExpenseItem, 'money'> & { money?: Yuan | string | null })[]
  isMergeRecentBill?: FieldSetting<number>
  /** `default` 1 makes the attachments required. */
  completePicIdList?: FieldSetting<number>
}

interface Fees extends Finisher, Settlement {
  rows: ExpenseItem[]
  isMergeRecentBill: number
}

export type OrderFees = ReturnType<typeof useOrderFees>

/**
 * The form in which an order is completed or accepted: `own`, and what all kinds of work say of their fees: who did the
 * work, the rows, and how a supplier is paid. It is kept over a lost session.
 */
export function useOrderFees<Own extends object>(
  kind: JobKind,
  stage: FeeStage,
  order: WorkOrder,
  deptId: string | undefined,
  own: Own,
) {
  const config = useFieldConfig<FeeSettings>(
    configMarkOf(kind),
    () => deptId ?? order.deptId ?? '',
    {},
    { features: 'subject' },
  )
  /** Work that is done again goes on with the fees that it has. */
  const isFirst = stage === 'complete' && !order.completeDate
  const preset = computed(() =>
    (isFirst ? (config.fieldsObj.subjectList ?? []) : []).map(({ money, ...row }) =>
      openWhereEmpty({ ...row, money: (money ?? '') === '' ? undefined : toFen(money) }),
    ),
  )
  const takesZero = kind !== 'clean' || stage !== 'acceptance'
  // An amount that isn't told is 0.
  const stored = (order.expenseBillList ?? []).map(row =>
    openWhereEmpty({ money: 0, ...row, ...payeeToKeep(row, order) }, takesZero),
  )

  const finisher = computed((): Finisher => {
    const me = session.employee.value
    // Who accepts the work hasn't done it, and isn't to be paid for it.
    if (order.finisherId || stage === 'acceptance' || !me) return order
    return { finisherId: me.empId, finisherName: me.name, finisherPhone: me.phone }
  })

  const chosen = reactive(own) as Own & Partial<Fees>
  // Work that was done anew meanwhile has other fees.
  useDraft(`workOrder/${stage}/${order.id}/${order.completeDate ?? ''}`, chosen)
  const choices = useChoices<Own, Fees>(
    chosen,
    {
      ...proposeFrom(['finisherId', 'finisherName', 'finisherPhone'], () => finisher.value),
      rows: () => (stored.length ? stored : preset.value),
      isMergeRecentBill: () =>
        (isFirst ? Number(config.fieldsObj.isMergeRecentBill?.default ?? 0) : order.isMergeRecentBill) ?? 0,
      settlementMethod: () => (stage === 'acceptance' && supplier.value?.settlementMethod) || 1,
      settlementType: () => supplier.value?.settlementType,
    },
    {
      together: [['finisherId', 'finisherName', 'finisherPhone']],
      // How one supplier is paid says nothing of another.
      per: { settlementMethod: () => form.finisherId, settlementType: () => form.finisherId },
    },
  )
  const form: Fees = choices.form

  const found = useLookup(
    () => form.finisherId ?? '',
    (empId, options) => (empId ? viewSupplier({ empId }, options) : undefined),
  )
  const supplier = computed(() => found.value?.data)
  const decision = useDecision(acceptanceRule(kind), () => order.deptId ?? '')
  const settles = computed(
    () => decision.value.settlesAt === stage && !!supplier.value?.id && paysSupplier(form.rows, stage),
  )
  /** With the payees as they follow from who did the work. */
  const rows = computed(() => form.rows.map(row => (isPaidOut(row) ? { ...row, ...payeeOf(row, form) } : row)))

  async function edit(index?: number) {
    // Whoever changes the rows has chosen them all.
    await config.loaded()
    const editor = orderFeeEditor(kind, stage, form, !!order.houseId)
    const changed = await (index === undefined
      ? addFeeLines(editor, form.rows)
      : changeFeeLine(editor, form.rows, index))
    if (!changed) return
    form.rows = changed
    toast('保存成功')
  }

  function toggleAdvance(index: number) {
    const row = form.rows[index]!
    form.rows = form.rows.with(index, { ...row, replacePayment: row.replacePayment ? 0 : 1 })
  }

  const { fees: name } = kinds[kind].job
  const when = () => settles.value

  return {
    kind,
    stage,
    title: name,
    form: choices.form,
    rows,
    settles,
    edit,
    remove: (index: number) => (form.rows = form.rows.toSpliced(index, 1)),
    toggleAdvance,
    isMergeLocked: computed(() => isLocked(config.fieldsObj.isMergeRecentBill)),
    needsFiles: computed(() => Number(config.fieldsObj.completePicIdList?.default) === 1),
    rules: {
      fees: [
        {
          field: 'rows',
          message: `系统检测到您有${name}未完善，请先完善${name}`,
          test: () => form.rows.every(row => isComplete(row, takesZero)),
        },
      ],
      settlement: [
        { field: 'settlementMethod', message: '请选择结算方式', when },
        { field: 'settlementType', message: '请选择结算对象', when },
      ],
    } as const,
    /** What the request says of the fees. */
    toRequest: (withSettlement = true) => ({
      expenseBillFormList: rows.value.map(row => withPeriod(row, getDayStartTimestamp())),
      isMergeRecentBill: form.isMergeRecentBill,
      ...(withSettlement &&
        settles.value && { settlementMethod: form.settlementMethod, settlementType: form.settlementType }),
    }),
  }
}
