import { computed, reactive, toRef } from 'vue'
import type { PaymentRecord } from '@/areas/fees/rules/payment'
import { tellTyped } from '@/components/form/typed'
import { withChanges, type Change, type OpenChange } from '@/core/changes'
import type { Fen } from '@/core/money'
import { hasMark } from '@/core/session'
import type { QuitLine } from '../api'
import { Handling } from '../codes'
import { gistOf, likeness, type SettledSide } from '../rules/lineChanges'
import { handlingsFor, netOf, type HandlingRights } from '../rules/settlement'

/** What people have done to one side of a settlement. */
export interface SideChoices {
  changes: Change<QuitLine>[] | undefined
  /** How the net is dealt with where it comes in, and where it goes out. */
  handling: Partial<Record<'in' | 'out', Handling>>
  payment: PaymentRecord
  badDebtReason: string
}

export const noSideChoices = (): SideChoices => ({
  changes: undefined,
  handling: {},
  payment: {},
  badDebtReason: '',
})

interface SideSources {
  rights: () => Omit<HandlingRights, 'holds'>
  /** The newest answer. */
  worked: () => readonly QuitLine[]
  /** The same side as it was sent before. What staff had changed there, and its handling, go on until somebody chooses others. */
  before?: () => (Pick<SettledSide, 'net' | 'handling'> & { changes: Change<QuitLine>[] }) | undefined
  /** What follows for the lines from the rest of the form. */
  finish?: (lines: QuitLine[]) => QuitLine[]
}

const directionOf = (net: Fen) => (net < 0 ? 'out' : 'in')

/** One side of a settlement: its lines, their net, and how that is dealt with. */
export function useSettlement(
  chosen: SideChoices,
  { rights, worked, before = () => undefined, finish = lines => lines }: SideSources,
) {
  const newest = computed(worked)
  const list = computed(() => withChanges(newest.value, chosen.changes ?? before()?.changes ?? [], likeness))
  const lines = computed(() => finish(list.value.rows.map(({ line }) => line)))
  const net = computed(() => netOf(lines.value))
  const handlings = computed(() => handlingsFor(net.value, { ...rights(), holds: hasMark }))

  /** Whoever has said how money comes in has said nothing of money that goes out. */
  function proposedHandling(): Handling | undefined {
    const { net: was, handling } = before() ?? {}
    return was === undefined || directionOf(was) !== directionOf(net.value) ? Handling.bill : handling
  }

  const side = reactive({
    rows: computed(() => list.value.rows),
    lines,
    net,
    handlings,
    /** A way that is no longer offered is asked for again. */
    handling: computed({
      get() {
        const way = chosen.handling[directionOf(net.value)] ?? proposedHandling()
        return handlings.value.some(({ id }) => id === way) ? way : undefined
      },
      set: way => void (chosen.handling[directionOf(net.value)] = way),
    }),
    isChanged: computed(() => gistOf(newest.value) !== gistOf(list.value.rows.map(({ line }) => line))),
    /** Nobody tells when and how the money changed hands that a former settlement speaks of. */
    asksPayment: computed(() => (proposedHandling() ?? Handling.offline) === Handling.offline),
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
      const row = before.rows[index]
      if (row) chosen.changes = before.change(row, edited[index])
    },
  })
  tellTyped(side, chosen)
  return side
}

export type SettlementSide = ReturnType<typeof useSettlement>
