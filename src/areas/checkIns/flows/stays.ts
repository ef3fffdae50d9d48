import { lazy } from '@/components/common/lazy'
import { confirm, openPopup } from '@/components/overlay/dialogs'
import { formatPeriod } from '@/core/date'
import { openPlace, placeAt, type Place } from '@/core/navigation'
import { isValidPhone, maskPhone } from '@/core/phone'
import type { CallOptions, Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import { listCheckInPeriods, type CheckInPeriod } from '../api'
import { isOfContract } from '../rules/record'

type Stay = { id: string; modelType?: number; contractId?: string }

const placeOfCheckIn = (stay: Stay, goType = 'contractFul'): Place =>
  isOfContract(stay)
    ? placeAt('pages/contract/tenant/detail', { goType, id: stay.contractId! })
    : placeAt('pages/checkin/detail', { id: stay.id })

export const openCheckIn = (stay: Stay, goType?: string) => openPlace(placeOfCheckIn(stay, goType))

/** Who holds the contract of a stay, with as much of the number as the user may see. */
export const lesseeText = ({ name, phone }: { name: string; phone: string }): string =>
  [name, hasMark('mk_house_chec_in_ckrzrdh') ? phone : maskPhone(phone)].filter(Boolean).join('/')

/** Where the holder of a number is checked in now, as far as the user may know. */
export const askStays = (phone: string, options?: CallOptions): Promise<Envelope<CheckInPeriod[]>> | undefined =>
  isValidPhone(phone) && hasMark('mk_house_check_in') ? listCheckInPeriods({ phone }, options) : undefined

type Term = Pick<CheckInPeriod, 'fullAddress' | 'beginTime' | 'endTime'>

/** Names the homes that somebody has already, and asks whether to go on all the same. `contracts` are told of only where one more is signed. */
export function goesOnDespite(stays: readonly CheckInPeriod[], contracts?: readonly Term[]): Promise<boolean> {
  const tell = (name: string, address: string, { beginTime, endTime }: Term) =>
    `房源地址：${address || '-'}\n${name}：${formatPeriod(beginTime, endTime)}`
  const kinds = [contracts?.length && '租客合同信息', stays.length && '入住信息'].filter(Boolean).join('、')
  return confirm({
    title: contracts ? `已存在有效的${kinds}，是否继续办理签约?` : '已存在其他的入住信息，是否继续办理入住？',
    tips: [
      ...(contracts ?? []).map(contract => tell('合同周期', contract.fullAddress, contract)),
      ...stays.map(stay => tell('入住周期', `${stay.cityName ?? ''}${stay.areaName ?? ''}${stay.fullAddress}`, stay)),
    ].join('\n\n'),
    confirmText: '继续办理',
    position: 'bottom',
    titleAlign: 'left',
  })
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
