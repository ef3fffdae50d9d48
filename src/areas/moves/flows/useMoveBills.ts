import { computed, shallowRef, watchEffect } from 'vue'
import type { PlanGroup } from '@/areas/billPlan/api'
import { useBillPlan, type BillPlanOptions } from '@/areas/billPlan/flows/useBillPlan'
import { payableOf, planToWire } from '@/areas/billPlan/rules/plan'
import type { PayInfo, QuitLine } from '@/areas/endings/api'
import { netOf } from '@/areas/endings/rules/settlement'
import type { LineRights } from '@/areas/fees/rules/lineRights'
import { paymentOf } from '@/areas/fees/flows/paymentOf'
import { usePayMethods } from '@/areas/fees/components/usePayMethods'
import {
  payMethodTag,
  presetMethod,
  systemMethods,
  toPayInfo,
  type PaymentRecord,
  type PaymentWords,
} from '@/areas/fees/rules/payment'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { isRestored, useDraft } from '@/components/form/useDraft'
import { getNowDay } from '@/core/date'
import type { Fen } from '@/core/money'
import type { MoveSettlement } from './useMoveSettlement'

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

/** The opener keeps the two records, and says how they are previewed and saved. */
export interface MoveBillsInput extends BillPlanOptions {
  word: '换房' | '转租'
  sides: [old: Side, next: Side]
  /** The record that is left. */
  oldId: string
  settlement: MoveSettlement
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
  /** What the save needs of the user, and takes its time. Empty: they don't go on. */
  prepare?(move: ConfirmedMove): Promise<unknown>
  /** The screen stays unless it answers true. */
  save(move: ConfirmedMove): Promise<boolean>
  showDocument?(move: ConfirmedMove): Promise<unknown>
}

type Noted = Required<Pick<PaymentRecord, 'paymentNote'>>

/** Both sides of a move while the user goes through them. */
export function useMoveBills(input: MoveBillsInput) {
  const { settlement } = input
  const { chosen, own, lines, isCarrying, carried } = settlement
  useDraft(`moveSettlement/${input.word}/${input.oldId}`, chosen)
  /** After a lost session the bills stand as they were left until those of the choices that came back are there. */
  const left = shallowRef(isRestored(chosen) ? chosen.plan?.planned : undefined)
  if (isRestored(chosen)) void settlement.follow().finally(() => (left.value = undefined))
  const plan = useBillPlan(() => left.value ?? settlement.planned(), input, chosen.plan)
  // At every change: a phone may end the app before this step is left.
  watchEffect(() => (chosen.plan = plan.goneThrough()))
  const {
    form: payment,
  }: Choices<Omit<PaymentRecord, 'paymentNote'>, Noted> = useChoices(chosen.payment, {
    paymentNote: settlement.note,
  })

  // A gateway may answer that lines are settled which the carry-over settles. No money changes hands for them.
  const ticked = computed(() => (isCarrying.value ? [] : lines.value.filter(line => line.isOccur)))
  const settlesNow = computed(() => ticked.value.length + plan.ticked.length > 0)
  const { methods } = usePayMethods(() => input.droppedMethods ?? systemMethods)
  /** How a payment was made that was unticked since says nothing of a carry-over. */
  const paid = (): PaymentRecord => (settlesNow.value ? paymentOf(payment) : { paymentNote: settlement.note() })

  return {
    ...{ plan, payment, settlesNow },
    /** The money that changes hands now; negative where it is paid out. */
    net: computed(() => netOf(ticked.value) + payableOf(plan.ticked)),
    confirmed: (): ConfirmedMove => ({
      lines: lines.value,
      balance: own.net,
      carried: carried.value,
      billInfos: planToWire(plan.groups),
      isBreakDeduct: isCarrying.value ? 1 : 0,
      payInfo: toPayInfo({
        ...paid(),
        paymentMethod: paid().paymentMethod ?? presetMethod(methods.value, [payMethodTag.cash]),
        practicalTime: paid().practicalTime ?? getNowDay(),
      }),
      settlesNow: settlesNow.value,
    }),
  }
}
