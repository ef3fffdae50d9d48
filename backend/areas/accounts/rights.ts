/*
 * Collects the marks of nineteen business areas in one record, keyed by area, and lets callers
 * take the marks of whole areas from it. Roles are built on this, so a mark added to an area's own
 * list reaches the roles that take that area whole, without an edit here.
 */
import { marks as accounts } from '@/areas/accounts/marks'
import { marks as afterRent } from '@/areas/afterRent/marks'
import { marks as bills } from '@/areas/bills/marks'
import { marks as checkIns } from '@/areas/checkIns/marks'
import { marks as clues } from '@/areas/clues/marks'
import { marks as devices } from '@/areas/devices/marks'
import { marks as goods } from '@/areas/goods/marks'
import { marks as houses } from '@/areas/houses/marks'
import { marks as inspections } from '@/areas/inspections/marks'
import { marks as locks } from '@/areas/locks/marks'
import { marks as marketing } from '@/areas/marketing/marks'
import { marks as meters } from '@/areas/meters/marks'
import { marks as office } from '@/areas/office/marks'
import { marks as ownerContracts } from '@/areas/ownerContracts/marks'
import { marks as payments } from '@/areas/payments/marks'
import { marks as reservations } from '@/areas/reservations/marks'
import { marks as tenantContracts } from '@/areas/tenantContracts/marks'
import { marks as wallet } from '@/areas/wallet/marks'
import { marks as workOrders } from '@/areas/workOrders/marks'
import type { AreaMarks, Mark } from '@/core/marks'

/** Every right that the app asks for, by business area. */
export const rights: AreaMarks = {
  accounts,
  afterRent,
  bills,
  checkIns,
  clues,
  devices,
  goods,
  houses,
  inspections,
  locks,
  marketing,
  meters,
  office,
  ownerContracts,
  payments,
  reservations,
  tenantContracts,
  wallet,
  workOrders,
}

/**
 * Follows the keys that the AreaMarks annotation declares for `rights`.
 */
export type RightArea = keyof typeof rights

/**
 * Keeps the order of the areas given and does not remove duplicates, which the roles do by putting
 * the result into a Set.
 */
export const marksOf = (areas: RightArea[]): Mark[] => areas.flatMap(area => rights[area])
