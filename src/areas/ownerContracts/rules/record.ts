import { FreePosition, Scattered } from '@/areas/billPlan/codes'
import { CertificateKind, CustomerType, Sex } from '@/areas/people/codes'
import { ContractMedium, QuitSync, SigningKind } from '@/areas/tenantContracts/codes'
import { rentTermsText } from '@/areas/billPlan/rules/payment'
import { NO_RENT_FREE } from '@/areas/tenantContracts/rules/term'
import { validateCertificateNo } from '@/core/certificate'
import { copyOf } from '@/core/copy'
import { isOneOf } from '@/core/menu'
import { formatMoney, formatRent } from '@/core/money'
import type { CoveredPlace, OwnerDetails, OwnerQuitState, OwnerSigner, OwnerTerms } from '../api/record'
import { HouseScope, OwnerMode, PlaceScope } from '../codes'

/** Every field is named, so that `ownerDetailsIn` knows them. */
export const usualOwnerDetails = (): OwnerDetails => ({
  ...NO_RENT_FREE,
  signType: SigningKind.fresh,
  contractNo: undefined,
  contractPid: undefined,
  houseScopeType: HouseScope.oneHouse,
  fullAddress: '',
  buildingFloorRoomList: [],
  deptId: '',
  maintainerId: '',
  signTime: '',
  deliveryTime: undefined,
  rentalTypeList: [],
  contractMedium: ContractMedium.paper,
  templateId: undefined,
  certPlatform: undefined,
  sendFlg: 0,
  isProxy: 0,
  freePeriodPosition: FreePosition.inside,
  payPattern: undefined,
  payPatternValue: undefined,
  zeroRentPeriod: Scattered.none,
  scatteredInfoBefore: undefined,
  scatteredInfoAfter: undefined,
  stagedList: [],
  otherExpenses: [],
  isProduceRentDeposit: 1,
  predictRent: undefined,
  isWholeAllocation: 0,
  wholeAllocationPercent: undefined,
  costAllocation: [],
  handlingFeeBearType: 1,
  ownerContractAllocationConfig: undefined,
  addExplanation: undefined,
  internalComment: undefined,
  lableList: [],
  customFieldConfigList: [],
  fileIds: [],
})

/** A copy of the details that a form, a request or a view holds among its other fields. */
export const ownerDetailsIn = (source: Partial<Record<keyof OwnerDetails, unknown>>): OwnerDetails =>
  copyOf(
    Object.fromEntries(
      Object.entries(usualOwnerDetails()).map(([key, usual]) => [key, source[key as keyof OwnerDetails] ?? usual]),
    ),
  ) as unknown as OwnerDetails

export const emptyOwner = (): OwnerSigner => ({
  customerType: CustomerType.person,
  name: '',
  phone: '',
  gender: Sex.male,
  certificateType: CertificateKind.identityCard,
  certificateNo: '',
})

export const isCompany = ({ customerType }: Partial<OwnerSigner>) => customerType === CustomerType.enterprise

/** Whom to turn to, as a text that tells the contract from others. */
export const ownerLabel = (owner: OwnerSigner): string =>
  (isCompany(owner) ? [owner.managerName, owner.managerPhone] : [owner.name, owner.phone]).filter(Boolean).join('-')

export const ownerCertificateProblem = (owner: OwnerSigner): string =>
  validateCertificateNo(owner.certificateNo, owner.certificateType) ||
  validateCertificateNo(owner.principalIdNo, owner.principalIdType) ||
  validateCertificateNo(owner.payeeIdNo, owner.payeeIdType)

export function ownerRentText(
  terms: Pick<OwnerTerms, 'contractMode' | 'price' | 'deposit' | 'depositMonth' | 'periodMonth'> &
    Pick<OwnerDetails, 'stagedList'>,
): string {
  if (terms.contractMode === OwnerMode.sharedRent) return '轻托管，按约定分账'
  const { price, deposit = 0, stagedList } = terms
  const prices = stagedList.length ? stagedList.map(stage => stage.price) : [price ?? 0]
  const [lowest, highest] = [Math.min(...prices), Math.max(...prices)]
  const from = lowest < highest ? `${formatMoney(lowest, { plain: true })}～` : ''
  return [from + formatRent(highest), rentTermsText({ ...terms, deposit })].filter(Boolean).join(' · ')
}

/** What is covered of a building: "整栋", "3层，5层，301、502". */
export const coverageText = ({ contractScopeType, floorList, doorplateList }: CoveredPlace): string =>
  contractScopeType === PlaceScope.building
    ? '整栋'
    : [...floorList.map(floor => `${floor}层`), doorplateList.join('、')].filter(Boolean).join('，')

/** How the owner's confirmation of the quit stands; nothing where none was asked for. */
export function quitTip({ breakIsSyncTenant, breakIsSign, breakTemplateId }: OwnerQuitState) {
  const isAsked = isOneOf(breakIsSyncTenant, QuitSync.awaited, QuitSync.stillAwaited)
  if (breakIsSyncTenant === QuitSync.given || (isAsked && breakIsSign))
    return { desc: breakTemplateId ? '业主已签字' : '业主已确认' }
  if (!isAsked) return undefined
  return {
    desc: breakTemplateId ? '需业主确认退租信息（含退租协议签署）' : '需业主确认退租信息（不含退租协议签署）',
    subDesc: '待业主确认',
  }
}
