import { lineRights } from '@/areas/fees/rules/lineRights'
import { decision, ifOn, jsonOr, numberOr, unlessOff } from '@/core/decision'
import { PriceFloor } from '../codes'

export const priceFloor = decision(
  'CONTRACT',
  'RENTER_CONTRACT',
  'RENTER_CONTRACT_RENTAL_PRICE_LIMIT',
  numberOr(PriceFloor.none),
)

/** Whether what was paid for a reservation counts towards the contract's bills, unless staff say otherwise. */
export const deductsReservation = decision('CONTRACT', 'RENTER_CONTRACT', 'RENTER_CONTRACT_DEDUCTION_BOOK', decided =>
  ifOn(decided) ? Number(jsonOr({ isDeduction: 1 })(decided).isDeduction) !== 0 : true,
)

export const tenantsAskForInvoices = decision(
  'FINANCE',
  'FINANCE_BILL',
  'FINANCE_BILL_ALLOW_RENTER_ONSELF_APPLY_INVOICE',
  decided => ({
    isOffered: Boolean(decided?.onOff),
    isUsual: Boolean(decided?.onOff) && Number(jsonOr({ type: 0 })(decided).type) === 1,
  }),
)

export const renewalMayChangeTenant = decision(
  'CONTRACT',
  'RENTER_CONTRACT',
  'RENTER_EXTEND_IS_ALLOW_EDIT_LESSEE',
  unlessOff,
)

/** The meters' accounts open with the term, not with the signing. */
export const devicesOpenWithTerm = decision(
  'SMART_DEVICE',
  'BIZ_METER',
  'VACANT_SIGN_SMART_DEVICE_OPEN_TIME',
  decided => Boolean(decided?.onOff),
)

export const showsPaymentCode = decision(
  'CONTRACT',
  'RENTER_CONTRACT',
  'RENTER_CONTRACT_AUTO_POPUP_CODE',
  decided => !!decided && unlessOff(decided),
)

/** The list names the kinds of contract: 1 tenants', 2 owners'. */
export const showsInvitation = (kind: 1 | 2) =>
  decision('CONTRACT', 'CONTRACT', 'RENTER_OWNER_CONTRACT_AUTO_POPUP_SIGN', decided =>
    decided?.value ? [jsonOr<unknown>([])(decided)].flat().map(Number).includes(kind) : true,
  )

/** A typed address won't do for the room that a tenant changes to. */
export const roomChangeNeedsHouse = decision(
  'CONTRACT',
  'CONTRACT_BASE_RULE',
  'RENTER_CONTRACT_MUST_RELATED',
  unlessOff,
)

/** Whether a room change proposes the old contract's last day, and whether it must stay that. */
export const keptEnd = decision(
  'CONTRACT',
  'RENTER_CONTRACT',
  'RENTER_CONTRACT_CHANGE_ROOM_KEEP_END_DATE_CONSISTENT',
  decided => {
    const terms = jsonOr<{ contractEndDateModificationAllowed?: unknown } | undefined>(undefined)(decided)
    const isKept = Boolean(decided?.onOff)
    return { isKept, isLocked: isKept && !!terms && Number(terms.contractEndDateModificationAllowed) !== 1 }
  },
)

export const planRights = decision('CONTRACT', 'RENTER_CONTRACT', 'RENTER_ADD_IS_ALLOW_EDIT_BILL', lineRights)

/** The rent of several houses is spread over them by their areas. */
export const allocatesByArea = decision(
  'CONTRACT',
  'CONTRACT_ENTER_CONFIGURATION',
  'MANY_HOUSE_ALLOCATION_PRICE',
  decided => decided?.onOff === 2,
)

/** Whether the tenant's data may be corrected while the contract waits for their signature. */
export const editsUnsignedTenant = decision('CONTRACT', 'RENTER_CONTRACT', 'RENTER_OWNER_SIGN_CONTRACT_EDIT', decided =>
  Boolean(jsonOr<{ isEditRenter?: unknown }>({ isEditRenter: true })(decided).isEditRenter),
)

export const invoicesPaidBills = decision('FINANCE', 'FINANCE_BILL', 'FINANCE_BILL_DONE_AUTO_INVOICE', ifOn)
