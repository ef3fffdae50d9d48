/*
 * Builds the settings that an owner's contract form falls back on where the company has set
 * nothing of its own. The object is built anew on each call, so a caller may merge into it without
 * touching another's copy. `OwnerFields` is inferred from that literal, which makes the values and
 * the assertions on them the one source of the type that the payload code reads. Beside it stand
 * the kinds of signing open to owners, taken from the shared list with the tenants' own filtered
 * out.
 */
import { flag } from '@/core/number'
import type { ContractFee } from '@/areas/billPlan/api'
import { FreePosition, PayPattern } from '@/areas/billPlan/codes'
import type { PaymentSetting } from '@/areas/billPlan/rules/deposit'
import type { PaydaySetting } from '@/areas/billPlan/rules/fixedTerms'
import type { PaydayOption } from '@/areas/billPlan/rules/payday'
import type { DeliveryConfig } from '@/areas/handover/rules/configuration'
import type { PhotoSettings } from '@/areas/people/rules/photos'
import { Medium, type MediumSettings } from '@/areas/signing/rules/medium'
import { SigningKind } from '@/areas/tenantContracts/codes'
import type { ContractFields } from '@/areas/tenantContracts/rules/fields'
import type { FieldSetting } from '@/core/fieldConfig'
import { optionLists } from '@/core/options'
import type { AllocationRow } from '../api/split'
import { OwnerMode } from '../codes'

export const OWNER_MODULE = 'contract.ownerContract'

/** `customizePaymentPeriod`: contracts are paid in stages unless staff say otherwise. */
export const STAGED = 2

/** Room changes and sublets are tenants' alone. */
export const ownerSigningKinds = optionLists.contractTypeData.filter(
  ({ id }) => id !== SigningKind.change && id !== SigningKind.sublet,
)

/**
 * Hands back its argument, and exists for the type alone: a bare `{}` would be inferred without
 * `isShow` or `default`, and code reading `OwnerFields` could not ask for them. Called with
 * nothing, it yields a new empty setting whose value is a number. Where the default is an enum
 * member, `<number>` is written out, so that the field isn't narrowed to that enum.
 */
const setting = <Value = number>(own: FieldSetting<Value> = {}) => own

/** The form's own settings, under those of the company. The company's amounts are yuan and its percentages plain. */
export const usualOwnerFields = () => ({
  _mode: { remarkInfo: { isPopup: 1 }, contractFile: { isPopup: 1 }, customField: {} } as ContractFields['_mode'],
  remarkTag: { contractDesc: {}, remark: {}, tag: {} } as ContractFields['remarkTag'],
  fileIds: setting(),
  signType: setting(),
  customerInfo: {
    personal: { certificateType: setting(), shouidPng: { isShow: 0 } } as PhotoSettings & {
      /**
       * The assertion replaces the type of the literal, so `certificateType` is named here to
       * remain in `OwnerFields` whatever `PhotoSettings` declares.
       */
      certificateType: FieldSetting<number>
    },
    enterprise: { certificateNo: setting() } as PhotoSettings & { certificateNo: FieldSetting<number> },
  },
  principalInfo: { certificateType: setting() } as PhotoSettings & { certificateType: FieldSetting<number> },
  /** Of the payee. */
  owner: { paymentType: setting(), certificateType: setting() },
  // Of the owner's further information.
  payeeName: setting(),
  paymentType: setting(),
  bankAccountType: setting(),
  postalAddress: setting(),
  emergencyType: setting(),
  emergency: setting(),
  predictRent: setting({ isShow: 1 }),
  contractMode: {
    default: OwnerMode.fixedRent as OwnerMode,
    contractMode1: {
      depositPeriodType: {
        depositPeriodTypeDiy: 0,
        depositPeriodTypeList_02: [{ deposit: 1, periodType: 3, default: 1 }],
      } as PaymentSetting,
      payPattern: {
        payPatternList: [
          { type: PayPattern.daysBefore, checked: 1, default: 15 },
          { type: PayPattern.dayOfMonth, checked: 1 },
          { type: PayPattern.dayOfMonthBefore, checked: 1 },
        ] as PaydayOption[],
      } as PaydaySetting,
      freePeriodPosition: setting<number>({ default: FreePosition.inside }),
      /** `default`: `STAGED`, or 1 for one rent throughout. */
      customizePaymentPeriod: setting(),
      isProduceRentDeposit: setting({ default: 1, isShow: 0 }),
      otherExpenses: [] as ContractFee[],
    },
    contractMode2: {
      isWholeAllocation: flag(false),
      wholeAllocationPercent: undefined as number | undefined,
      handlingFeeBearType: 1,
      airAllocationHandlingFeeBearType: 1,
      costAllocation: [] as AllocationRow[],
    },
  },
  contractMedium: {
    default: Medium.paper,
    contractMedium_01: { checked: 1 },
    contractMedium_02: { checked: 1 },
  } as MediumSettings,
  deliveryConfig: {} as DeliveryConfig,
})

/**
 * Adding, removing or recasting a setting above changes this type, and with it what `toPayload`
 * may pass to `optionalParts` and read as `predictRent`.
 */
export type OwnerFields = ReturnType<typeof usualOwnerFields>
