import { turnTo } from '@/components/form/turnTo'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useAnswer } from '@/components/form/useLookup'
import { pick, update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { viewCurrentRenterInfo, type CostBearer, type CurrentRenter } from '../api/bills'
import { Bearer, UsualPayer, type MeterKind } from '../codes'

const payerFields = ['payerName', 'payerPhone'] as const
type Payer = Pick<CostBearer, (typeof payerFields)[number]>

interface PayerSources {
  kind: MeterKind
  /** Whose payer is asked for. */
  meterId?: string
  /** One of the rooms that share the meter. Of its tenant the gateway may know nothing: it can answer for the meter as a whole. */
  roomId?: string
  first: CostBearer
}

/** Who pays for a meter: the tenant, or the occupant where they bear the cost, until somebody else is typed in. */
export function useMeterPayer<Rest extends object>(
  chosen: Rest & Partial<CostBearer>,
  { kind, meterId, roomId, first }: PayerSources,
) {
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
  /** Who is known to pay as this bearer. */
  function knownPayer(bearer: Bearer): Payer | undefined {
    if (roomId && first.payerName && bearer === usualBearer()) return first
    const { renterName, renterPhone, checkInName, checkInPhone } = current()
    const [payerName = '', payerPhone = ''] =
      bearer === Bearer.occupant ? [checkInName, checkInPhone] : [renterName, renterPhone]
    return payerName || payerPhone ? { payerName, payerPhone } : undefined
  }
  /** Where nobody is known to pay as the chosen bearer, whoever stood there before stays. */
  const usualPayer = () =>
    knownPayer(chosen.bizType ?? usualBearer()) ?? (first.payerName ? first : knownPayer(usualBearer())) ?? first

  const { form, isChosen }: Choices<Rest, CostBearer> = useChoices<Rest, CostBearer>(
    chosen,
    { bizType: usualBearer, ...proposeFrom(payerFields, usualPayer) },
    { together: [payerFields] },
  )

  /** Whoever was typed in was to pay for the former bearer, comes back with it, and stays where nobody else is known. */
  function changeBearer(bearer: Bearer) {
    if (bearer === form.bizType) return
    const shown = () => [form.payerName, form.payerPhone].join('/')
    const before = shown()
    const typed = isChosen('payerName') && pick<Partial<Payer>, keyof Payer>(chosen, payerFields)
    turnTo<Partial<Payer>>(chosen, form.bizType, bearer, { payerName: undefined, payerPhone: undefined })
    if (!isChosen('payerName') && !knownPayer(bearer)) update<Partial<Payer>>(chosen, typed)
    form.bizType = bearer
    if (typed && shown() !== before) toast('付款人已随费用承担方更新，请核对')
  }

  return { form, changeBearer }
}
