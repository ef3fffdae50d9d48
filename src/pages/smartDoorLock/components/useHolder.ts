import { computed, type Ref } from 'vue'
import { getHouseCurrentRenter, listOrderHandlers } from '@/areas/locks/api/authorizations'
import { AuthType } from '@/areas/locks/codes'
import { holderOf, orderKinds, renterAsOccupant, type Holder } from '@/areas/locks/rules/grant'
import { useLookup } from '@/components/form/useLookup'
import { getDayStartTimestamp } from '@/core/date'
import { wholePhone } from '@/core/phone'
import { session } from '@/core/session'

export interface Person {
  personName: string
  personPhone: string
}

const nobody: Person = { personName: '', personPhone: '' }
const myself = (): Person => ({
  personName: session.employee.value?.name ?? '',
  personPhone: session.employee.value?.phone ?? '',
})

export type PickedHolder = Person &
  Partial<Holder> & {
    /** Of the room in which they live: they get no key to another in its place. */
    doorLockId?: string
  }

interface Purpose {
  authType: AuthType
  doorLockIdList: readonly string[]
  picked?: PickedHolder
}

/** Who gets a key: whoever was picked, and else whoever lives in the house, works there or is signed in. */
export function useHolder(
  form: Purpose,
  query: { id?: string; houseId: string; housePid: string },
  homeId: Ref<string | undefined>,
) {
  const isForOccupant = () => form.authType === AuthType.checkIn
  const livesThere = useLookup(
    () => (isForOccupant() && homeId.value) || '',
    (id, options) => (id ? getHouseCurrentRenter({ id }, options) : undefined),
  )
  const renter = computed((): Holder | undefined => {
    const isRoom = !query.id && query.houseId !== query.housePid
    const from = isRoom ? Date.now() : getDayStartTimestamp()
    return livesThere.value && holderOf(renterAsOccupant(livesThere.value.data), from)
  })

  /** Those who have work of the chosen kind to do in the house. */
  const atWork = useLookup(
    () => String(form.authType),
    (_, options) => {
      const kind = orderKinds[form.authType as keyof typeof orderKinds]
      return kind && listOrderHandlers[kind]({ id: query.houseId }, options)
    },
  )
  const handlers = computed((): Person[] =>
    (atWork.value?.data ?? []).map(({ handlerName, handlerPhone }) => ({
      personName: handlerName,
      personPhone: handlerPhone,
    })),
  )

  function usualHolder(): Person & Partial<Holder> {
    const { picked, doorLockIdList } = form
    if (picked && (!picked.doorLockId || doorLockIdList.includes(picked.doorLockId))) return picked
    return isForOccupant() ? (renter.value ?? nobody) : (handlers.value[0] ?? myself())
  }
  /** The password goes to their phone, which a masked number doesn't reach. */
  const holder = computed(() => {
    const one = usualHolder()
    return { ...one, personPhone: wholePhone(one.personPhone) }
  })

  return { handlers, holder }
}
