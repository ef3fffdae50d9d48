import { lazy } from '@/components/common/lazy'
import { openPopup } from '@/components/overlay/dialogs'
import { openPlace, placeAt, type Place } from '@/core/navigation'
import { isValidPhone, maskPhone } from '@/core/phone'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { listCheckInPeriods, type CheckInPeriod } from '../api'
import { isOfContract } from '../rules/record'

type Stay = { id: string; modelType?: number; contractId?: string }

export const placeOfCheckIn = (stay: Stay, goType = 'contractFul'): Place =>
  isOfContract(stay)
    ? placeAt('pages/contract/tenant/detail', { goType, id: stay.contractId! })
    : placeAt('pages/checkin/detail', { id: stay.id })

export const openCheckIn = (stay: Stay, goType?: string) => openPlace(placeOfCheckIn(stay, goType))

/** Who holds the contract of a stay, with as much of the number as the user may see. */
export const lesseeText = ({ name, phone }: { name: string; phone: string }): string =>
  `${name}/${hasMark('mk_house_chec_in_ckrzrdh') ? phone : maskPhone(phone)}`

/** Where the holder of a number is checked in now, as far as the user may know. */
export async function staysOfPhone(phone: string): Promise<CheckInPeriod[]> {
  if (!isValidPhone(phone) || !hasMark('mk_house_check_in')) return []
  return (await okReply(listCheckInPeriods({ phone })))?.data ?? []
}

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
