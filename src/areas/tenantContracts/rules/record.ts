import { FreePosition, PayPattern, Scattered } from '@/areas/billPlan/codes'
import { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import type { ContractDetails, Signer } from '../api/record'
import { ContractMedium, SigningKind } from '../codes'
import { DynamicPricing } from './rent'

/** What a contract says before anybody has said anything else. Every field is named, so that the keys list them all. */
export const usualDetails = (): { [Key in keyof Required<ContractDetails>]: ContractDetails[Key] } => ({
  signType: SigningKind.fresh,
  contractPid: undefined,
  frameworkId: undefined,
  fullAddress: '',
  openSignType: undefined,
  signArea: undefined,
  signRooms: undefined,
  deptId: '',
  maintainerId: '',
  assistEmpId: undefined,
  signTime: '',
  transactionChannel: undefined,
  contractMedium: ContractMedium.paper,
  templateId: undefined,
  certPlatform: undefined,
  sendFlg: 0,
  predictBeginTime: undefined,
  predictEndTime: undefined,
  freeYear: 0,
  freeMonth: 0,
  freeDays: 0,
  freePeriodPosition: FreePosition.inside,
  payPattern: PayPattern.daysBefore,
  payPatternValue: 0,
  downPaymentBillDate: undefined,
  zeroRentPeriod: Scattered.none,
  scatteredInfoBefore: undefined,
  scatteredInfoAfter: undefined,
  customizeInfoList: [],
  otherExpenses: [],
  discount: undefined,
  discountType: undefined,
  leaseDiscountSchemeId: undefined,
  primevalPrice: undefined,
  isPreferential: 0,
  originalPrice: undefined,
  isDynamicPricing: DynamicPricing.off,
  isProduceRentDeposit: 1,
  isUseBook: 1,
  isRevertSign: undefined,
  isAllowApplyInvoice: 0,
  isTmallTrade: 0,
  feeBearer: undefined,
  contractFeeBearerDetail: {},
  invoiceInfo: {},
  addExplanation: undefined,
  internalComment: undefined,
  lableList: [],
  customFieldConfigList: [],
  fileIds: [],
})

/** The details among the fields of a form, a request or a view. */
export function detailsIn(record: { [Key in keyof ContractDetails]?: unknown }): ContractDetails {
  const entries = Object.entries(usualDetails()).map(([key, usual]) => [
    key,
    record[key as keyof ContractDetails] ?? usual,
  ])
  return Object.fromEntries(entries)
}

export const emptySigner = (): Signer => ({
  customerType: CustomerType.person,
  name: '',
  phone: '',
  gender: Sex.male,
  certificateType: CertificateKind.identityCard,
  certificateNo: '',
  customerLableList: [],
  togetherList: [],
  managerList: [],
})

/** The number to call: an enterprise's is its principal's. */
export const contactPhone = (signer: Partial<Pick<Signer, 'customerType' | 'phone' | 'managerPhone'>>): string =>
  (signer.customerType === CustomerType.enterprise ? signer.managerPhone : signer.phone) ?? ''
