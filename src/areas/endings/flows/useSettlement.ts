import { computed, reactive, toRef } from 'vue'
import { isQuitRemark, onQuitDay } from '@/areas/fees/flows/settlementLines'
import type { PaymentRecord } from '@/areas/fees/rules/payment'
import { tellTyped } from '@/components/form/typed'
import { withChanges, type Change, type OpenChange } from '@/core/changes'
import { pick } from '@/core/copy'
import { hasMark } from '@/core/session'
import type { QuitLine } from '../api'
import { Handling } from '../codes'
import { changesIn, gistOf, likeness, readsTheSame, type SettledBefore } from '../rules/lineChanges'
import { handlingsFor, isCarried, netOf, type HandlingRights } from '../rules/settlement'

/** What people have done to one side of a settlement. */
export interface SideChoices {
  changes: Change<QuitLine>[] | undefined
  /** How the net is dealt with, and whether it was to be paid out then. */
  handling: { way: Handling; isPaidOut: boolean } | undefined
  payment: PaymentRecord
  badDebtReason: string
}

export const noSideChoices = (): SideChoices => ({
  changes: undefined,
  handling: undefined,
  payment: {},
  badDebtReason: '',
})

interface SideSources {
  rights: () => Omit<HandlingRights, 'holds'>
  /** The newest answer. */
  worked: () => readonly QuitLine[]
  /** The same side as it was sent before, whose changes and handling go on until somebody chooses others. */
  before?: () => SettledBefore | undefined
  /** Lines that somebody has added or changed name it in their remark; a reduction's name no day. */
  quiteDate?: () => string
  /** What follows for the lines from the rest of the form. */
  finish?: (lines: QuitLine[]) => QuitLine[]
}

/** An editor writes its own remark where there is none. */
const withoutOwnRemark = (line: QuitLine): QuitLine =>
  isQuitRemark(line.comment ?? '') ? { ...line, comment: undefined } : line

/** Where a balance goes is never up to whoever changed its line. */
const destinationOf = (worked: Partial<QuitLine> = {}) =>
  pick(worked, ['changeRoomMeterId', 'changeRoomId', 'virtualDevice'])

/** One side of a settlement: its lines, their net, and how that is dealt with. */
export function useSettlement(
  chosen: SideChoices,
  { rights, worked, quiteDate, before = () => undefined, finish = lines => lines }: SideSources,
) {
  const newest = computed(worked)
  const list = computed(() => {
    const sent = before()
    return withChanges(newest.value, chosen.changes ?? (sent ? changesIn(sent) : []), likeness)
  })
  /** Whoever strikes out a balance means one that is paid out: where it moves along, it does so all the same. */
  const moving = computed(() =>
    newest.value.filter(line => isCarried(line) && !list.value.rows.some(({ on }) => on === line)),
  )
  const lines = computed(() => {
    const shown = list.value.rows.map(({ line, on }) => {
      if (line === on) return line
      return { ...(quiteDate ? onQuitDay(line, quiteDate()) : line), ...destinationOf(on) }
    })
    return finish([...shown, ...moving.value])
  })
  const net = computed(() => netOf(lines.value))
  const handlings = computed(() => handlingsFor(net.value, { ...rights(), holds: hasMark }))

  function sentHandling(): SideChoices['handling'] {
    const { net, handling } = before() ?? {}
    if (net === undefined) return { way: Handling.bill, isPaidOut: false }
    return handling && { way: handling, isPaidOut: net < 0 }
  }

  const side = reactive({
    rows: computed(() => list.value.rows),
    lines,
    net,
    handlings,
    /**
     * A way that is no longer offered is asked for again; it never turns into another. Whoever wrote off or collected
     * what was owed has said nothing of money that is to be paid out.
     */
    handling: computed({
      get() {
        const { way, isPaidOut } = chosen.handling ?? sentHandling() ?? {}
        const isMeant = way === Handling.bill || isPaidOut === net.value < 0
        return isMeant && handlings.value.some(({ id }) => id === way) ? way : undefined
      },
      set: way => (chosen.handling = way && { way, isPaidOut: net.value < 0 }),
    }),
    isChanged: computed(() => gistOf(newest.value) !== gistOf(list.value.rows.map(({ line }) => line))),
    /** Nobody tells when and how the money changed hands that a former settlement speaks of. */
    asksPayment: computed(() => (sentHandling()?.way ?? Handling.offline) === Handling.offline),
    payment: toRef(chosen, 'payment'),
    badDebtReason: toRef(chosen, 'badDebtReason'),
    /** Changes whose lines are no longer as they were; nothing is sent until somebody has decided on them. */
    open: computed(() => list.value.open),
    decide: (open: OpenChange<QuitLine>, holds: boolean) => void (chosen.changes = list.value.decide(open, holds)),
    dropOpen: () => void (chosen.changes = list.value.dropOpen()),
    remove: (index: number) => void (chosen.changes = list.value.change(list.value.rows[index]!)),
    /** `edit` opens an editor, which answers the whole new list. Without `index`, lines are added. */
    async edit(
      edit: (lines: QuitLine[], index?: number) => Promise<QuitLine[] | undefined>,
      index?: number,
    ): Promise<void> {
      // The newest answer may come while the editor is open.
      const [before, shown] = [list.value, lines.value]
      const edited = await edit(shown, index)
      if (!edited) return
      if (index === undefined) return void (chosen.changes = before.add(edited.slice(shown.length)))
      const [row, to] = [before.rows[index], edited[index]!]
      if (!row) return
      const isUntouched = row.on && readsTheSame(withoutOwnRemark(row.on), withoutOwnRemark(to))
      chosen.changes = before.change(row, isUntouched ? row.on : to)
    },
  })
  tellTyped(side, chosen)
  return side
}

export type SettlementSide = ReturnType<typeof useSettlement>
