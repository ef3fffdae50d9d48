import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import type { PlanGroup } from '@/areas/billPlan/api'
import { useBillPlan, type BillPlanOptions } from '@/areas/billPlan/flows/useBillPlan'
import { payableOf, planToWire, type ShownGroup } from '@/areas/billPlan/rules/plan'
import type { PayInfo, QuitLine } from '@/areas/endings/api'
import type { QuitVariant } from '@/areas/endings/flows/variant'
import { isSameLine } from '@/areas/endings/rules/lineChanges'
import { netOf } from '@/areas/endings/rules/settlement'
import type { LineRights } from '@/areas/fees/rules/lineRights'
import { usePayMethods } from '@/areas/fees/components/usePayMethods'
import {
  payMethodTag,
  presetMethod,
  systemMethods,
  toPayInfo,
  type PaymentRecord,
  type PaymentWords,
} from '@/areas/fees/rules/payment'
import { getNowDay } from '@/core/date'
import type { Fen } from '@/core/money'
import { toast, withLoading } from '@/core/feedback'
import { okReply, type Envelope } from '@/core/request'
import type { CarryOverQuery, MovePreview, RefusedChange } from '../api'
import { refundOf } from '../rules/carryOver'
import { asConfirmedBefore } from '../rules/resubmission'
import { useKeptSteps } from './useKeptSteps'

/** Both sides of a move as the user has gone through them. */
export interface ConfirmedMove {
  lines: QuitLine[]
  /** What the settlement comes to before a carry-over. */
  balance: Fen
  billInfos: PlanGroup[]
  isBreakDeduct: 0 | 1
  /** How much of the refund the new bills take. */
  carried: Fen
  /** Also how a carry-over is noted. */
  payInfo: PayInfo
  settlesNow: boolean
}

/** One side of a move: what it is called, and what stands above its money. */
export interface Side {
  name: string
  facts: readonly (readonly [label: string, value: string])[]
}

/** A preview, and whether it carries the refund over. */
type Shown = MovePreview & Pick<CarryOverQuery, 'isBreakDeduct'>

/** The opener keeps the two records, and says how they are previewed and saved. */
export interface MoveBillsInput extends BillPlanOptions {
  word: '换房' | '转租'
  sides: [old: Side, next: Side]
  quiteDate: string
  /** The preview that the screen opens with. `ownLines`: the settlement before a carry-over. */
  first: Shown & { ownLines: QuitLine[] }
  /** A move that is submitted again begins with the edits, the ticks and the payment of the refused one. */
  refused?: RefusedChange
  /** False: the company carries nothing over. */
  mayCarry: boolean
  /** Lines of the settlement may be marked as settled. */
  settlesLines: boolean
  /** Who may bear a part of the settlement, where that isn't the framework contract. */
  lessee?: string
  lineRights: LineRights
  /** The tags of the ways to pay that aren't offered, where that isn't the system's own alone. */
  droppedMethods?: readonly string[]
  paymentWords?: PaymentWords
  editLines: NonNullable<QuitVariant['editLines']>
  preview(query: CarryOverQuery): Promise<Envelope<MovePreview>>
  /** The screen stays unless it answers true. */
  save(move: ConfirmedMove): Promise<boolean>
  showDocument?(move: ConfirmedMove): Promise<unknown>
}

export interface KeptBills {
  /** The gist of the first preview. What was made of it holds only as long as the steps before give the same one. */
  source: string
  shown: Shown
  ownLines: QuitLine[]
  groups: ShownGroup[]
  payment: PaymentRecord
}

/** The same for two previews with the same figures, in whatever order the lines stand. */
const gistOf = ({ addCalDtoList, quitBillDetailList }: MovePreview) =>
  JSON.stringify([
    addCalDtoList,
    quitBillDetailList.map(line => JSON.stringify({ ...line, isOccur: undefined })).sort(),
  ])

export function useMoveBills(input: MoveBillsInput) {
  const steps = useKeptSteps()
  const source = gistOf(input.first)
  const kept = steps.bills?.source === source ? steps.bills : undefined
  const shown = shallowRef<Shown>(kept?.shown ?? input.first)
  const isCarrying = computed(() => shown.value.isBreakDeduct === 1)
  /** What can be edited and settled. A gateway may make other lines of them for a carry-over, which hold only as long. */
  const ownLines = ref(kept?.ownLines ?? input.first.ownLines)
  const lines = computed(() => (isCarrying.value ? shown.value.quitBillDetailList : ownLines.value))
  const payment = reactive<PaymentRecord>(steps.bills?.payment ?? { ...input.refused?.payment })
  let proposedNote = steps.bills?.shown.comment ?? ''
  watch(
    () => shown.value.comment ?? '',
    note => {
      // What was typed stays.
      if ((payment.paymentNote ?? '') === proposedNote) payment.paymentNote = note
      proposedNote = note
    },
    { immediate: true },
  )
  const plan = useBillPlan(() => shown.value.addCalDtoList, input)
  if (kept) plan.groups = kept.groups
  else if (input.refused) tickAsBefore(input.refused)
  onScopeDispose(
    () => (steps.bills = { source, shown: shown.value, ownLines: ownLines.value, groups: plan.groups, payment }),
  )

  /** Only what stands as it stood then. */
  function tickAsBefore(refused: RefusedChange) {
    const settles = input.settlesLines && !isCarrying.value
    const paidLines = settles ? refused.quitInfo?.billDetails?.filter(({ isDealWith }) => isDealWith) : undefined
    ownLines.value = ownLines.value.map(line =>
      paidLines?.some(one => isSameLine(one, line)) ? { ...line, isOccur: 1 } : line,
    )
    plan.groups = asConfirmedBefore(plan.groups, refused, input)
  }

  // A gateway may answer that lines are settled which the carry-over settles. No money changes hands for them.
  const ticked = computed(() => (isCarrying.value ? [] : lines.value.filter(line => line.isOccur)))

  /** Switch, lines and bills change together or not at all, so that a failed preview leaves figures that agree. */
  async function review(next: QuitLine[], carries: boolean) {
    const isBreakDeduct = carries && refundOf(next) ? 1 : 0
    if (!isBreakDeduct && !isCarrying.value) return void (ownLines.value = next)
    const quitBillDetailList = next.map(line => ({ ...line, isOccur: 0 }))
    const preview = (await withLoading(okReply(input.preview({ quitBillDetailList, isBreakDeduct }))))?.data
    if (!preview) return
    shown.value = { ...preview, isBreakDeduct }
    ownLines.value = quitBillDetailList
  }

  /** Where the line that is shown at this place stands among `ownLines`. */
  function placeOf(index: number): number | undefined {
    const place = isCarrying.value ? ownLines.value.findIndex(line => isSameLine(line, lines.value[index]!)) : index
    return place < 0 ? void toast('请先关闭结转，再修改该费用') : place
  }

  const balance = computed(() => netOf(ownLines.value))
  const carried = computed(() => shown.value.paidMoney ?? 0)
  const settlesNow = computed(() => ticked.value.length + plan.ticked.length > 0)
  const { methods } = usePayMethods(() => input.droppedMethods ?? systemMethods)

  return {
    ...{ plan, lines, payment, isCarrying, balance, carried, settlesNow },
    /** The money that changes hands now; negative where it is paid out. */
    net: computed(() => netOf(ticked.value) + payableOf(plan.ticked)),
    switchCarryOver(carries: boolean) {
      if (carries && !refundOf(ownLines.value)) return toast('收款账单无法结转入新合同，请针对原合同单独收款', 2500)
      return review(ownLines.value, carries)
    },
    async changeLines(index?: number) {
      const place = index === undefined ? undefined : placeOf(index)
      if (place === undefined && index !== undefined) return
      const edited = await input.editLines(ownLines.value, place, {
        operate: input.lineRights,
        quiteDate: input.quiteDate,
      })
      if (edited) await review(edited, isCarrying.value)
    },
    removeLine(index: number) {
      const place = placeOf(index)
      return place === undefined ? undefined : review(ownLines.value.toSpliced(place, 1), isCarrying.value)
    },
    tickLine(index: number) {
      const line = ownLines.value[index]!
      ownLines.value = ownLines.value.with(index, { ...line, isOccur: line.isOccur ? 0 : 1 })
    },
    confirmed: (): ConfirmedMove => ({
      lines: lines.value,
      balance: balance.value,
      carried: carried.value,
      billInfos: planToWire(plan.groups),
      isBreakDeduct: shown.value.isBreakDeduct,
      payInfo: toPayInfo({
        ...payment,
        paymentMethod: payment.paymentMethod ?? presetMethod(methods.value, [payMethodTag.cash]),
        practicalTime: payment.practicalTime ?? getNowDay(),
      }),
      settlesNow: settlesNow.value,
    }),
  }
}
