/*
 * Holds the rules of asset forms as functions without state: the defaults of a new form, its
 * checks, the shape in which it is saved, and the grouping and wording of records. A form starts
 * in `newAsset`, is judged by `assetRules` and goes through `toSaved` on its way to a request. The
 * records passed in are left unchanged.
 */
import { PUBLIC_AREA } from '@/areas/houses/rules/identity'
import type { FormRule } from '@/components/form/useForm'
import type { IdName } from '@/core/endpoint'
import { isServicePhone } from '@/core/phone'
import type { AssetForm, GoodsOfKind } from '../api'
import { GoodsLocation, GoodsOwner, goodsOwners, GoodsStatus, type GoodsMode } from '../codes'

export type GoodsKind = Pick<AssetForm, 'goodsId' | 'goodsName' | 'goodsTypeId' | 'goodsTypeName'>

export const isForHouseForm = (mode: GoodsMode) => ['whole', 'hezuRoom', 'hezuPublic'].includes(mode)

/** What the rooms share is kept under the house's own id, which a gateway may not list among them. */
export const withSharedPart = (rooms: readonly IdName[], houseId: string): readonly IdName[] =>
  !rooms.length || rooms.some(({ id }) => id === houseId) ? rooms : [{ id: houseId, name: PUBLIC_AREA }, ...rooms]

/**
 * The empty strings stand before `...kind`, so that a given kind replaces all four of them.
 * Without one, `goodsId` stays empty until a kind is chosen.
 */
export const newAsset = (houseId?: string, kind?: GoodsKind): AssetForm => ({
  goodsId: '',
  goodsName: '',
  goodsTypeId: '',
  goodsTypeName: '',
  ...kind,
  quantity: 1,
  ownerType: GoodsOwner.company,
  locationType: GoodsLocation.house,
  status: GoodsStatus.usable,
  houseId,
  picList: [],
})

/**
 * `needsPrice` is fixed when the rules are made, so a changed need takes a new call.
 */
export const assetRules = (needsPrice: boolean): FormRule<AssetForm>[] => [
  { field: 'goodsId', message: '请选择物品' },
  { field: 'quantity', message: '请输入数量' },
  { field: 'unitPrice', message: '请输入单价', when: () => needsPrice },
  { field: 'ownerType', message: '请选择归属方' },
  {
    field: 'warrantyContact',
    message: '请输入正确的质保电话',
    // The contact is optional: an empty one passes, and only what was typed has to be a service
    // phone number.
    test: ({ warrantyContact }) => !warrantyContact || isServicePhone(warrantyContact),
  },
]

/**
 * Only a missing price becomes 0. The ids are added beside `picList`, which stays in the copy.
 */
export const toSaved = <Form extends AssetForm>(form: Form): Form => ({
  ...form,
  unitPrice: form.unitPrice ?? 0,
  picIdList: form.picList.map(file => file.id),
})

/** An entry for each kind, in the order in which the kinds first appear. */
export function byKind(records: readonly AssetForm[]): GoodsOfKind[] {
  const kinds = new Map<string, GoodsOfKind>()
  for (const record of records) {
    // A new kind starts at 0 because its first record is added below like the later ones: beds of
    // 2 and 3 make 0 + 2 + 3 = 5. The name is that of the first record.
    const kind = kinds.get(record.goodsId) ?? {
      id: record.goodsId,
      name: record.goodsName,
      quantity: 0,
      assetsList: [],
    }
    kind.quantity += record.quantity
    kind.assetsList.push(record)
    // Setting a key that is already there keeps its place in the map, which preserves the order of
    // first appearance.
    kinds.set(kind.id, kind)
  }
  return [...kinds.values()]
}

/** "格力 1.5匹 KFR-35": what tells one record of a kind from another. */
export const describeAsset = ({ brandName, specification, model }: AssetForm): string =>
  [brandName, specification, model].filter(Boolean).join(' ')

export const ownerName = ({ ownerType }: Pick<AssetForm, 'ownerType'>) =>
  goodsOwners.find(({ id }) => id === ownerType)?.name

/** "西湖总仓 - 调取 【床*2】 【衣柜*1】", one warehouse after the other. */
export function stockSummary(picks: readonly Pick<AssetForm, 'warehouseName' | 'goodsName' | 'quantity'>[]): string {
  // The set keeps each warehouse name once, in the order of the picks. Unlike in `byKind`, equal
  // goods aren't added up: picks of 2 and 3 beds stay two entries.
  const warehouses = new Set(picks.map(pick => pick.warehouseName))
  const takenFrom = (name: string | undefined) =>
    picks.filter(pick => pick.warehouseName === name).map(pick => `【${pick.goodsName}*${pick.quantity}】`)
  return [...warehouses].flatMap(name => [`${name} - 调取`, ...takenFrom(name)]).join(' ')
}
