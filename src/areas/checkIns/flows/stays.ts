import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import { openPlace, placeAt, type Place } from '@/core/navigation'
import { isOfContract } from '../rules/record'

type Stay = { id: string; modelType?: number; contractId?: string }

export const placeOfCheckIn = (stay: Stay, goType = 'contractFul'): Place =>
  isOfContract(stay)
    ? placeAt('pages/contract/tenant/detail', { goType, id: stay.contractId! })
    : placeAt('pages/checkin/detail', { id: stay.id })

export const openCheckIn = (stay: Stay, goType?: string) => openPlace(placeOfCheckIn(stay, goType))

export interface StaysOf {
  name?: string
  phone: string
  /** The number as the title may show it. */
  shownPhone?: string
  /** The record that the person was shown with. */
  checkInId?: string
  contractId?: string
  goType?: string
}

const StaysPopup = lazy(() => import('../components/StaysPopup.vue'))

/** Every stay of one person, with or without a contract. */
export const showStays = (person: StaysOf) => openPopup(StaysPopup, { person })
