import { computed, reactive, shallowRef } from 'vue'
import type { GoneThrough } from '@/areas/billPlan/rules/goneThrough'
import { billsOf, isCovered } from '@/areas/billPlan/rules/plan'
import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import type { LeavingQuit } from '@/areas/endings/flows/form/useQuitForm'
import type { QuitVariant } from '@/areas/endings/flows/variant'
import { noSideChoices, useSettlement, type SideChoices } from '@/areas/endings/flows/useSettlement'
import { isSameLine, likeness } from '@/areas/endings/rules/lineChanges'
import { isCarried } from '@/areas/endings/rules/settlement'
import type { LineRights } from '@/areas/fees/rules/lineRights'
import type { OpenChange } from '@/core/changes'
import { pick, update } from '@/core/copy'
import { flag } from '@/core/number'
import { toast, withLoading } from '@/core/feedback'
import { isOk, type Envelope } from '@/core/request'
import type { CarryOverQuery, MovePreview, RefusedChange } from '../api'
import { refundOf } from '../rules/carryOver'
import type { KeptSteps } from '../screens'

/** What people decide on the bills of a move. It outlasts whatever is changed in the steps before. */
export interface BillChoices extends SideChoices {
  /** Which lines of the settlement change hands now. */
  ticks: { line: QuitLine; isOccur: 0 | 1 }[]
  /** The refund pays bills of the new record; undefined: as the company has it. */
  carries: boolean | undefined
  plan: GoneThrough | undefined
}

/** A move that is submitted again begins with the edits, the ticks and the payment of the refused one. */
function choicesOf(refused: RefusedChange | undefined): BillChoices {
  if (!refused) return { ...noSideChoices(), ticks: [], carries: undefined, plan: undefined }
  const { quitInfo, isBreakDeduct, billInfos, originalContractBill, payment } = refused
  // A carry-over marks its lines by itself.
  const settled = isBreakDeduct ? [] : (quitInfo?.billDetails ?? []).filter(line => line.isDealWith)
  const isPaid = settled.length || billsOf(billInfos).some(bill => bill.isDealWith && !isCovered(bill))
  return {
    ...noSideChoices(),
    payment: isPaid ? { ...payment } : {},
    ticks: settled.map(line => ({ line, isOccur: 1 })),
    carries: isBreakDeduct === undefined ? undefined : isBreakDeduct === 1,
    plan: { billInfos, planned: originalContractBill?.addBillInfoList },
  }
}

type Preview = (query: CarryOverQuery) => Promise<Envelope<MovePreview>>

/** For a silent request: the gateway may give no reason. */
export async function askPreview<Data>(request: Promise<Envelope<Data>>): Promise<Envelope<Data> | undefined> {
  const reply = await withLoading(request.catch(() => undefined))
  if (isOk(reply)) return reply
  if (reply) toast(reply.msg || '预览账单失败')
}

/** Gateways send the lines back without saying which of them the system had made. */
const withOrigins = (lines: readonly QuitLine[], asked: readonly QuitLine[]): QuitLine[] =>
  lines.map(line => {
    const origin = asked.find(one => likeness.isSame(one, line))
    return { ...line, ...(origin ? pick(origin, ['systemFul', 'autoGenFee']) : { systemFul: true }) }
  })

export interface MoveSettlementOptions {
  quit: LeavingQuit
  /** False: the company carries nothing over. */
  mayCarry: boolean
  /** It carries over unless somebody says otherwise. */
  carries?: boolean
  /** Silent, as `settle` is. */
  preview: Preview
  /** Where a preview settles the lines first, without a carry-over. */
  settle?: Preview
  refused?: RefusedChange
  lineRights: LineRights
  editLines: NonNullable<QuitVariant['editLines']>
}

export type MoveSettlement = ReturnType<typeof useMoveSettlement>

/** What is settled on the old record, how much of it is carried over, and the bills of the new one that follow from both. */
export function useMoveSettlement(steps: KeptSteps, options: MoveSettlementOptions) {
  const { quit, mayCarry, preview, settle, refused } = options
  const chosen = (steps.bills ??= reactive(choicesOf(refused)))

  function withTicks(lines: QuitLine[]): QuitLine[] {
    const left = [...chosen.ticks]
    return lines.map(line => {
      const index = left.findIndex(tick => likeness.isSame(tick.line, line))
      const found = index < 0 ? line.isOccur : left.splice(index, 1)[0]!.isOccur
      const isOccur = isCarried(line) ? 0 : found
      return Boolean(isOccur) === Boolean(line.isOccur) ? line : { ...line, isOccur }
    })
  }
  /** Of all lines, for two may read the same. */
  const keepTicks = (all: readonly QuitLine[]) =>
    void (chosen.ticks = all.map(line => ({ line, isOccur: flag(line.isOccur) })))
  const left = shallowRef<QuitRequest>(quit.toRequest())
  const worked = shallowRef<QuitLine[]>([])
  const own = useSettlement(chosen, {
    rights: () => ({ allowed: [] }),
    worked: () => worked.value,
    quiteDate: () => left.value.quiteDate,
    finish: withTicks,
  })

  const shown = shallowRef<MovePreview & Pick<CarryOverQuery, 'isBreakDeduct'>>()
  const isCarrying = computed(() => shown.value?.isBreakDeduct === 1)
  /** A gateway may make other lines of them for a carry-over, which hold only as long. */
  const lines = computed(() => (isCarrying.value ? shown.value!.quitBillDetailList : own.lines))

  /** Brings the new bills in line with the settlement. False when that failed. */
  async function follow(): Promise<boolean> {
    const isBreakDeduct = mayCarry && (chosen.carries ?? options.carries) && refundOf(own.lines) ? 1 : 0
    if (shown.value && !isBreakDeduct && !isCarrying.value) return true
    const quitBillDetailList = own.lines.map(line => (line.isOccur ? { ...line, isOccur: 0 } : line))
    const answer = (await askPreview(preview({ quitBillDetailList, isBreakDeduct })))?.data
    if (!answer) return false
    const lines = withOrigins(answer.quitBillDetailList, quitBillDetailList)
    shown.value = { ...answer, quitBillDetailList: lines, isBreakDeduct }
    return true
  }

  /** The bills may still be those of older lines. */
  let isBehind = false
  /** Goes by the quit as it stands now. False when there is nothing to show. */
  async function begin(): Promise<boolean> {
    isBehind = true
    left.value = quit.toRequest()
    worked.value = left.value.billDetails ?? []
    isBehind = !(await (settle ? settleFirst(settle) : follow()))
    const isIn = (line: QuitLine) => own.lines.some(one => likeness.isSame(line, one))
    if (chosen.ticks.some(({ line, isOccur }) => isOccur && !isIn(line))) toast('费用有变化，请重新勾选已收付的费用')
    return !isBehind
  }

  async function settleFirst(settle: Preview): Promise<boolean> {
    const settled = (await askPreview(settle({ quitBillDetailList: worked.value, isBreakDeduct: 0 })))?.data
    if (!settled) return false
    worked.value = withOrigins(settled.quitBillDetailList, worked.value)
    shown.value = { ...settled, isBreakDeduct: 0 }
    return follow()
  }

  /** Switch, lines and bills change together or not at all, so that a failed preview leaves figures that agree. */
  async function change(act: () => unknown): Promise<void> {
    const { carries, changes, ticks } = chosen
    await act()
    if (await follow()) return
    update(chosen, { carries, changes, ticks })
  }

  /** Where the line that is shown at this place stands in the settlement itself. */
  function placeOf(index: number): number | undefined {
    if (!isCarrying.value) return index
    const line = lines.value[index]!
    // Several months of a fee may come to the same. Where their days aren't told, nobody can tell them apart.
    const place = [likeness.isSame, isSameLine]
      .map(isAlike => own.lines.findIndex(one => isAlike(one, line)))
      .find(found => found >= 0)
    return place ?? void toast('请先关闭结转，再修改该费用')
  }

  const before = [quit.own, quit.owner]

  return {
    ...{ chosen, own, lines, isCarrying, begin, follow },
    /** As it is saved, but for the lines. */
    quit: () => left.value,
    async areNewest(): Promise<boolean | undefined> {
      const areNewest = await quit.areNewest()
      if (areNewest === undefined || (areNewest && !isBehind)) return areNewest
      await begin()
      return false
    },
    /** Also of what was changed in the step before. */
    open: computed(() => [...before.flatMap(side => side.open), ...own.open]),
    /** The new record's bills, and what the carry-over says of them. */
    planned: () => shown.value?.addCalDtoList ?? [],
    carried: computed(() => shown.value?.paidMoney ?? 0),
    note: () => shown.value?.comment ?? '',
    switchCarryOver(carries: boolean) {
      if (carries && !refundOf(own.lines)) return toast('收款账单无法结转入新合同，请针对原合同单独收款', 2500)
      return change(() => (chosen.carries = carries))
    },
    async changeLines(index?: number) {
      const place = index === undefined ? undefined : placeOf(index)
      if (place === undefined && index !== undefined) return
      const { lineRights: operate, editLines } = options
      const { quiteDate } = left.value
      async function edit(all: QuitLine[], at?: number) {
        const edited = await editLines(all, at, { operate, quiteDate })
        if (edited) keepTicks(edited)
        return edited?.map(line => ({ ...line, isOccur: 0 }))
      }
      await change(() => own.edit(edit, place))
    },
    async decide(open: OpenChange<QuitLine>, holds: boolean) {
      const side = before.find(side => side.open.includes(open))
      if (!side) return change(() => own.decide(open, holds))
      side.decide(open, holds)
      await begin()
    },
    async removeLine(index: number) {
      const place = placeOf(index)
      if (place === undefined) return
      await change(() => {
        keepTicks(own.lines.toSpliced(place, 1))
        own.remove(place)
      })
    },
    tickLine(index: number) {
      const line = own.lines[index]!
      keepTicks(own.lines.with(index, { ...line, isOccur: flag(!line.isOccur) }))
    },
  }
}
