import { computed, reactive, watch } from 'vue'
import type { PaymentRecord } from '@/areas/fees/rules/payment'
import { hasMark } from '@/core/session'
import type { QuitLine } from '../api'
import { Handling } from '../codes'
import { handlingsFor, netOf, type HandlingRights } from '../rules/settlement'

/** One side of a settlement: its lines, their net, and how that is dealt with. */
export function useSettlement(rights: () => Omit<HandlingRights, 'holds'>) {
  const side = reactive({
    lines: [] as QuitLine[],
    handling: Handling.bill as Handling | undefined,
    payment: {} as PaymentRecord,
    badDebtReason: '',
    net: computed((): number => netOf(side.lines)),
    handlings: computed((): ReturnType<typeof handlingsFor> => handlingsFor(side.net, { ...rights(), holds: hasMark })),
  })
  // A way that is no longer offered is asked for again; it never turns into another.
  watch(
    () => side.handlings,
    offered => offered.some(({ id }) => id === side.handling) || (side.handling = undefined),
    { flush: 'sync' },
  )
  return side
}

export type SettlementSide = ReturnType<typeof useSettlement>
