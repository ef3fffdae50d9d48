import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useAnswer } from '@/components/form/useLookup'
import { session } from '@/core/session'
import { viewCurrentRenterInfo, type CurrentRenter, type MeterPayer } from '../api/bills'
import { Bearer, UsualPayer, type MeterKind } from '../codes'

const payerFields = ['payerName', 'payerPhone'] as const
const accountFields = ['paymentAccountType', 'paymentAccount', 'bankName'] as const
type Payer = Omit<MeterPayer, 'bizType'>
export const nobody: Payer = { payerName: '', payerPhone: '', paymentAccountType: 1, paymentAccount: '', bankName: '' }

interface PayerSources {
  kind: MeterKind
  /** Whose payer is asked for. */
  meterId?: string
  /** One of the rooms that share the meter. Of its tenant the gateway may know nothing: it can answer for the meter as a whole. */
  roomId?: string
  first: MeterPayer
}

/** Who pays for a meter: the tenant, or the occupant where they bear the cost, until somebody else is typed in. */
export function useMeterPayer<Rest extends object>(
  chosen: Rest & Partial<MeterPayer>,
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

  const knownPayer = (): Payer => (form.bizType === first.bizType ? first : nobody)
  function usualPayer(): Pick<Payer, (typeof payerFields)[number]> {
    const bearer = form.bizType
    if (bearer === Bearer.company && bearer !== first.bizType) {
      const { name: payerName = '', phone: payerPhone = '' } = session.employee.value ?? {}
      return { payerName, payerPhone }
    }
    // Who else bears the cost doesn't live there.
    if (bearer === Bearer.owner || bearer === Bearer.company) return knownPayer()
    if (roomId && first.payerName && bearer === usualBearer()) return first
    const { renterName, renterPhone, checkInName, checkInPhone } = current()
    const [payerName = '', payerPhone = ''] =
      bearer === Bearer.occupant ? [checkInName, checkInPhone] : [renterName, renterPhone]
    return payerName || payerPhone ? { payerName, payerPhone } : first
  }

  const ofBearer = () => form.bizType
  const { form }: Choices<Rest, MeterPayer> = useChoices<Rest, MeterPayer>(
    chosen,
    {
      bizType: usualBearer,
      ...proposeFrom(payerFields, usualPayer),
      ...proposeFrom(accountFields, knownPayer),
    },
    {
      together: [payerFields, accountFields],
      per: Object.fromEntries([...payerFields, ...accountFields].map(field => [field, ofBearer])),
    },
  )

  return form
}
