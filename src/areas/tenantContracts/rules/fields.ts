/*
 * Describes what a company can set about the form of a tenant contract, and supplies the settings
 * that stand in for what it hasn't set. `base` holds what the kinds of contract share, `single`
 * extends it for one house, and `fieldDefaults` picks by kind. Settings for one house pass through
 * `frameworkFields` before they suit a framework contract. `optionalFields` then gathers the
 * fields that a contract can do without, with their section taken into account, so that `hiddenIn`
 * can tell which of them are out of sight.
 */
import type { ContractFee } from '@/areas/billPlan/api'
import { PayPattern } from '@/areas/billPlan/codes'
import type { PaymentSetting } from '@/areas/billPlan/rules/deposit'
import type { PaydayOption } from '@/areas/billPlan/rules/payday'
import type { DeliveryConfig } from '@/areas/handover/rules/configuration'
import type { PersonSettings } from '@/areas/people/rules/details'
import type { PhotoSettings } from '@/areas/people/rules/photos'
import type { MediumSettings } from '@/areas/signing/rules/medium'
import { pick } from '@/core/copy'
import { isShown, type FieldSetting, type SectionSetting } from '@/core/fieldConfig'
import type { ContractDetails, ContractTerms } from '../api/record'
import { ContractModel } from '../codes'
import type { InvoiceSettings } from './invoice'
import type { BeginRules } from './term'

// What a company can set about the form of a tenant contract, and how the form stands where it has set nothing.

type Group<Key extends string, Value = number | string> = Partial<Record<Key, FieldSetting<Value>>>

type CustomerSettings = PhotoSettings &
  Group<'certificateType' | 'certificateNo' | 'legalPersonName' | 'customerLableList' | 'gender'>

export type SectionKey =
  | 'personalBasic'
  | 'companyBasic'
  | 'personalCertPic'
  | 'companyCertPic'
  | 'renterAccount'
  | 'companyAccount'
  | 'personalOtherInfo'
  | 'companyOtherInfo'
  | 'personalTalentInfo'
  | 'invoiceInfo'
  | 'clientCertPic'
  | 'remarkInfo'
  | 'contractFile'
  | 'customField'
  | 'togetherBasic'
  | 'togetherCertPic'
  | 'togetherOtherInfo'
  | 'otherExpenses'

/**
 * These stand at the top of `ContractFields` beside the tenant's own settings, hence the prefix on
 * most names; only the further details have a group, `togetherInfo`.
 */
export type CoResidentSettings = Group<
  | 'togetherName'
  | 'togetherGender'
  | 'togetherPhone'
  | 'togetherCertificateType'
  | 'togetherCertificateNo'
  | 'customerLable'
  | 'toCustomerResource'
  | 'checkInStartDate'
  | 'checkInEndDate'
  | 'togetherIdzhengPng'
  | 'togetherIdfanPng'
  | 'togetherShouidPng'
  | 'togetherOtherPng'
> & { togetherInfo?: PersonSettings }

/** What a contract can do without. The settings have the names of the fields. */
const optional = [
  'contractNo',
  'transactionChannel',
  'assistEmpId',
  'predictBeginTime',
  'predictEndTime',
] as const satisfies readonly (keyof (ContractTerms & ContractDetails))[]

/**
 * Takes in the names from `optional`, so a field added there gets its setting here as well.
 */
type PlainKey =
  | (typeof optional)[number]
  | 'signType'
  | 'contractType'
  | 'price'
  | 'deposit'
  | 'discount'
  | 'fileIds'
  | 'signEmpId'
  | 'customerResource'
  | 'costBearer'
  | 'initialBillMold'
  | 'initialBillMoldFirm'
  | 'isProduceRentDeposit'

/** A person's further details stand at the top, an enterprise's in its own group. */
export interface ContractFields extends Group<PlainKey>, PersonSettings, CoResidentSettings {
  /**
   * A section missing here has no setting of its own. `within` lets a hidden section outweigh the
   * settings of the fields inside it.
   */
  _mode: Partial<Record<SectionKey, SectionSetting>>
  contractMedium: MediumSettings
  /**
   * The enterprise group carries `PersonSettings` as well, because `detailSettings` reads an
   * enterprise's further details here and a person's at the top.
   */
  customerInfo: { personal: CustomerSettings; enterprise: CustomerSettings & PersonSettings }
  principalInfo: CustomerSettings
  talentInfo?: Group<'category' | 'education' | 'politicalOutlook' | 'isHaveHouse' | 'payablePrice' | 'subsidyPrice'>
  /** Its default is a `FreePosition`. */
  freeOfRent?: FieldSetting<number>
  periodDate: BeginRules
  payPattern: FieldSetting & { payPatternList: PaydayOption[] }
  depositPeriodType: PaymentSetting
  /** In yuan. */
  otherExpenses: ContractFee[]
  deliveryConfig?: DeliveryConfig
  rentalPeriodDefaultConfig?: object
  invoice?: { fields?: InvoiceSettings }
  remarkTag: Group<'contractDesc' | 'remark' | 'tag'>
}

/**
 * A framework contract shares the module for one house, so settings loaded under that mark still
 * need `frameworkFields`.
 */
export const moduleMarkOf = (modelType: number): string =>
  modelType === ContractModel.severalHouses ? 'contract.multipleRenterContractV1' : 'contract.renterContractV1'

/**
 * This object and the next two are shared by many settings, so writing to one setting in place
 * would change the others. `within` also hands this one out.
 */
const hidden = { isShow: 0 }
const required = { required: 1 }
const behindButton = { isShow: 1, isPopup: 1 }
/**
 * The place in the call becomes the order, counted from 1: `category` gets 1 and `subsidyPrice`,
 * sixth in the talent list, gets 6. Moving a key here moves its field.
 */
const ordered = <Key extends string>(...keys: Key[]) =>
  Object.fromEntries(keys.map((key, index) => [key, { order: index + 1 }])) as Group<Key>

/**
 * What holds for all three kinds unless they replace it. Every pay pattern is on offer, but only
 * `daysBefore` comes with a number, 15. The defaults of `certificateType` reach the tenant through
 * `proposedSigner`.
 */
const base: ContractFields = {
  _mode: {
    personalCertPic: behindButton,
    companyCertPic: behindButton,
    clientCertPic: behindButton,
    renterAccount: behindButton,
    companyAccount: behindButton,
    personalOtherInfo: behindButton,
    companyOtherInfo: behindButton,
    invoiceInfo: behindButton,
    remarkInfo: behindButton,
    contractFile: behindButton,
    customField: behindButton,
  },
  contractMedium: { default: 1, contractMedium_01: { checked: 1, sendFlag: 0 }, contractMedium_02: { checked: 1 } },
  customerInfo: { personal: { certificateType: { default: 1 } }, enterprise: {} },
  principalInfo: { certificateType: { default: 1 } },
  price: required,
  deposit: { ...required, default: 1 },
  predictBeginTime: hidden,
  predictEndTime: hidden,
  periodDate: {},
  payPattern: {
    payPatternList: Object.values(PayPattern).map(type => ({
      type,
      checked: 1,
      default: type === PayPattern.daysBefore ? 15 : undefined,
    })),
  },
  depositPeriodType: { depositPeriodTypeDiy: 0 },
  otherExpenses: [],
  remarkTag: {},
}

/**
 * Spreading `base` copies `_mode` only as a whole, so its sections are spread again inside;
 * without that, the new `_mode` would drop all the sections of `base`. The further details of a
 * co-resident are numbered 1 to 12 by `ordered`, and those with a default or a fixed place follow
 * from 14.
 */
const single: ContractFields = {
  ...base,
  _mode: {
    ...base._mode,
    personalTalentInfo: { ...behindButton, title: '人才补贴', isSort: 1, path: 'talentInfo' },
    togetherBasic: { ...behindButton, title: '同住人信息' },
    togetherCertPic: { title: '证件照片', isShow: 1 },
    togetherOtherInfo: { title: '同住人其他信息', isShow: 1, isSort: 1, path: 'togetherInfo' },
  },
  talentInfo: ordered('category', 'education', 'politicalOutlook', 'isHaveHouse', 'payablePrice', 'subsidyPrice'),
  togetherName: { ...required, name: '同住人姓名' },
  togetherGender: { default: 1 },
  togetherPhone: { ...required, name: '同住人电话' },
  togetherCertificateType: { default: 1 },
  checkInStartDate: { isShow: 1 },
  checkInEndDate: { isShow: 1 },
  togetherInfo: {
    ...ordered(
      'birthday',
      'nation',
      'email',
      'postalAddress',
      'educationId',
      'interest',
      'profession',
      'employer',
      'employerAddress',
      'maritalStatus',
      'maritalDate',
      'domicileAddress',
    ),
    emergencyType: { order: 14, default: 1 },
    emergencyInfo: { order: 15 },
    paymentType: { order: 16, default: 1 },
    paymentAccount: { order: 17 },
  },
}

/**
 * The framework's `_mode` replaces that of `single` instead of extending it, so none of its
 * sections stands behind a button by default. Its `signType` is required and can't be edited.
 */
const defaults: Record<ContractModel, ContractFields> = {
  [ContractModel.oneHouse]: single,
  [ContractModel.severalHouses]: { ...base, costBearer: required, contractType: { default: 1 } },
  [ContractModel.framework]: {
    ...single,
    _mode: { otherExpenses: { isShow: 1 } },
    signType: { ...required, unEditable: 1 },
    discount: hidden,
  },
}

/**
 * Hands out the shared object itself, not a copy: whoever wants to change something has to spread
 * it first, as `frameworkFields` does.
 */
export const fieldDefaults = (modelType: ContractModel): ContractFields => defaults[modelType]

/**
 * Sections for which a framework contract doesn't take over that the company has hidden them for
 * one house.
 */
const alwaysInFramework = [
  ...(['personalCertPic', 'companyCertPic', 'clientCertPic', 'contractFile'] as const),
  ...(['renterAccount', 'companyAccount', 'personalOtherInfo', 'companyOtherInfo'] as const),
]
/**
 * Settings taken from the framework's own defaults, whatever the company has set for one house.
 */
const ownOfFramework = [
  ...(['signType', 'discount', 'deposit', 'isProduceRentDeposit'] as const),
  ...(['otherExpenses', 'rentalPeriodDefaultConfig'] as const),
]
/**
 * What an enterprise keeps of its own group in a framework contract; its other settings are those
 * at the top.
 */
const ownOfEnterprise = [
  ...(['certificateType', 'certificateNo', 'legalPersonName', 'customerLableList', 'paymentType'] as const),
  ...(['businessLicensePng', 'otherPng'] as const),
]

/** What a company has set for contracts about one house, as far as it holds for a framework contract. */
export function frameworkFields(fields: ContractFields): ContractFields {
  const { _mode, customerInfo } = fields
  // Here `hidden` is a list of section keys and shadows the setting of that name above.
  const hidden = alwaysInFramework.filter(key => !isShown(_mode[key]))
  // Undefined has to be laid over `_mode`, since leaving a key out would keep the setting that
  // hides it. If `contractFile` came with `isShow` 0, it now has no setting; sections that are
  // shown keep theirs.
  const sections: ContractFields['_mode'] = { ..._mode, ...Object.fromEntries(hidden.map(key => [key, undefined])) }
  const isSort = _mode.personalOtherInfo?.isSort
  // Later spreads win, so the order matters: company settings first, then the framework's own,
  // then the rebuilt groups. In `enterprise` all of `fields` comes first and the enterprise's own
  // picks last, which lets `detailSettings` find a person's further details there but still the
  // enterprise's `paymentType`. The input isn't changed.
  return {
    ...fields,
    ...pick(defaults[ContractModel.framework], ownOfFramework),
    // The further details of an enterprise are asked for as those of a person, and in their order.
    _mode: { ...sections, companyOtherInfo: { ...sections.companyOtherInfo, isSort } },
    customerInfo: { ...customerInfo, enterprise: { ...fields, ...pick(customerInfo.enterprise, ownOfEnterprise) } },
  }
}

/** Nothing in a hidden section is shown. */
const within = <Setting>(section: SectionSetting | undefined, setting: Setting) => (isShown(section) ? setting : hidden)

/** What tenants' and owners' contracts have beside their terms. */
export const optionalParts = ({
  _mode,
  remarkTag,
  fileIds,
}: Pick<ContractFields, '_mode' | 'remarkTag' | 'fileIds'>) => ({
  addExplanation: within(_mode.remarkInfo, remarkTag.contractDesc),
  internalComment: within(_mode.remarkInfo, remarkTag.remark),
  lableList: within(_mode.remarkInfo, remarkTag.tag),
  files: within(_mode.contractFile, fileIds),
})

/** A new contract starts with what these settings preset, and takes nothing along unseen of what they hide. */
export const optionalFields = (fields: ContractFields) => ({ ...pick(fields, optional), ...optionalParts(fields) })

/**
 * Looks only at keys that are present, so a field has to be named in `settings` to be reported.
 * With the defaults for one house, `predictBeginTime` and `predictEndTime` are among the result,
 * both having `isShow` 0.
 */
export const hiddenIn = <Field extends string>(settings: Partial<Record<Field, FieldSetting>>): Field[] =>
  (Object.keys(settings) as Field[]).filter(field => !isShown(settings[field]))

/** The texts among them that the company can preset. */
export const presetTexts = ['contractNo', 'transactionChannel', 'addExplanation', 'internalComment'] as const
