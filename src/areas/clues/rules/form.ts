/*
 * Holds the rules for a lead's data on its way through the form: `toForm` or the presets fill it,
 * `clueRules` lists what must hold before it is sent, and `completion` adds the names saved beside
 * the codes. What is demanded and preset comes from the company's field settings; where a
 * setting's key differs from the form's field, a table pairs the two. House rents are held in fen
 * whatever their unit, so each conversion has to go through `fenPerUnit`.
 */
import { isPrescribed, isRequired, presetCode, presetOf, type FieldSetting } from '@/core/fieldConfig'
import { formatDate } from '@/core/date'
import type { IdName } from '@/core/endpoint'
import { getOptionLabel } from '@/core/options'
import { isGoodPhone } from '@/core/phone'
import type { Clue, ClueForm, OfferedHouse } from '../api'
import { followStatuses, leasePeriods, nameIn, Pool, PriceUnit, SCATTERED, urgencies, type ClueKind } from '../codes'

export const clueModules = { renter: 'crm.renterClue', owner: 'crm.ownerClue' } as const

/**
 * A company's settings may lack any of the keys, so whatever reads them has to cope with
 * undefined.
 */
type Settings<Key extends string> = Partial<Record<Key, FieldSetting & { unit?: number }>>
export type HouseSettings = Settings<
  | 'cityId'
  | 'area'
  | 'decorationType'
  | 'room'
  | 'livingRoom'
  | 'kitchen'
  | 'toilet'
  | 'roomTypeQuantity'
  | 'roomQuantity'
  | 'price'
  | 'leasePeriod'
  | 'isFree'
  | 'picList'
>

/** By the setting that makes a field necessary, in the order in which they are asked. */
const demands = [
  ['socialAccount', 'socialAccount', '请输入微信/QQ/其它'],
  ['sourceChannelId', 'sourceChannelId', '请选择来源'],
  ['maritalStatus', 'maritalStatus', '请选择婚姻状况'],
  ['nation', 'nation', '请选择国籍'],
  ['company', 'companyName', '请输入所属公司'],
  ['urgencyLevel', 'urgencyLevel', '请选择紧急程度'],
  ['predictCheckinTime', 'predictCheckinTime', '请选择预计入住日期'],
  ['leasePeriod', 'leasePeriod', '请选择预计入住周期'],
  ['cityId', 'cityId', '请选择意向租房位置'],
  ['cityId', 'locationInfo', '请选择意向租房地址'],
  ['acceptMoney', 'minMoney', '请填写可接受租金范围'],
  ['acceptMoney', 'maxMoney', '请填写可接受租金范围'],
  ['demandType', 'demandHouseTypeList', '请选择需求户型'],
  ['otherDemandType', 'demandLabelList', '请选择其他需求标签'],
  ['comment', 'comment', '请输入备注'],
] as const

/**
 * The keys come from the first column of `demands`, so a new row there widens this type by itself.
 * `gender` is added by hand, as it is preset but not demanded.
 */
export type ClueSettings = Settings<(typeof demands)[number][0] | 'gender'> & {
  deCentralizedHouse?: HouseSettings
  centralizedHouse?: HouseSettings
}

/**
 * Setting, field of the house and message, applied to each house in turn. Setting and field differ
 * once: `decorationType` governs `decorationTypeId`.
 */
const houseDemands = [
  ['cityId', 'cityId', '请选择房源位置'],
  ['area', 'area', '请输入面积'],
  ['decorationType', 'decorationTypeId', '请选择装修情况'],
  ['room', 'room', '请输入户型'],
  ['livingRoom', 'livingRoom', '请输入户型'],
  ['kitchen', 'kitchen', '请输入户型'],
  ['toilet', 'toilet', '请输入户型'],
  ['roomTypeQuantity', 'roomTypeQuantity', '请输入房型数量'],
  ['roomQuantity', 'roomQuantity', '请输入房间数量'],
  ['price', 'price', '请输入期望租金'],
  ['leasePeriod', 'leasePeriod', '请选择出租年限'],
  ['picList', 'picList', '请上传房源图片'],
] as const

/**
 * The type belongs to the lead, so one block of settings serves all its houses. Anything but
 * `SCATTERED`, an unset type too, gets the centralized block; where the block is missing, no house
 * field is demanded.
 */
export const houseSettingsOf = (settings: ClueSettings, { clueHouseType }: ClueForm): HouseSettings =>
  (clueHouseType === SCATTERED ? settings.deCentralizedHouse : settings.centralizedHouse) ?? {}

/**
 * A rule without `test` asks that the field be filled. A house's field is a path with its index,
 * such as `houseList.0.price`.
 */
interface Rule {
  field: keyof ClueForm | `houseList.${string}`
  message: string
  test?: (form: ClueForm) => boolean
}

/** `hasPhone`: not where a stored lead came without a number, as one from WeChat may. */
export function clueRules(settings: ClueSettings, form: ClueForm, hasPhone = true): Rule[] {
  const ofHouses = houseDemands.filter(([key]) => isRequired(houseSettingsOf(settings, form)[key]))
  return [
    { field: 'name', message: '请输入姓名' },
    ...(hasPhone ? [{ field: 'phone', message: '请输入正确的手机号' } as const] : []),
    {
      field: 'phone',
      message: '请输入正确的手机号',
      // An empty number passes here, since the rule before this one asks for it where it must be
      // given. A masked 138****5678 passes too, while 1380000567 with its ten digits doesn't.
      test: ({ phone }) => !phone || isGoodPhone(phone, /^1\d{10}$/),
    },
    ...demands
      .filter(([key]) => isRequired(settings[key]))
      .flatMap(([key, field, message]): Rule[] => [
        { field, message },
        ...(key === 'acceptMoney' ? [{ field, message, test: () => !!form[field] }] : []),
      ]),
    {
      field: 'maxMoney',
      message: '最小租金不能大于最大租金！',
      // A missing bound counts as 0: a minimum of 500 without a maximum is refused, as 500 <= 0
      // fails, while a maximum alone passes.
      test: ({ minMoney = 0, maxMoney = 0 }) => minMoney <= maxMoney,
    },
    ...(form.houseList ?? []).flatMap(({ price, unit }, index): Rule[] => [
      ...ofHouses.map(([, field, message]): Rule => ({ field: `houseList.${index}.${field}`, message })),
      {
        field: `houseList.${index}.price`,
        message: '请输入大于0的数或者保留2位小数',
        // Refuses just a 0 in 万元; whether a price may be left empty is up to the demands above.
        test: () => unit === PriceUnit.yuan || price !== 0,
      },
    ]),
  ]
}

/** What the company presets. Of its other choices a stored lead gets those alone that nobody can fill in. */
export function presetClue(form: ClueForm, settings: ClueSettings, isNew: boolean): void {
  for (const key of ['sourceChannelId', 'cityId'] as const) form[key] ||= settings[key]?.default as string | undefined
  // `||=` takes a 0 for not chosen and replaces it, whereas the `??=` further down keeps a 0.
  for (const key of ['urgencyLevel', 'leasePeriod'] as const)
    if (isNew || isPrescribed(settings[key])) form[key] ||= presetCode(settings[key])
  if (!isNew) return
  // Without a preset the gender starts as 1, and a marital status that is required starts as 0, so
  // neither is empty in a new form.
  form.gender ??= presetCode(settings.gender) ?? 1
  if (isRequired(settings.maritalStatus)) form.maritalStatus ??= presetCode(settings.maritalStatus) ?? 0
}

export function newHouse(settings: HouseSettings): OfferedHouse {
  // What is left in `plain` can be copied key by key. `picList` is pulled out just to keep its
  // setting off the house, which begins without pictures.
  const { decorationType, price, picList: _limit, ...plain } = settings
  // The unit may come as text, hence `Number`. With no price setting this compares NaN, and the
  // house gets yuan.
  const unit = Number(price?.unit) === PriceUnit.tenThousand ? PriceUnit.tenThousand : PriceUnit.yuan
  return {
    ...Object.fromEntries(Object.entries(plain).map(([key, setting]) => [key, presetOf(setting, undefined)])),
    decorationTypeId: decorationType?.default ? String(decorationType.default) : undefined,
    price: Math.round(Number(price?.default ?? 0) * fenPerUnit(unit)) || undefined,
    unit,
    isFree: Number(plain.isFree?.default) ? 1 : 0,
    picList: [],
  }
}

/**
 * 1 万元 is 10,000 yuan of 100 fen each. `newHouse` turns a preset of 1.5 into 1,500,000 with it,
 * and rounds because a decimal times 100 may leave a fraction.
 */
export const fenPerUnit = (unit: number) => (unit === PriceUnit.tenThousand ? 1_000_000 : 100)

/**
 * What is saved beside what was entered: the names of the choices, and 0 for a rent without a bound. A choice that isn't
 * known here keeps the name that it came with.
 */
export function completion(kind: ClueKind, form: ClueForm, sources: readonly IdName[], cities: readonly IdName[]) {
  // An id that isn't among the rows, or none at all, gives undefined, and the filter below drops
  // that name.
  const named = (rows: readonly IdName[], id?: string) => rows.find(row => row.id === id)?.name
  const { sourceChannelId, cityId, urgencyLevel = 0, leasePeriod, minMoney = 0, maxMoney = 0 } = form
  const { followStatus, maritalStatus } = form
  const isRenter = kind === 'renter'
  // For an owner's lead `isRenter && …` gives false, which is dropped like an unknown name.
  const names = {
    sourceChannelName: named(sources, sourceChannelId),
    urgencyLevelName: urgencies[urgencyLevel]?.text,
    leasePeriodName: nameIn(leasePeriods[kind], leasePeriod),
    cityName: isRenter && named(cities, cityId),
    followStatusName: isRenter && nameIn(followStatuses, followStatus),
    maritalStatusName: isRenter && getOptionLabel('marriageData', maritalStatus),
  }
  // The result is spread over the form, so a key with undefined would wipe the stored name; a key
  // that is absent leaves it.
  return {
    ...Object.fromEntries(Object.entries(names).filter(([, name]) => name)),
    ...(isRenter && { minMoney, maxMoney }),
  }
}

/**
 * The `source` that `toForm` gives the pictures of a reactivated lead; in a plain edit they keep
 * their own.
 */
const COPIED = 2

/** The form edits the whole number and account, never the masked ones. */
export const toForm = (clue: Clue, { isReactivated = false } = {}): ClueForm => ({
  ...structuredClone(clue),
  phone: clue.originPhone || clue.phone,
  socialAccount: clue.clueType === Pool.public ? (clue.originSocialAccount ?? '') : clue.socialAccount,
  seeTime: clue.seeTime && formatDate(clue.seeTime),
  predictCheckinTime: clue.predictCheckinTime && formatDate(clue.predictCheckinTime),
  demandHouseTypeList: clue.demandHouseTypeList.map(({ id }) => id),
  demandLabelList: [...(clue.demandLabelList ?? [])],
  ...(clue.houseList && {
    houseList: clue.houseList.map(house => ({
      ...house,
      unit: house.unit || PriceUnit.yuan,
      // A 0 is refused in 万元, and there it stands for none.
      price: house.unit === PriceUnit.tenThousand ? house.price || undefined : house.price,
      picList: house.picList.map(picture => ({ ...picture, ...(isReactivated && { source: COPIED }) })),
    })),
  }),
})
