import { computed, reactive, toRef, toRefs } from 'vue'
import { refsOf } from '@/areas/people/flows/refsOf'
import { usePerson, type Held } from '@/areas/people/flows/usePerson'
import { useChoices } from '@/components/form/useChoices'
import { useAnswer } from '@/components/form/useLookup'
import { pick } from '@/core/copy'
import { session } from '@/core/session'
import { viewCurrentRenterInfo, type CurrentRenter, type MeterPayer } from '../api/bills'
import { Bearer, UsualPayer, type MeterKind } from '../codes'
import type { PayerDraft } from '../rules/bills'

type Payer = Omit<MeterPayer, 'bizType'>
export const nobody: Payer = { payerName: '', payerPhone: '', paymentAccountType: 1, paymentAccount: '', bankName: '' }

interface PayerSources {
  kind: MeterKind
  /** Whose payer is asked for. */
  meterId?: string
  /** One of the rooms that share the meter. Of its tenant the gateway may know nothing: it can answer for the meter as a whole. */
  roomId?: string
  first: MeterPayer
  /** The payer that a bill was confirmed with before. */
  confirmed?: MeterPayer
}

/** Who pays for a meter: the tenant, or the occupant where they bear the cost, until somebody else is typed in. */
export function useMeterPayer({ kind, meterId, roomId, first, confirmed }: PayerSources) {
  const known = useAnswer(options =>
    meterId
      ? viewCurrentRenterInfo({ id: meterId, type: kind === 'water' ? 2 : 1, houseId: roomId }, options)
      : undefined,
  )
  const current = (): CurrentRenter => known.value?.data ?? {}

  /** Occupants pay only where one is known; for a room, where its row names the same person. */
  function usualBearer(): Bearer {
    const { defaultType, checkInName, checkInPhone } = current()
    const isKnown = !first.payerName || (roomId ? checkInName === first.payerName : !!(checkInName || checkInPhone))
    return defaultType === UsualPayer.occupant && isKnown ? Bearer.occupant : first.bizType
  }

  function usualPayer(bearer: Bearer): Payer {
    const knownPayer: Payer = bearer === first.bizType ? first : nobody
    if (bearer === Bearer.company && bearer !== first.bizType) {
      const { name: payerName = '', phone: payerPhone = '' } = session.employee.value ?? {}
      return { ...nobody, payerName, payerPhone }
    }
    // Who else bears the cost doesn't live there.
    if (bearer === Bearer.owner || bearer === Bearer.company) return knownPayer
    const firstPayer = { ...knownPayer, ...pick(first, ['payerName', 'payerPhone']) }
    if (roomId && first.payerName && bearer === usualBearer()) return firstPayer
    const { renterName, renterPhone, checkInName, checkInPhone } = current()
    const [payerName = '', payerPhone = ''] =
      bearer === Bearer.occupant ? [checkInName, checkInPhone] : [renterName, renterPhone]
    return payerName || payerPhone ? { ...knownPayer, payerName, payerPhone } : firstPayer
  }

  const { form } = useChoices<object, Pick<MeterPayer, 'bizType'>>(
    { bizType: confirmed?.bizType },
    { bizType: usualBearer },
  )
  function payerOf(bearer: Bearer): Payer {
    const held = reactive<Held<Payer>>({ typed: {} })
    // An answer that comes late puts nobody else where something was typed meanwhile.
    const usual = computed<Payer>(before => (before && Object.keys(held.typed).length ? before : usualPayer(bearer)))
    const known = () => [...(confirmed?.bizType === bearer ? [confirmed] : []), usual.value]
    return usePerson<Payer>(held, { name: 'payerName', known, blank: () => nobody }).form
  }
  /** Each bearer has a payer of their own. */
  const payers = new Map(Object.values(Bearer).map(bearer => [bearer, payerOf(bearer)]))
  const payer = computed(() => payers.get(form.bizType)!)

  const fields = { bizType: toRef(form, 'bizType'), ...refsOf(() => payer.value) }
  return { payer, fields }
}

export const newPayers = (bills: readonly PayerDraft[]): Held<Payer>[] => bills.map(() => ({ typed: {} }))

/** A reading's bill with whoever is to pay it: the one that it was prepared for, until somebody else is typed in. */
export function withPayer(prepared: PayerDraft, held: Held<Payer>): { bill: PayerDraft; payer: Payer } {
  const payer = usePerson<Payer>(held, { name: 'payerName', known: () => prepared, blank: () => nobody }).form
  return { payer, bill: reactive({ ...toRefs(prepared), ...refsOf(() => payer) }) }
}
