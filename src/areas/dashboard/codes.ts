/*
 * Holds the dashboard's card codes by group, with the names of the groups and the values used in
 * asking for a card's figures. The types of groups and cards are derived from the one table, so a
 * code added there is at once a valid `CardCode`. This rests on its `as const`, without which the
 * codes would widen to plain strings.
 */
import type { CodeOf } from '@/core/codes'

/** The groups of the screen on which cards are switched on and off. */
export const dashboardGroup = {
  house: [
    'HOUSE_OVERVIEW',
    'HOUSE_OVERVIEW_DECENTRALIZED',
    'HOUSE_OVERVIEW_CENTRALIZED',
    'HOUSE_RENT_RANK',
    'HOUSE_RENTER_RANK',
    'HOUSE_OWNER_RANK',
    'OTHER_PERFORMANCE_OVERVIEW',
    'RENTER_CONTRACT_PERFORMANCE',
    'OWNER_CONTRACT_PERFORMANCE',
    'HOUSE_REAL_TIME_VACANT_RATE',
    'HOUSE_AVG_RENT_DAYS',
    'VACANT_HOUSE_WARN',
  ],
  financial: [
    'FINANCE_RENTER_DEPOSIT',
    'FINANCE_OWNER_DEPOSIT',
    'FINANCE_RENTER_QUITE_FEE',
    'FINANCE_OWNER_QUITE_FEE',
    'FINANCE_OVERDUE_INCOME_UN_PAID',
    'FINANCE_OVERDUE_EXPEND_UN_PAID',
    'FINANCE_BILL_FLOW',
    'FINANCE_OVERDUE_ARREARS',
    'FINANCE_ALL_INCOME',
    'FINANCE_FEE_COLLECT_RATE',
    'FINANCE_WITHIN_5_DAYS_ALL',
    'FINANCE_ALL_EXPEND',
    'FINANCE_WITHIN_6_MONTHS_ALL',
    'FINANCE_OVERDUE_ALL_INCOME',
    'FINANCE_RENT_INCOME',
    'FINANCE_WATER_AND_ELEC_INCOME',
  ],
  contract: [
    'RENTER_CONTRACT',
    'OWNER_CONTRACT',
    'RENTER_CONTRACT_LEASE_PERIOD',
    'OWNER_CONTRACT_LEASE_PERIOD',
    'RENTER_CONTRACT_WITHIN_6_MONTHS_EXPIRE',
    'OWNER_CONTRACT_LEFT_LEASE_PERIOD',
    'RENTER_CONTRACT_QUITE',
    'OWNER_CONTRACT_QUITE',
    'RENTER_CONTRACT_PERIOD_MONTH',
    'RENTER_CONTRACT_GENDER',
    'RENTER_CONTRACT_AGE',
    'OWNER_CONTRACT_EXTEND_BREAK_RATE',
    'RENTER_CONTRACT_EXTEND_BREAK_RATE',
    'RENTER_CONTRACT_TO_SIGN',
    'OWNER_CONTRACT_TO_SIGN',
  ],
  houseChecIn: ['HOUSE_CHECK_IN', 'HOUSE_CHECK_IN_QUITE'],
  clue: ['CLUE_RENTER_TODO', 'CLUE_OWNER_TODO', 'CLUE_RENTER_FOLLOW_UP', 'CLUE_OWNER_SEE_HOUSE'],
  houseBook: ['HOUSE_BOOK'],
  afterRent: [
    'AFTER_RENT_TODO',
    'AFTER_RENT_REPAIR',
    'AFTER_RENT_CLEAN',
    'AFTER_RENT_DISTRIBUTION',
    'AFTER_RENT_OTHER',
    'AFTER_RENT_COMPLAINT',
    'AFTER_RENT_CHECK_IN',
  ],
  smartDevice: ['SMART_DEVICE_RISK_WATER_METER', 'SMART_DEVICE_RISK_ELECTRIC_METER', 'SMART_DEVICE_RISK_DOOR_LOCK'],
  other: ['OTHER_FEATURES', 'OTHER_CUSTOM_TODO', 'LATEST_BULLETIN', 'OTHER_WORKFLOW_AUDIT', 'PUSH_MESSAGE'],
} as const

/**
 * The keys are part of the types, so `houseChecIn` has to be spelled the same wherever it is used.
 */
export type CardGroup = keyof typeof dashboardGroup
/**
 * With a group it allows only that group's codes: `CardCode<'houseBook'>` is just `'HOUSE_BOOK'`.
 * Without one it is the union of the codes of all groups.
 */
export type CardCode<Group extends CardGroup = CardGroup> = (typeof dashboardGroup)[Group][number]

/**
 * The `Record` demands a name for each group, so a new group in the table fails the type check
 * until it is named here.
 */
export const groupNames: Record<CardGroup, string> = {
  house: '房源',
  financial: '财务',
  contract: '合同',
  houseChecIn: '入住',
  clue: '线索',
  houseBook: '预定',
  afterRent: '租后',
  smartDevice: '智能设备',
  other: '其他',
}

/** As a button's `value`: the user chooses the first and the last day. */
export const CUSTOM_RANGE = 99

/** Whether bills count with all that they ask for, or with what is still open. */
export const Basis = { book: 'fb_total_money', remaining: 'fb_not_occurred_money' } as const
/**
 * The type stands for the two strings, not for the keys `book` and `remaining`; a card query
 * carries it as `filterField`.
 */
export type Basis = CodeOf<typeof Basis>
