// The form of a new authorization: which ways of opening it offers, and what it starts with.
import { Brand } from '@/areas/devices/rules/brands'
import type { CheckInEntry } from '@/areas/checkIns/api'
import { contactOf } from '@/areas/checkIns/rules/record'
import { DAY, daysBetween, endOfDay, nextMonths } from '@/core/date'
import type { IconName } from '@/core/icons'
import type { CurrentRenter, SakuraPreCheck } from '../api/authorizations'
import type { LockFlags } from '../api/locks'
import { AuthType, OccupantType, PwdType, type LockScene } from '../codes'
import { lockCan } from './abilities'

export type OpenMethod = 'password' | 'bluetooth' | 'face' | 'fingerprint' | 'card' | 'lumioFace'

interface Method {
  name: string
  icon: IconName
  pwdType: PwdType
  /** Collected from the person at the lock, with this command, and never together with another way. */
  scene?: LockScene
}

export const openMethods: Record<OpenMethod, Method> = {
  password: { name: '数字密码', icon: 'rectangle-ellipsis', pwdType: PwdType.password },
  bluetooth: { name: '蓝牙钥匙', icon: 'bluetooth', pwdType: PwdType.bluetooth },
  face: { name: '人脸识别', icon: 'scan-face', pwdType: PwdType.face },
  fingerprint: { name: '指纹', icon: 'fingerprint-pattern', pwdType: PwdType.fingerprint, scene: 'LOCAL_ADD_FP' },
  card: { name: '门卡', icon: 'credit-card', pwdType: PwdType.card, scene: 'LOCAL_ADD_CARD' },
  lumioFace: { name: '面部识别', icon: 'scan-face', pwdType: PwdType.face, scene: 'LOCAL_ADD_FACE' },
}

export const isCollected = (method: OpenMethod): boolean => !!openMethods[method].scene

/** The `type` of those Lumio locks that hand out Bluetooth keys. */
const KEY_LOCK_TYPE = '3'

export interface Offer {
  /** Of the chosen locks. */
  brands: readonly number[]
  authType: AuthType
  lockType?: string
  /** What a single Lumio lock of the second generation can learn. */
  flags?: LockFlags
}

export function offeredMethods({ brands, authType, lockType, flags = {} }: Offer): OpenMethod[] {
  const offers: Record<OpenMethod, unknown> = {
    password: true,
    bluetooth:
      (authType === AuthType.checkIn && brands.some(brand => lockCan(brand, 'givesKeysToOccupants'))) ||
      (brands.includes(Brand.lumio) && lockType === KEY_LOCK_TYPE),
    face: brands.some(brand => lockCan(brand, 'knowsFaces')),
    fingerprint: flags.withFingerpriit,
    card: flags.withCard,
    lumioFace: flags.withFace,
  }
  return (Object.keys(offers) as OpenMethod[]).filter(method => offers[method])
}

export const defaultMethods = (offer: Offer): OpenMethod[] =>
  offeredMethods(offer).filter(
    method => !isCollected(method) && (method !== 'bluetooth' || offer.authType === AuthType.checkIn),
  )

export function toggleMethod(chosen: readonly OpenMethod[], method: OpenMethod): OpenMethod[] {
  if (isCollected(method)) return [method]
  const others = chosen.filter(other => other !== method && !isCollected(other))
  return chosen.includes(method) ? others : [...others, method]
}

/** The same time of day so many months later, less a day; a day that the month lacks runs over into the next. */
export const termEnd = (start: number, months: number): number =>
  start + (daysBetween(start, nextMonths(start, months)) - 1) * DAY

/** Somebody who lives in a house. */
export interface Occupant {
  type: OccupantType
  personName: string
  personPhone: string
  startTime?: number
  endTime?: number
  /** The check-in. */
  bizId?: string
  /** The room of their check-in. */
  houseId?: string
}

export interface Holder {
  personName: string
  personPhone: string
  bizId: string
  startTime: number
  endTime: number | undefined
}

const USUAL_STAY = 3

/** Who lives there, for as long as they stay, or else for three months from `start`. */
export function holderOf(occupant: Partial<Occupant> | undefined, start: number): Holder {
  const { personName = '', personPhone = '', bizId, startTime, endTime } = occupant ?? {}
  const from = startTime || start
  return { personName, personPhone, bizId: bizId ?? '', startTime: from, endTime: endTime || termEnd(from, USUAL_STAY) }
}

export const renterAsOccupant = (renter: CurrentRenter | undefined): Occupant => ({
  type: renter?.houseCheckInId ? OccupantType.checkIn : OccupantType.contract,
  personName: renter?.houseCheckInName ?? '',
  personPhone: renter?.houseCheckInPhone ?? '',
  bizId: renter?.houseCheckInId,
  startTime: renter?.contractBeginTime,
  endTime: endOfDay(renter?.contractEndTime),
})

type Stay = Pick<
  CheckInEntry,
  'id' | 'name' | 'phone' | 'managerName' | 'managerPhone' | 'beginTime' | 'endTime' | 'houseId'
>

/** Those who have checked in, and the renter who hasn't. */
export function occupantsOf(stays: readonly Stay[], renter: CurrentRenter | undefined): Occupant[] {
  const occupants = stays.map((stay): Occupant => {
    const { name: personName, phone: personPhone } = contactOf(stay)
    return {
      type: OccupantType.checkIn,
      ...{ personName, personPhone },
      startTime: stay.beginTime,
      endTime: endOfDay(stay.endTime),
      bizId: stay.id,
      houseId: stay.houseId,
    }
  })
  const isListed = occupants.some(
    ({ bizId, personPhone }) => bizId === renter?.houseCheckInId || personPhone === renter?.houseCheckInPhone,
  )
  return renter?.houseCheckInName && !isListed ? [renterAsOccupant(renter), ...occupants] : occupants
}

/** Why a Sakura lock gives this person no password to live there; empty when it does. */
export function sakuraRefusal(check: SakuraPreCheck | undefined): string {
  if (check?.isCheckIn === 0) return '未办理入住无法授权入住密码'
  return check?.frozenAuthNum ? '已有冻结的密码，不能授权' : ''
}

/** The kind of work order whose handlers are proposed for a purpose. */
export const orderKinds = {
  [AuthType.repair]: 'repair',
  [AuthType.cleaning]: 'clean',
  [AuthType.delivery]: 'distribution',
  [AuthType.other]: 'universal',
} as const satisfies Partial<Record<AuthType, string>>
