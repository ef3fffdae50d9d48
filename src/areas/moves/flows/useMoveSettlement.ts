import { computed, reactive, shallowRef } from 'vue'
import { gistOfPlan, type GoneThrough } from '@/areas/billPlan/rules/goneThrough'
import type { QuitLine, QuitRequest } from '@/areas/endings/api'
import type { LeavingQuit } from '@/areas/endings/flows/form/useQuitForm'
import type { QuitVariant } from '@/areas/endings/flows/variant'
import { noSideChoices, useSettlement, type SideChoices } from '@/areas/endings/flows/useSettlement'
import { likeness } from '@/areas/endings/rules/lineChanges'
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
  /** The lines of the settlement as they stood when somebody last said which of them change hands now. */
  marked: readonly QuitLine[]
  /** 1: the refund pays bills of the new record; undefined: as the company has it. */
  carries: 0 | 1 | undefined
  plan: GoneThrough | undefined
}

/** A move that is submitted again begins with the edits, the marks and the payment of the refused one. */
function choicesOf(refused: RefusedChange | undefined): BillChoices {
  if (!refused) return { ...noSideChoices(), marked: [], carries: undefined, plan: undefined }
  const { quitInfo, isBreakDeduct, billInfos, originalContractBill, payment } = refused
  // A carry-over marks its lines by itself.
  const settled = isBreakDeduct ? [] : (quitInfo?.billDetails ?? []).filter(line => line.isDealWith)
  return {
    ...noSideChoices(),
    payment: { ...payment },
    marked: settled.map(line => ({ ...line, isOccur: 1 })),
    carries: isBreakDeduct,
    plan: { billInfos, planned: originalContractBill?.addBillInfoList ?? [] },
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

const markedIn = (lines: readonly QuitLine[]) => lines.filter(line => line.isOccur).length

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
  const { quit, mayCarry, preview, settle, refused, editLines, lineRights: operate } = options
  const chosen = (steps.bills ??= reactive(choicesOf(refused)))

  function withMarks(lines: QuitLine[]): QuitLine[] {
    const left = [...chosen.marked]
    return lines.map(line => {
      // A balance that moves along by now is out of sight.
      const index = isCarried(line) ? -1 : left.findIndex(one => likeness.isSame(one, line))
      return index < 0 ? line : { ...line, isOccur: left.splice(index, 1)[0]!.isOccur }
    })
  }
  const left = shallowRef<QuitRequest>(quit.toRequest())
  const own = useSettlement(chosen, {
    rights: () => ({ allowed: [] }),
    worked: () => left.value.billDetails ?? [],
    finish: withMarks,
  })

  const shown = shallowRef<MovePreview & Partial<CarryOverQuery>>({ addCalDtoList: [], quitBillDetailList: [] })
  const isCarrying = computed(() => shown.value.isBreakDeduct === 1)
  /** A gateway may make other lines of them for a carry-over, which hold only as long. */
  const lines = computed(() => (isCarrying.value ? shown.value.quitBillDetailList : own.lines))

  /** False when the answer didn't come. */
  async function ask(question: Preview, asked: readonly QuitLine[], isBreakDeduct: 0 | 1 = 0): Promise<boolean> {
    const quitBillDetailList = asked.map(line => ({ ...line, isOccur: 0 }))
    const answer = (await askPreview(question({ quitBillDetailList, isBreakDeduct })))?.data
    if (!answer) return false
    // Without lines it leaves them as they are.
    const made = answer.quitBillDetailList.length ? answer.quitBillDetailList : quitBillDetailList
    shown.value = { ...answer, quitBillDetailList: withOrigins(made, asked), isBreakDeduct }
    return true
  }
  /** Brings the new bills in line with the settlement, from which they follow only with a carry-over. False as above. */
  async function follow(): Promise<boolean> {
    const isBreakDeduct = mayCarry && (chosen.carries ?? options.carries) && refundOf(own.lines) ? 1 : 0
    return (!isBreakDeduct && shown.value.isBreakDeduct === 0) || ask(preview, own.lines, isBreakDeduct)
  }

  /** The bills may still be those of older lines. */
  let isBehind = false
  /** Goes by the quit as it stands now. False when there is nothing to show. */
  async function begin(): Promise<boolean> {
    isBehind = true
    left.value = quit.toRequest()
    if (settle) {
      if (!(await ask(settle, left.value.billDetails ?? []))) return false
      left.value = { ...left.value, billDetails: shown.value.quitBillDetailList }
    }
    isBehind = !(await follow())
    if (markedIn(own.lines) < markedIn(chosen.marked)) toast('费用有变化，请重新勾选已收付的费用')
    return !isBehind
  }

  /**
   * Changes the line that is shown at this place, or without one the whole settlement. Switch, lines and bills change
   * together or not at all, so that a failed preview leaves figures that agree.
   */
  async function change(act: (place?: number) => unknown, index?: number): Promise<void> {
    const line = isCarrying.value && index !== undefined && lines.value[index]
    const place = line ? own.lines.findIndex(one => likeness.isSame(one, line)) : index
    if (place === -1) return void toast('请先关闭结转，再修改该费用')
    const { carries, changes, marked } = chosen
    await act(place)
    if (!(await follow())) update(chosen, { carries, changes, marked })
  }

  const before = [quit.own, quit.owner]

  return {
    ...{ chosen, own, lines, isCarrying, begin, follow },
    /** As it is saved, but for the lines. */
    quit: () => left.value,
    async areNewest(): Promise<boolean | undefined> {
      const areNewest = await quit.areNewest()
      if (areNewest === undefined) return undefined
      if (!areNewest || isBehind) {
        await begin()
        return false
      }
      // Money may have come in for the new record, too, as for its reservation.
      const planned = gistOfPlan(shown.value.addCalDtoList)
      if (!(await ask(preview, own.lines, flag(isCarrying.value)))) return undefined
      return gistOfPlan(shown.value.addCalDtoList) === planned
    },
    /** Also of what was changed in the step before. */
    open: computed(() => [...before.flatMap(side => side.open), ...own.open]),
    /** The new record's bills, and what the carry-over says of them. */
    planned: () => shown.value.addCalDtoList,
    carried: computed(() => shown.value.paidMoney ?? 0),
    note: () => shown.value.comment ?? '',
    switchCarryOver(carries: boolean) {
      if (carries && !refundOf(own.lines)) return toast('收款账单无法结转入新合同，请针对原合同单独收款', 2500)
      return change(() => (chosen.carries = flag(carries)))
    },
    changeLines: (index?: number) =>
      change(
        place =>
          own.edit(async (all, at) => {
            const edited = await editLines(all, at, { operate, quiteDate: left.value.quiteDate })
            chosen.marked = edited ?? chosen.marked
            return edited
          }, place),
        index,
      ),
    async decide(open: OpenChange<QuitLine>, holds: boolean) {
      const side = before.find(side => side.open.includes(open))
      if (!side) return change(() => own.decide(open, holds))
      side.decide(open, holds)
      await begin()
    },
    removeLine: (index: number) =>
      change(place => {
        chosen.marked = own.lines.toSpliced(place!, 1)
        own.remove(place!)
      }, index),
    tickLine(index: number) {
      const line = own.lines[index]!
      chosen.marked = own.lines.with(index, { ...line, isOccur: flag(!line.isOccur) })
    },
  }
}
