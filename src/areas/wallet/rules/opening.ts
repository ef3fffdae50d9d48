/*
 * Carries a wallet opening from the blank form through its per-platform checks to the request, and
 * back into a form when it was rejected. `toOpening` and `toResubmission` share `headOf` and
 * `toMerchant`, so a change to either helper alters both requests. `openingPhotos` is the one
 * scheme for sending photos and for restoring them in `fromRejected`. The last functions serve
 * wallets already applied for: one reads the platform's progress, the other gathers the pictures.
 */
import { flag } from '@/core/number'
import type { FormRules } from '@/components/form/useForm'
import type { FileRecord } from '@/core/api/files'
import { isValidPhone } from '@/core/phone'
import { photoIds, photosFromFiles, type IdentityPhotos, type PhotoScheme } from '@/areas/people/rules/photos'
import type { WalletDetail } from '../api/accounts'
import type { OpeningProgress, WalletOpening, YeepayOpening } from '../api/opening'
import { Grant, HolderType, OpeningCheck, openingFiles, Platform, VerifyMode, WalletStatus } from '../codes'

export const openingPhotos: PhotoScheme = {
  bizType: openingFiles.bizType,
  slots: { front: openingFiles.portrait, back: openingFiles.emblem },
  isCompressed: true,
}

export const emptyOpening = (platform: number) => ({
  platform,
  ownerId: '',
  name: '',
  phone: '',
  idCardNo: '',
  photos: {} as IdentityPhotos,
  /** The city and its district. */
  place: [] as readonly { id: string; name: string }[],
  address: '',
  bankAccountType: 1,
  bankCardNo: '',
  bankName: '',
  bankCode: '',
  email: '',
  merchantNo: '',
})
export type OpeningForm = ReturnType<typeof emptyOpening>
type Rules = FormRules<OpeningForm>

const opener: Rules = [{ field: 'name', message: '请输入开通人' }]
const identity: Rules = [
  { field: 'idCardNo', message: '请输入开通人身份证号' },
  { field: 'idCardNo', message: '身份证号不能超过18位', test: form => form.idCardNo.replace(/\s/g, '').length <= 18 },
  { section: 'photos' },
]

/**
 * Looked up by platform number, with entries for these three only. For `place` the second rule
 * rejects a city chosen without its district: one entry has length 1 and fails. `toMerchant`
 * relies on that when it reads the second entry.
 */
export const openingRules: Record<number, Rules> = {
  [Platform.allinpay]: [...opener, ...identity],
  [Platform.yeepay]: [
    ...opener,
    { field: 'phone', message: '请输入手机号!' },
    { field: 'phone', message: '手机号码输入错误!', test: form => isValidPhone(form.phone) },
    ...identity,
    { field: 'place', message: '请选择城市区域' },
    { field: 'place', message: '请选择城市区域', test: form => form.place.length > 1 },
    { field: 'address', message: '请输入详细地址' },
    { field: 'bankCardNo', message: '请输入银行卡号' },
    { field: 'bankName', message: '请输入开户行' },
  ],
  [Platform.lakala]: [
    { field: 'name', message: '请输入姓名' },
    { field: 'merchantNo', message: '请输入商户号' },
  ],
}

const { basic, recharge, withdraw, transfer, bankCard, authorize } = Grant
/**
 * What the owner is granted on opening differs by platform: recharge only with allinpay, no
 * transfer with yeepay, no withdrawal or bank card with lakala. A new platform needs an entry
 * here, because `toOpening` asserts that one exists.
 */
const ownersGrants: Record<number, Grant[]> = {
  [Platform.allinpay]: [basic, recharge, withdraw, transfer, bankCard, authorize],
  [Platform.yeepay]: [basic, withdraw, bankCard, authorize],
  [Platform.lakala]: [basic, transfer, authorize],
}

/**
 * Expects a form that has passed the yeepay rules: with fewer than two entries in `place`, reading
 * the district's id throws. The city is not part of the result; `toOpening` adds it beside these
 * fields.
 */
function toMerchant(form: OpeningForm): YeepayOpening {
  const { name, phone, idCardNo, address, bankAccountType, bankCardNo, bankName, bankCode, email } = form
  const holder = {
    signName: name,
    phone,
    legalLicenceNo: idCardNo,
    idCardPhotoIdList: photoIds(form.photos, openingPhotos),
  }
  return {
    userType: HolderType.person,
    areaId: form.place[1]!.id,
    address,
    micro: { ...holder, bankAccountType, bankCardNo, bankName, bankCode, email },
  }
}

const headOf = ({ platform, ownerId, name, phone }: OpeningForm) => ({ platform, ownerId, alias: `${name}(${phone})` })

export function toOpening(form: OpeningForm): WalletOpening {
  const { platform, ownerId, name, phone, idCardNo, merchantNo } = form
  // The opener becomes the first authorized person, flagged as owner and verifying transactions by
  // SMS. Only lakala gets a notification list; elsewhere the spread of `false` adds no key.
  const owner = {
    empId: ownerId,
    empName: name,
    isOwner: flag(true),
    operationList: ownersGrants[platform]!,
    transactionVerifyMode: VerifyMode.sms,
    ...(platform === Platform.lakala && { notifyMsgTypeList: ['pushMsg', 'sms'] }),
  }
  const opening = { ...headOf(form), authorizeList: [owner] }
  if (platform === Platform.lakala) return { ...opening, lakala: { merchantNo } }
  if (platform === Platform.yeepay) return { ...opening, yeepay: { ...toMerchant(form), cityId: form.place[0]!.id } }
  const idCardPhotoIdList = photoIds(form.photos, openingPhotos)
  // Reached by whatever is neither lakala nor yeepay.
  return { ...opening, allinpay: { userType: HolderType.person, name, phone, idCardNo, idCardPhotoIdList } }
}

export const toResubmission = (form: OpeningForm, accountId: string) => ({
  ...headOf(form),
  accountId,
  yeepay: toMerchant(form),
})

/** What was sent with an opening that 易宝支付 has rejected. */
export function fromRejected({ ownerId, ownerName, bindPhone, yeepay }: WalletDetail): OpeningForm {
  // The defaults fill in for missing names and city, but the district's id has none: without it
  // `place` stays empty, so the user has to choose again rather than send a blank id. `bankName`
  // and `bankCode` are not restored and keep the blanks of `emptyOpening`.
  const { cityId = '', cityName = '', areaId, areaName = '' } = yeepay ?? {}
  return {
    ...emptyOpening(Platform.yeepay),
    ownerId,
    name: ownerName,
    phone: bindPhone ?? '',
    idCardNo: yeepay?.idCardNo ?? '',
    photos: photosFromFiles(yeepay?.idCardPhotoList, openingPhotos),
    place: areaId
      ? [
          { id: cityId, name: cityName },
          { id: areaId, name: areaName },
        ]
      : [],
    address: yeepay?.businessAddress ?? '',
    bankAccountType: yeepay?.bankAccountType ?? 1,
    bankCardNo: yeepay?.bankCardNo ?? '',
    email: yeepay?.email ?? '',
  }
}

/** What an answer of the platform means for a wallet that is being opened. */
export function openingStep(status: WalletStatus, progress: OpeningProgress): 'wait' | 'changed' | 'rest' {
  // A status that differs from the known one outranks the single checks below. A missing status
  // says nothing and falls through to them.
  if (progress.status && progress.status !== status) return 'changed'
  if (status === WalletStatus.toSign) return 'wait'
  if (status !== WalletStatus.underReview) return 'rest'
  const checks = [progress.phoneAuth, progress.remitAuth, progress.emailAuth]
  // Waiting wins over passed: with the phone check passed and the remittance check still waiting,
  // the answer is `wait`. `changed` needs one passed and none waiting; anything else is `rest`.
  return checks.includes(OpeningCheck.waiting) ? 'wait' : checks.includes(OpeningCheck.passed) ? 'changed' : 'rest'
}

/**
 * `toSorted` returns a copy, so the wallet's own list keeps its order. Files without a
 * `subBizType` sort as 0.
 */
const inOrder = (files: readonly FileRecord[] = []) =>
  files.toSorted((one, other) => (one.subBizType ?? 0) - (other.subBizType ?? 0))

/** The pictures that the wallet was opened with. */
export function papersOf({ allinpay, yeepay, alipayPreAuth }: WalletDetail) {
  const { licenceFileImages, inDoorImages, outDoorImages } = alipayPreAuth ?? {}
  // Each picture present is wrapped to look like a file record; an absent one yields an empty
  // array, which `flatMap` drops.
  const shop = [licenceFileImages, inDoorImages, outDoorImages].flatMap(origin =>
    origin ? { origin, fileExt: 'jpg' } : [],
  )
  // For identity photos the first platform record present is chosen, even if it has no photos
  // itself. Certificates fall back list by list instead. Groups left without files are removed, so
  // the result may be empty.
  return [
    { title: '身份证照片', files: inOrder((allinpay ?? yeepay ?? alipayPreAuth)?.idCardPhotoList) },
    { title: '企业证照', files: [...inOrder(allinpay?.enterpriseInfo?.certPicList ?? yeepay?.certPicList), ...shop] },
  ].filter(({ files }) => files.length > 0)
}
