import { hasNumber } from '@/areas/billPlan/rules/payday'
import { scatteredToWire } from '@/areas/billPlan/rules/scattered'
import { rentBeside } from '@/areas/billPlan/rules/stages'
import type { PropertyDelivery } from '@/areas/handover/api'
import { toMoveInForm } from '@/areas/handover/rules/record'
import { CustomerType } from '@/areas/people/codes'
import { withoutCard } from '@/areas/people/rules/payee'
import { photoFiles, photoIds, photoSchemes, photosFromFiles, type IdentityPhotos } from '@/areas/people/rules/photos'
import type { CustomFieldConfig } from '@/core/api/configuration'
import type { FileRecord } from '@/core/api/files'
import { normalizeCertificateNo } from '@/core/certificate'
import { copyOf, pick, withEmptied } from '@/core/copy'
import { formatDate } from '@/core/date'
import type { Fen } from '@/core/money'
import { getOptionLabel } from '@/core/options'
import type { ContractPayload } from '../api/drafting'
import type { SignerEdit } from '../api/edits'
import type {
  Companion,
  ContractDetails,
  ContractHouse,
  ContractRecord,
  ContractTerms,
  ContractView,
  InvoiceInfo,
  Signer,
  SignerRecord,
} from '../api/record'
import { ContractMedium, ContractModel, ContractType } from '../codes'
import { hasMovedOut } from './detail'
import { customValuesOf, customValuesToWire, type CustomValues } from '@/areas/contracts/rules/customFields'
import { hiddenIn, optionalFields, type ContractFields } from './fields'
import { frameworkText, sentBearing, withPayday } from './framework'
import { nobody, withinTerm } from './people'
import { PeriodMode, sidesOf } from '@/areas/billPlan/rules/periods'
import { detailsIn, emptySigner, usualDetails } from './record'
import { rentBeforeDiscount } from './rent'
import { resolveEchoRentalPeriodMode, type RentalPeriodMode } from '@/areas/billPlan/rules/rentalPeriod'

// A contract on its way into the form and out of it.

export interface SignerForm extends Signer {
  photos: IdentityPhotos
  principalPhotos: IdentityPhotos
  invoiceInfo?: InvoiceInfo
}

export interface ContractForm
  extends Omit<ContractTerms, 'price' | 'deposit' | 'houseId' | 'housePid' | 'houseIdList'>, ContractDetails {
  price?: Fen
  deposit?: Fen
  houses: ContractHouse[]
  signer: SignerForm
  rentalPeriodMode: RentalPeriodMode
  files: FileRecord[]
  customValues: CustomValues
  delivery?: PropertyDelivery
  /** The reservation that it takes up. */
  bookId?: string
  extendHouseCheckInList?: ContractPayload['extendHouseCheckInList']
  // The names that go with its ids.
  deptName: string
  maintainerName: string
  signEmpName: string
  assistEmpName?: string
  frameworkAddress?: string
}

export const emptyForm = (today: string): ContractForm => ({
  ...usualDetails(),
  modelType: ContractModel.oneHouse,
  contractType: ContractType.closed,
  contractNo: '',
  beginTime: '',
  endTime: '',
  signTime: today,
  depositMonth: 1,
  periodMonth: 1,
  payPatternValue: undefined,
  signEmpId: '',
  houses: [],
  signer: { ...emptySigner(), photos: {}, principalPhotos: {} },
  rentalPeriodMode: PeriodMode.even,
  files: [],
  customValues: {},
  deptName: '',
  maintainerName: '',
  signEmpName: '',
})

export const housesText = ({
  houses: [first, ...others],
  fullAddress,
}: Pick<ContractForm, 'houses' | 'fullAddress'>): string =>
  !first ? fullAddress : first.fullAddress + (others.length ? `等${others.length + 1}套` : '')

export const photoSchemeOf = ({ customerType }: Pick<Signer, 'customerType'>) =>
  customerType === CustomerType.enterprise ? photoSchemes.enterprise : photoSchemes.person

export function fromView(view: ContractView): ContractForm {
  const { renterContractViewDTO: record, contractSigner, renterContractViewDTOList: houses } = copyOf(view)
  const {
    id: _id,
    contractId: _contractId,
    houseId: _houseId,
    customerResourceName: _source,
    interestIdList: _hobbies,
    fileDTOList,
    ...signer
  } = contractSigner
  const { modelType, contractType, contractNo, price, deposit, depositMonth, periodMonth } = record
  const { signEmpId, signEmpName, deptName, maintainerName, assistEmpName, frameworkContract } = record
  return {
    ...detailsIn(record),
    ...{ modelType, contractType, contractNo, price, deposit, depositMonth, periodMonth },
    ...{ signEmpId, signEmpName, deptName, maintainerName, assistEmpName, houses },
    primevalPrice: rentBeforeDiscount(record),
    fullAddress: modelType === ContractModel.oneHouse && !houses.length ? record.fullAddress : '',
    beginTime: formatDate(record.beginTime),
    endTime: formatDate(record.endTime),
    signTime: formatDate(record.signTime),
    predictBeginTime: formatDate(record.predictBeginTime) || undefined,
    predictEndTime: formatDate(record.predictEndTime) || undefined,
    frameworkAddress: frameworkContract && frameworkText(frameworkContract),
    rentalPeriodMode: resolveEchoRentalPeriodMode(record).mode,
    files: record.fileDTOList,
    customValues: customValuesOf(record.customFieldConfigList),
    signer: {
      ...signer,
      educationId: signer.educationId || signer.talentEducationId,
      // Those who have moved out stay on record as they are.
      togetherList: signer.togetherList.filter(person => !hasMovedOut(person)),
      photos: photosFromFiles(fileDTOList, photoSchemeOf(signer)),
      principalPhotos: photosFromFiles(fileDTOList, photoSchemes.principal),
    },
  }
}

export const companionToWire = ({
  fileDTOList,
  interestIdList: _hobbies,
  checkInStatus: _status,
  ...person
}: Companion): Companion => ({
  ...person,
  ...withoutCard(person),
  profession: (person.profession ?? '') === '' ? undefined : Number(person.profession),
  professionName: getOptionLabel('professionData', person.profession) || person.professionName,
  certificateNo: normalizeCertificateNo(person.certificateNo, person.certificationType),
  fileIds: fileDTOList?.map(({ id }) => id) ?? person.fileIds,
})

function signerToWire(
  { photos, principalPhotos, invoiceInfo: _invoices, ...signer }: SignerForm,
  modelType: ContractModel,
): Signer {
  const isEnterprise = signer.customerType === CustomerType.enterprise
  const maySubsidise = !isEnterprise && modelType === ContractModel.oneHouse
  const isTalent = maySubsidise && Boolean(signer.talentCategory || signer.subsidyPrice)
  return {
    ...signer,
    ...withoutCard(signer),
    // What was filled in before the tenant or the contract became one of another kind is out of sight.
    ...(!maySubsidise && { talentCategory: undefined, subsidyPrice: undefined }),
    ...(isEnterprise
      ? {
          phone: '',
          principalIdNo: normalizeCertificateNo(signer.principalIdNo, signer.principalIdType),
        }
      : {
          legalPersonName: undefined,
          managerName: '',
          managerPhone: '',
          principalGender: undefined,
          principalIdType: undefined,
          principalIdNo: undefined,
        }),
    certificateNo: normalizeCertificateNo(signer.certificateNo, signer.certificateType),
    payablePrice: isTalent ? signer.payablePrice : undefined,
    talentEducationId: signer.educationId,
    isSelectTalent: Number(isTalent),
    togetherList: signer.togetherList.map(companionToWire),
    managerList: isEnterprise ? signer.managerList.map(companionToWire) : [],
    fileIds: [
      ...photoIds(photos, photoSchemeOf(signer)),
      ...(isEnterprise ? photoIds(principalPhotos, photoSchemes.principal) : []),
    ],
  }
}

/** What an edit of the tenant leaves as it is, and what it sends for one kind of tenant alone. */
const apart: readonly (keyof SignerForm)[] = [
  ...(['customerType', 'isSelectTalent', 'togetherList', 'managerList', 'invoiceInfo'] as const),
  ...(['fileIds', 'photos', 'principalPhotos', 'managerName', 'managerPhone'] as const),
  ...(['talentCategory', 'talentEducationId', 'payablePrice', 'subsidyPrice'] as const),
]
const personFields = () => (Object.keys(nobody()) as (keyof SignerForm)[]).filter(field => !apart.includes(field))

/** Corrected data of the signer of a contract that exists, as `stored` has it. */
export function toSignerEdit(form: SignerForm, stored: SignerRecord): SignerEdit {
  const { id, fileDTOList } = stored
  const isEnterprise = form.customerType === CustomerType.enterprise
  const schemes = [photoSchemeOf(form), ...(isEnterprise ? [photoSchemes.principal] : [])]
  const picVideoList = [form.photos, form.principalPhotos].flatMap((photos, index) =>
    schemes[index] ? photoFiles(photos, schemes[index]) : [],
  )
  const before = schemes.flatMap(scheme => photoIds(photosFromFiles(fileDTOList, scheme), scheme))
  return {
    ...withEmptied(pick(form, personFields()), stored),
    ...withoutCard(form),
    ...(isEnterprise
      ? pick(form, ['managerName', 'managerPhone'])
      : {
          talentCategory: form.talentCategory,
          talentEducationId: form.educationId === stored.educationId ? stored.talentEducationId : form.educationId,
          payablePrice: form.payablePrice ?? null,
          subsidyPrice: form.subsidyPrice ?? null,
        }),
    certificateNo: normalizeCertificateNo(form.certificateNo, form.certificateType),
    principalIdNo: normalizeCertificateNo(form.principalIdNo, form.principalIdType),
    id,
    picVideoList,
    rmPicVideoIdList: before.filter(fileId => !picVideoList.some(file => file.id === fileId)),
  }
}

/** The form as requests carry it, without what the department hides. A contract that is made anew, `stored`, keeps what it has. */
export function toPayload(
  given: ContractForm,
  fields: ContractFields,
  customFields: readonly CustomFieldConfig[],
  stored?: ContractRecord,
): ContractPayload {
  const kept = stored && { ...stored, files: stored.fileDTOList }
  const hidden = hiddenIn(optionalFields(fields)).filter(field => !kept?.[field])
  const form = { ...copyOf(given), ...pick(emptyForm(''), hidden) }
  const { modelType, contractType, contractNo, beginTime, endTime, depositMonth, periodMonth, signEmpId, houses } = form
  const isPaper = form.contractMedium === ContractMedium.paper
  const only = modelType === ContractModel.oneHouse ? houses[0] : undefined
  const sides = sidesOf(form.zeroRentPeriod)
  // Without a discount, the record has the houses' price there, and keeps it.
  const held = { ...stored, ...(!stored?.discount && { primevalPrice: undefined }) }
  const details = {
    ...detailsIn(form),
    templateId: isPaper ? undefined : form.templateId,
    certPlatform: isPaper ? undefined : form.certPlatform,
    primevalPrice: form.discount ? form.primevalPrice : undefined,
    scatteredInfoBefore: scatteredToWire(sides.includes('before') ? form.scatteredInfoBefore : undefined, form.price),
    scatteredInfoAfter: scatteredToWire(sides.includes('after') ? form.scatteredInfoAfter : undefined, form.price),
  }
  const isFramework = modelType === ContractModel.framework
  const bearing = isFramework ? withPayday(sentBearing(form), fields.payPattern.payPatternList) : sentBearing(form)
  return {
    ...withEmptied(details, held),
    ...{ modelType, contractType, contractNo, beginTime, endTime, depositMonth, periodMonth, signEmpId },
    houseId: only?.houseId ?? '',
    housePid: only?.housePid ?? '',
    houseIdList: houses.map(({ houseId }) => houseId),
    fullAddress: only?.fullAddress ?? (houses.length ? '' : form.fullAddress),
    price: rentBeside(form.customizeInfoList, form.price) ?? 0,
    deposit: form.deposit ?? 0,
    sendFlg: isPaper ? form.sendFlg : 0,
    // Staff fill in no other rent day of a framework contract than that of those who move in under it.
    ...(isFramework && !hasNumber(form) && pick(bearing, ['payPattern', 'payPatternValue'])),
    // A framework contract names its lists also where they are empty.
    contractFeeBearerDetail: { ...(isFramework && { checkInOtherFeeList: [], checkInDiscountList: [] }), ...bearing },
    stagedList: form.customizeInfoList,
    fileIds: form.files.map(({ id }) => id),
    customFieldConfigList: customValuesToWire(form.customValues, customFields, stored?.customFieldConfigList).map(
      (field, index) => ({ ...field, required: customFields[index]?.required }),
    ),
    contractSignerForm: signerToWire(
      { ...form.signer, togetherList: form.signer.togetherList.map(person => withinTerm(person, form)) },
      modelType,
    ),
    propertyDelivery: only && form.delivery && toMoveInForm(form.delivery, { isOwn: Boolean(stored) }),
    extendHouseCheckInList: form.extendHouseCheckInList,
    bookIdList: form.bookId ? [form.bookId] : [],
    isReset: 0,
  }
}
