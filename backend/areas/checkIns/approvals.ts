import { AuditScene } from '@/areas/approvals/codes'
import { priceText, settlementText } from '@/areas/checkIns/rules/record'
import { formatPeriod } from '@/core/date'
import type { Store } from '../../store'
import { defineScene } from '../approvals/scenes'
import { placeOf } from '../houses/whereabouts'
import { customerOf } from '../people/customers'
import { checkInStatus } from './actions'
import type { CheckIn } from './model'

/** What approvers and documents say of a stay. */
export const stayFacts = (store: Store, stay: CheckIn) =>
  [
    ['房源', placeOf(store, stay.roomId).fullAddress],
    ['入住人', customerOf(store, stay).name],
    ['入住周期', formatPeriod(stay.begin, stay.end)],
    ['入住租金', `${priceText(stay.price, stay.periodMonth)}，${settlementText(stay)}`],
  ] as const

export const stayLines = (store: Store, stay: CheckIn): string[] => stayFacts(store, stay).map(fact => fact.join('：'))

/** The stay holds its room from its registration on; what may be done with it follows from how its approval stands. */
export const checkInScene = defineScene(AuditScene.checkIn, {
  facts: (store, { bizId }) => ({ status: checkInStatus(store.checkIns.get(bizId)!), checkInId: bizId }),
})
