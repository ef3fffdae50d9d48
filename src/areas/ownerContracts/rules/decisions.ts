import { decision, ifOn, jsonOr, numberOr } from '@/core/decision'

/** So many days before its end a contract counts as ending soon. */
export const daysOfEndingSoon = decision(
  'CONTRACT',
  'EXPIRE_SOON_REMIND',
  'OWNER_CONTRACT_EXPIRE_SOON_REMIND',
  numberOr(0),
)

/** Every month counts 30 days when rent is waived by the day. */
export const monthsHaveThirtyDays = decision('CONTRACT', 'OWNER_CONTRACT', 'OWNER_CONTRACT_TERM_DAYS', ifOn)

/** Whether the owner's data may be changed while the contract waits for their signature. */
export const mayEditUnsignedOwner = decision(
  'CONTRACT',
  'RENTER_CONTRACT',
  'RENTER_OWNER_SIGN_CONTRACT_EDIT',
  decided => Boolean(jsonOr<{ isEditOwner?: boolean }>({ isEditOwner: true })(decided).isEditOwner),
)
