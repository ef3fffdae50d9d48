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

export type RightArea = keyof typeof rights

export const marksOf = (areas: RightArea[]): Mark[] => areas.flatMap(area => rights[area])

/** The dashboard's cards, by the same kind of area. */
export const cards = {
  houses: `
    HOUSE_OVERVIEW HOUSE_OVERVIEW_DECENTRALIZED HOUSE_OVERVIEW_CENTRALIZED HOUSE_RENT_RANK HOUSE_RENTER_RANK HOUSE_OWNER_RANK
    OTHER_PERFORMANCE_OVERVIEW RENTER_CONTRACT_PERFORMANCE OWNER_CONTRACT_PERFORMANCE HOUSE_REAL_TIME_VACANT_RATE HOUSE_AVG_RENT_DAYS
    VACANT_HOUSE_WARN`,
  money: `
    FINANCE_RENTER_DEPOSIT FINANCE_OWNER_DEPOSIT FINANCE_RENTER_QUITE_FEE FINANCE_OWNER_QUITE_FEE FINANCE_OVERDUE_INCOME_UN_PAID
    FINANCE_OVERDUE_EXPEND_UN_PAID FINANCE_BILL_FLOW FINANCE_OVERDUE_ARREARS FINANCE_ALL_INCOME FINANCE_FEE_COLLECT_RATE
    FINANCE_WITHIN_5_DAYS_ALL FINANCE_ALL_EXPEND FINANCE_WITHIN_6_MONTHS_ALL FINANCE_OVERDUE_ALL_INCOME FINANCE_RENT_INCOME
    FINANCE_WATER_AND_ELEC_INCOME`,
  contracts: `
    RENTER_CONTRACT OWNER_CONTRACT RENTER_CONTRACT_LEASE_PERIOD OWNER_CONTRACT_LEASE_PERIOD RENTER_CONTRACT_WITHIN_6_MONTHS_EXPIRE
    OWNER_CONTRACT_LEFT_LEASE_PERIOD RENTER_CONTRACT_QUITE OWNER_CONTRACT_QUITE RENTER_CONTRACT_PERIOD_MONTH RENTER_CONTRACT_GENDER
    RENTER_CONTRACT_AGE OWNER_CONTRACT_EXTEND_BREAK_RATE RENTER_CONTRACT_EXTEND_BREAK_RATE RENTER_CONTRACT_TO_SIGN OWNER_CONTRACT_TO_SIGN`,
  checkIns: 'HOUSE_CHECK_IN HOUSE_CHECK_IN_QUITE',
  clues: 'CLUE_RENTER_TODO CLUE_OWNER_TODO CLUE_RENTER_FOLLOW_UP CLUE_OWNER_SEE_HOUSE',
  reservations: 'HOUSE_BOOK',
  workOrders: `
    AFTER_RENT_TODO AFTER_RENT_REPAIR AFTER_RENT_CLEAN AFTER_RENT_DISTRIBUTION AFTER_RENT_OTHER AFTER_RENT_COMPLAINT AFTER_RENT_CHECK_IN`,
  devices: 'SMART_DEVICE_RISK_WATER_METER SMART_DEVICE_RISK_ELECTRIC_METER SMART_DEVICE_RISK_DOOR_LOCK',
  general: 'OTHER_FEATURES OTHER_CUSTOM_TODO LATEST_BULLETIN OTHER_WORKFLOW_AUDIT PUSH_MESSAGE',
}

export type CardArea = keyof typeof cards

export const cardsOf = (areas: CardArea[]): string[] => areas.flatMap(area => cards[area].trim().split(/\s+/))
