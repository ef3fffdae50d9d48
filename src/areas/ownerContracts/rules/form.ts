import { flag } from '@/core/number'
import { PAID_AT_ONCE, Scattered, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { addDays, endOfLength, endOfWholeMonths, lengthOf, ownEnd, type Length } from '@/areas/billPlan/rules/dates'
import { depositAfter } from '@/areas/billPlan/rules/deposit'
import { scatteredToWire } from '@/areas/billPlan/rules/scattered'
import { rentBeside, type FreeTime } from '@/areas/billPlan/rules/stages'
import type { PropertyDelivery } from '@/areas/handover/api'
import { isRecurring } from '@/areas/fees/codes'
import { toMoveInForm } from '@/areas/handover/rules/record'
import type { ChosenBuilding } from '@/areas/houses/api/floors'
import type { Property } from '@/areas/houses/rules/records'
import type { Sex } from '@/areas/people/codes'
import { ContractMedium, ResetType, SigningKind } from '@/areas/tenantContracts/codes'
import { customValuesOf, customValuesToWire, type CustomValues } from '@/areas/contracts/rules/customFields'
import { hiddenIn, optionalParts } from '@/areas/tenantContracts/rules/fields'
import { NO_RENT_FREE } from '@/areas/tenantContracts/rules/term'
import type { CustomFieldConfig } from '@/core/api/configuration'
import type { FileRecord } from '@/core/api/files'
import { pick, update } from '@/core/copy'
import { formatDate } from '@/core/date'
import type { OwnerPayload } from '../api/drafting'
import type { OwnerDetails, OwnerTerms, OwnerView } from '../api/record'
import type { SplitConfig } from '../api/split'
import { HouseScope, OwnerMode, ResetModel } from '../codes'
import type { OwnerFormQuery } from '../screens'
import type { OwnerFields } from './fields'
import { ownerOnRecord, ownerToWire, profileFields, signerFields, type OwnerDraft } from './owner'
import { emptyOwner, isCompany, ownerDetailsIn, usualOwnerDetails } from './record'
import { followEnds, followTerm, keepFirstPeriod, newSplit, splitFromView } from './split'
import type { OwnerVariant } from './variant'

/** What a contract says of the house's certificate. What the tax office asks of it stays the house's own. */
const propertyFields = [
  ...(['propertyType', 'propertyNo', 'propertyAddress', 'propertyBuildingNo', 'propertyUnit'] as const),
  ...(['propertyDoorplate', 'propertyOwnerList', 'propertyPicList'] as const),
]

export interface OwnerForm extends OwnerTerms, OwnerDetails {
  ownerContractAllocationConfig: SplitConfig
  owner: OwnerDraft
  deptName: string
  maintainerName: string
  signEmpName: string
  files: FileRecord[]
  customValues: CustomValues
  handover?: PropertyDelivery
  /** Of the one house that it covers, with the photos that the house had. */
  property?: { info: Property; originIds: string[] }
}

/** Somebody who wants to let their house. */
export interface OwnerLead {
  id: string
  name: string
  originPhone: string
  gender?: Sex
  deptId?: string
  deptName?: string
  leasePeriod?: number
}

export const yearsWished = ({ leasePeriod }: OwnerLead): number | undefined =>
  leasePeriod && ([1, 3, 6][leasePeriod - 1] ?? 12)

export const blankForm = (today: string): OwnerForm => ({
  ...usualOwnerDetails(),
  contractMode: OwnerMode.fixedRent,
  houseId: '',
  housePid: '',
  beginTime: '',
  endTime: '',
  price: undefined,
  deposit: undefined,
  depositMonth: 1,
  periodMonth: 3,
  signEmpId: '',
  signTime: today,
  ownerContractAllocationConfig: newSplit(),
  owner: ownerOnRecord(emptyOwner()),
  deptName: '',
  maintainerName: '',
  signEmpName: '',
  files: [],
  customValues: {},
  handover: undefined,
  property: undefined,
})

export const NO_HOUSE = { houseId: '', housePid: '', fullAddress: '' }

/** The form has them as the record does, and sends them so. */
const plainFields = [
  ...(['contractMode', 'houseId', 'housePid'] as const),
  ...(['signEmpId', 'signEmpName', 'deptName', 'maintainerName'] as const),
]

export function formFromView({ ownerContractViewDTO: contract, contractSigner }: OwnerView): OwnerForm {
  return {
    ...ownerDetailsIn(contract),
    ...pick(contract, [...plainFields, 'deposit', 'depositMonth', 'periodMonth']),
    price: isShared(contract) ? undefined : contract.price,
    // The rooms of a project say where it is. What the record calls them would outlive the choice of others.
    ...(contract.houseScopeType === HouseScope.project && NO_HOUSE),
    beginTime: formatDate(contract.beginTime),
    endTime: formatDate(contract.endTime),
    signTime: formatDate(contract.signTime),
    ownerContractAllocationConfig: splitFromView(contract.ownerContractAllocationConfig) ?? newSplit(),
    owner: ownerOnRecord(contractSigner, contract.isProxy, contractSigner.fileDTOList),
    files: contract.fileDTOList,
    customValues: customValuesOf(contract.customFieldConfigList),
  }
}

export const EVEN_RENT = {
  zeroRentPeriod: Scattered.none,
  scatteredInfoBefore: undefined,
  scatteredInfoAfter: undefined,
}

/** The same house and owner, for as long again, at the last rent or share. What was settled once isn't settled again. */
export function renewalOf(view: OwnerView, today: string): OwnerForm {
  const before = formFromView(view)
  const beginTime = addDays(before.endTime, 1)
  const endTime = endOfLength(beginTime, lengthOf(before.beginTime, ownEnd(before)))
  const price = before.stagedList.at(-1)?.price ?? before.price
  const firstRent = before.stagedList[0]?.price ?? before.price
  const split = before.ownerContractAllocationConfig
  const allocationDetailList = split.allocationDetailList.slice(-1)
  update(split, { isApartmentFirst: 0, apartmentDetail: {}, allocationDetailList })
  keepFirstPeriod(split, { beginTime, endTime })
  return {
    ...before,
    ...NO_RENT_FREE,
    ...EVEN_RENT,
    ...{ beginTime, endTime, price },
    deposit: price === undefined ? before.deposit : depositAfter(before, firstRent, price),
    stagedList: [],
    // Days that a fee may have are those of the former term.
    otherExpenses: before.otherExpenses
      .filter(isRecurring)
      .map(fee => ({ ...fee, beginTime: undefined, endTime: undefined })),
    contractNo: undefined,
    contractPid: view.ownerContractViewDTO.id,
    signType: SigningKind.renewal,
    signTime: today,
    deliveryTime: beginTime,
    files: [],
  }
}

/** A contract that was made elsewhere may count its rent-free time in years too. */
export const freeTimeIn = ({ freeYear, freeMonth, freeDays }: OwnerForm): FreeTime => ({
  freeMonth: 12 * freeYear + freeMonth,
  freeDays,
})

export const wholeYears = ({ year, month, day }: Length): number | undefined =>
  year && !month && !day ? year : undefined

/** Another term has no rent-free time. The shares follow it, and the house is handed over on its first day. */
export function setTerm(form: OwnerForm, beginTime: string, endTime: string): void {
  if (beginTime !== form.beginTime) form.deliveryTime = beginTime
  // A rent-free time that has lengthened the term has left them alone.
  const before = { beginTime: form.beginTime, endTime: ownEnd(form) }
  followEnds(form.ownerContractAllocationConfig, before, { beginTime, endTime })
  update(form, NO_RENT_FREE, { beginTime, endTime: endTime < beginTime ? '' : endTime })
  followTerm(form.ownerContractAllocationConfig, form)
}

export const endAfterYears = (begin: string, years: number) => endOfWholeMonths(begin, 12 * years)

export const isShared = ({ contractMode }: Pick<OwnerTerms, 'contractMode'>) => contractMode === OwnerMode.sharedRent

/** The one house that the contract covers; empty for several, and for a typed address. */
export function onlyHouseOf({ houseScopeType, houseId, housePid, buildingFloorRoomList }: OwnerForm): string {
  if (houseScopeType === HouseScope.oneHouse) return housePid || houseId
  const rooms = buildingFloorRoomList.flatMap(({ floorList }) => floorList.flatMap(({ roomList }) => roomList))
  return rooms.length === 1 ? rooms[0]!.id : ''
}

/** Nothing is paid out by the contract itself where the income is shared and there is neither deposit nor fee. */
export const makesBills = (form: OwnerForm): boolean =>
  !isShared(form) || Boolean(form.deposit) || form.otherExpenses.length > 0

/** The deposit is billed also where the company leaves rents unbilled. */
const NO_FIXED_RENT = {
  ...NO_RENT_FREE,
  ...EVEN_RENT,
  ...{ scatteredInfoBefore: scatteredToWire(), scatteredInfoAfter: scatteredToWire() },
  price: undefined,
  depositMonth: AMOUNT_OF_ITS_OWN,
  periodMonth: PAID_AT_ONCE,
  stagedList: [],
  isProduceRentDeposit: flag(true),
}

const NO_SPLIT = {
  predictRent: undefined,
  ownerContractAllocationConfig: undefined,
  isWholeAllocation: flag(false),
  wholeAllocationPercent: null,
  costAllocation: [],
}

/** Each floor also says whether its building is taken whole. */
export const roomsToWire = (chosen: readonly ChosenBuilding[]): ChosenBuilding[] =>
  chosen.map(building => ({
    ...building,
    floorList: building.floorList.map(floor => ({ ...floor, buildingIsAll: building.isAll })),
  }))

type Links = Pick<OwnerPayload, 'id' | 'contractId' | 'isReset' | 'resetModel' | 'bizId' | 'bizType'>

/** What a save says of where the contract comes from. */
export function linksOf({ id, contractResetStatus, resetType }: OwnerFormQuery, lead?: OwnerLead): Links {
  if (!contractResetStatus) return { isReset: 0, ...(lead && { bizId: lead.id, bizType: 1 }) }
  const isSignedAnew = Number(resetType) === ResetType.signAnew
  return { isReset: 1, id, contractId: id, resetModel: isSignedAnew ? ResetModel.signAnew : ResetModel.keepDocument }
}

/** The form as requests carry it, without what the department hides. A contract that is made anew keeps what it has. */
export function toPayload(
  given: OwnerForm,
  fields: OwnerFields,
  customFields: readonly CustomFieldConfig[],
  { isMadeAnew = false }: OwnerVariant,
): Omit<OwnerPayload, keyof Links> {
  const hidden = isMadeAnew ? [] : hiddenIn({ ...optionalParts(fields), predictRent: fields.predictRent })
  const form = { ...given, ...pick(blankForm(''), hidden) }
  const { price, owner, handover, property } = form
  const signer = ownerToWire(owner)
  const keptIds = property?.info.propertyPicList.map(file => file.id) ?? []
  return {
    ...ownerDetailsIn(form),
    ...pick(form, [...plainFields, 'beginTime', 'endTime', 'depositMonth', 'periodMonth']),
    price: rentBeside(form.stagedList, price),
    deposit: form.deposit ?? 0,
    ...pick(signer, profileFields),
    airAllocationHandlingFeeBearType: form.ownerContractAllocationConfig.airAllocationHandlingFeeBearType,
    buildingFloorRoomList: roomsToWire(form.buildingFloorRoomList),
    stagedList: form.stagedList.map(stage => ({ ...stage, exemptMoney: stage.exemptMoney ?? 0 })),
    scatteredInfoBefore: scatteredToWire(form.scatteredInfoBefore, price),
    scatteredInfoAfter: scatteredToWire(form.scatteredInfoAfter, price),
    ...(form.isWholeAllocation ? { costAllocation: [] } : { wholeAllocationPercent: null }),
    ...(isShared(form) ? { ...NO_FIXED_RENT, predictRent: form.predictRent ?? 0 } : NO_SPLIT),
    sendFlg: form.contractMedium === ContractMedium.paper ? form.sendFlg : 0,
    isProxy: isCompany(owner) ? 0 : owner.isProxy,
    contractSignerForm: pick(signer, signerFields),
    fileIds: form.files.map(file => file.id),
    customFieldConfigList: customValuesToWire(
      form.customValues,
      customFields,
      isMadeAnew ? form.customFieldConfigList : undefined,
    ),
    propertyDelivery:
      handover && form.houseScopeType === HouseScope.oneHouse && form.houseId
        ? toMoveInForm(handover, { isOwn: isMadeAnew })
        : undefined,
    housePropertyInfo: property && {
      ...pick(property.info, propertyFields),
      rmPropertyPicIdList: property.originIds.filter(id => !keptIds.includes(id)),
    },
  }
}
