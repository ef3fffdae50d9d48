import { computed, reactive, shallowRef, watch } from 'vue'
import { addFeeLines, changeFeeLine } from '@/areas/fees/flows/editor'
import { viewSupplier } from '@/areas/workOrders/api/orders'
import type { ExpenseItem, Finisher, Settlement, WorkOrder } from '@/areas/workOrders/api/records'
import type { JobKind } from '@/areas/workOrders/codes'
import { orderFeeEditor } from '@/areas/workOrders/flows/fees'
import { acceptanceRule, type FeeStage } from '@/areas/workOrders/rules/decisions'
import { isComplete, isPaidOut, payeeOf, payeeToKeep, paysSupplier, withPeriod } from '@/areas/workOrders/rules/fees'
import { configMarkOf, kinds } from '@/areas/workOrders/rules/kinds'
import { useDecision } from '@/components/configured/useDecision'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { isRestored, useKeptDraft } from '@/components/form/useDraft'
import { update } from '@/core/copy'
import { getDayStartTimestamp } from '@/core/date'
import { toast } from '@/core/feedback'
import { isLocked, type FieldSetting } from '@/core/fieldConfig'
import { toFen, type Yuan } from '@/core/money'
import { okReply } from '@/core/request'
import { session } from '@/core/session'

interface FeeSettings {
  /** The rows that a completion begins with. */
  subjectList?: (Omit<ExpenseItem, 'money'> & { money?: Yuan | string | null })[]
  isMergeRecentBill?: FieldSetting<number>
  /** `default` 1 makes the attachments required. */
  completePicIdList?: FieldSetting<number>
}

export type OrderFees = ReturnType<typeof useOrderFees>

/** The fees of an order while it is completed or accepted: who did the work, the rows, and how a supplier is paid. */
export function useOrderFees(kind: JobKind, stage: FeeStage, order: WorkOrder, deptId = order.deptId ?? '') {
  const { finisherId, finisherName, finisherPhone } = order
  const form = reactive<Finisher & Settlement & { rows: ExpenseItem[]; isMergeRecentBill: number }>({
    ...{ finisherId, finisherName, finisherPhone },
    // Work that is done again goes on with the fees that it has. An amount that isn't told is 0.
    rows: (order.expenseBillList ?? []).map(row => ({ money: 0, ...row, ...payeeToKeep(row, order) })),
    isMergeRecentBill: order.isMergeRecentBill ?? 0,
    settlementMethod: 1,
    settlementType: undefined,
  })
  const takeMe = (me: typeof session.employee.value) =>
    me && !form.finisherId && update(form, { finisherId: me.empId, finisherName: me.name, finisherPhone: me.phone })
  // Who accepts the work hasn't done it, and isn't to be paid for it.
  if (stage === 'complete') watch(session.employee, takeMe, { immediate: true })

  let isResumed = false
  /** Whose way of payment was chosen before the session was lost. */
  let settledWith: string | undefined
  const config = useFieldConfig<FeeSettings>(
    configMarkOf(kind),
    () => deptId,
    {},
    {
      features: 'subject',
      onLoad({ subjectList = [], isMergeRecentBill }) {
        if (stage === 'acceptance' || order.completeDate || isResumed) return
        form.rows.unshift(
          ...subjectList.map(({ money, ...row }) => ({
            ...row,
            money: (money ?? '') === '' ? undefined : toFen(money),
          })),
        )
        form.isMergeRecentBill = Number(isMergeRecentBill?.default ?? 0)
      },
    },
  )

  const decision = useDecision(acceptanceRule(kind), () => order.deptId ?? '')
  const hasSupplier = shallowRef(false)
  watch(
    () => form.finisherId,
    async empId => {
      const supplier = empId ? (await okReply(viewSupplier({ empId })))?.data : undefined
      if (empId !== form.finisherId) return
      hasSupplier.value = !!supplier?.id
      if (empId && empId === settledWith) return void (settledWith = undefined)
      form.settlementType = supplier?.settlementType
      if (stage === 'acceptance') form.settlementMethod = supplier?.settlementMethod ?? 1
    },
    { immediate: true },
  )
  const settles = computed(
    () => decision.value.settlesAt === stage && hasSupplier.value && paysSupplier(form.rows, stage),
  )

  /** With the payees as they follow from who did the work. */
  const rows = computed(() => form.rows.map(row => (isPaidOut(row) ? { ...row, ...payeeOf(row, form) } : row)))

  async function edit(index?: number) {
    const editor = orderFeeEditor(kind, stage, form)
    const changed = await (index === undefined
      ? addFeeLines(editor, form.rows)
      : changeFeeLine(editor, form.rows, index))
    if (!changed) return
    form.rows = changed
    toast('保存成功')
  }

  const { fees: name } = kinds[kind].job
  const takesZero = kind !== 'clean' || stage !== 'acceptance'
  const when = () => settles.value

  return {
    kind,
    stage,
    title: name,
    form,
    rows,
    settles,
    edit,
    /** Keeps `whole`, the form around the fees, over a lost session. No defaults replace what is filled in again. */
    keep(whole: object) {
      const fillIn = useKeptDraft(`workOrder/${stage}/${order.id}`, whole)
      fillIn()
      isResumed = isRestored(whole)
      if (isResumed) settledWith = form.finisherId
      // The defaults are no work of the user's.
      else void config.loaded().then(fillIn)
    },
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
