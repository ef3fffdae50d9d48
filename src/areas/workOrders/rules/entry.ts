import { formatDate } from '@/core/date'
import type { FieldSetting } from '@/core/fieldConfig'
import { parseJsonSafe } from '@/core/text'
import type { OrderEntry, Person, WorkOrder } from '../api/records'
import { ConsigneeType, OrderSource, Requester, type OrderKind } from '../codes'
import { hasVisit, kinds } from './kinds'
import { usualSlots, VisitWindow, type VisitDateSetting, type VisitSlot } from './visits'

// The record of the entry form: how it begins, and what is sent of it.

type Choice = FieldSetting<string>

export interface EntrySettings
  extends
    Partial<Record<'channelSourceId' | 'repairType' | 'cleanType' | 'complaintTypeId' | 'universalType', Choice>>,
    Partial<Record<'promotionDesc' | 'applyComment' | 'faultPicList' | 'cleanPicList' | 'fileIdList', FieldSetting>>,
    Partial<Record<'applyName' | 'applyPhone' | 'expectCompleteDate' | 'userName' | 'userPhone', FieldSetting>>,
    Partial<Record<'userType' | 'gender' | 'quantity', FieldSetting<number>>> {
  visitDateNew?: VisitDateSetting
  visitTimeNew?: FieldSetting & { list?: VisitSlot[] }
  /** The consignee of a delivery. */
  renterInfo?: { show?: number }
}

const required = { required: 1 }

/** What holds for a field of which the company's settings say nothing. */
export const usualSettings = {
  channelSourceId: required,
  repairType: required,
  cleanType: required,
  complaintTypeId: required,
  universalType: required,
  visitDateNew: { type: VisitWindow.any, ...required },
  visitTimeNew: { list: usualSlots, ...required },
  expectCompleteDate: required,
  renterInfo: { show: 1 },
  userType: { default: ConsigneeType.other, ...required },
  gender: { default: 0 },
  quantity: { default: 1 },
} satisfies EntrySettings

/** What the general form begins with where the company has set nothing at all. */
export const generalSettings: EntrySettings = {
  visitDateNew: { type: VisitWindow.withinDays, value2: '8', ...required },
  channelSourceId: { default: '258a315725755fc5b9391d96f1bee46e', ...required },
  universalType: { default: '0a47bbdc84c2b6706b0ee514b1d0fb3f', ...required },
}

/** Before a contract is chosen, and once another source has done away with it. */
export const noContract = {
  bizId: '',
  subBizId: '',
  contractMainId: '',
  constituteType: undefined,
  together: undefined,
}
export const noSlot = { visitBeginTime: '', visitEndTime: '', restriction: 0, upperLimit: undefined }
const noRepairType = {
  repairArticleTypeId: '',
  repairArticleTypeName: '',
  repairBrandTypeId: '',
  repairBrandTypeName: '',
}

const blank = { applyName: '', applyPhone: '', applyComment: '', houseId: '', housePid: '', fullAddress: '' }

export function newEntry(kind: OrderKind, today: string): OrderEntry {
  const common = { ...blank, picVideoList: [], channelSourceId: '', ...(kind !== 'complaint' && { bizSceneId: '' }) }
  if (kind === 'distribution')
    return { ...common, expectCompleteDate: today, distributionGoodsList: [], removeGoodsIdList: [] }
  return {
    ...common,
    ...{ sourceType: OrderSource.tenant, belongType: Requester.occupant, promotionDesc: '', bizId: '', subBizId: '' },
    ...(hasVisit(kind) && { ...noContract, ...noSlot }),
    ...(kind === 'repair' && noRepairType),
  }
}

export const requestFields = [
  ...(['sourceType', 'applyName', 'applyPhone', 'applyComment', 'promotionDesc', 'channelSourceId'] as const),
  ...(['bizId', 'subBizId', 'bizSceneId', 'maintainerId', 'deptId'] as const),
  ...(['visitBeginTime', 'visitEndTime', 'visitTime'] as const),
  ...(['repairTypeId', 'repairArticleTypeId', 'repairArticleTypeName', 'repairBrandTypeId'] as const),
  ...(['repairBrandTypeName', 'cleanTypeId', 'complaintTypeId', 'universalTypeId'] as const),
  ...(['fullAddress', 'userType', 'userName', 'userPhone', 'gender'] as const),
]

/** The fields that a form, an order and its view all have under one name. */
export function requestOf<From extends Partial<Record<(typeof requestFields)[number], unknown>>>(from: From) {
  const present = requestFields.filter(field => from[field] !== undefined && from[field] !== null)
  return Object.fromEntries(present.map(field => [field, from[field]])) as Pick<From, (typeof requestFields)[number]>
}

/** A delivery has none of these, whatever its record says: it needs no contract, and an edit sends none back. */
const noSource = {
  ...{ sourceType: undefined, channelSourceId: undefined, promotionDesc: undefined },
  ...{ bizId: undefined, subBizId: undefined },
}

/** What an edit doesn't send back: the inspection, and but for a cleaning the former text of the visit. */
const leftOut = (kind: OrderKind) => ({
  bizSceneId: undefined,
  ...(kind !== 'clean' && { visitTime: undefined }),
  ...(kind === 'distribution' && noSource),
})

export function storedEntry(kind: OrderKind, order: WorkOrder): OrderEntry {
  const { id, houseId, housePid, maintainerName, deptName } = order
  const goods = (order.distributionGoodsDTOList ?? []).map(line => ({ ...line }))
  return {
    ...blank,
    ...requestOf({ ...order, ...leftOut(kind) }),
    ...{ id, houseId, housePid, maintainerName, deptName },
    picVideoList: [...(order[kinds[kind].filesField] ?? [])],
    ...(kind === 'distribution'
      ? { expectCompleteDate: formatDate(order.expectCompleteDate), distributionGoodsList: goods }
      : { subBizId: order.subBizId ?? '' }),
    ...(hasVisit(kind) && {
      visitDate: formatDate(order.visitDate),
      bizId: (order.sourceType === OrderSource.tenant && order.bizId) || '',
    }),
  }
}

/** Each with its name, which a gateway may not tell. */
const staffFields = [
  ['maintainerId', 'maintainerName'],
  ['deptId', 'deptName'],
] as const

/** The request for a form, with what an edit has removed from the `stored` one. */
export function entryToSend(kind: OrderKind, form: OrderEntry, stored?: OrderEntry): OrderEntry {
  // Staff go along only once they were chosen: an order that moves to another house follows its department.
  const sameStaff = staffFields.filter(([id]) => stored && form[id] === stored[id]).flat()
  const missing = (before: { id?: string }[] = [], now: { id?: string }[] = []) =>
    before.flatMap(({ id }) => (id && !now.some(row => row.id === id) ? id : []))
  const isForCompany = form.sourceType === OrderSource.company
  return {
    ...form,
    ...(isForCompany && kind !== 'complaint' && { bizId: '' }),
    belongType: isForCompany || kind === 'complaint' ? undefined : form.belongType,
    ...(hasVisit(kind) && { visitDate: form.visitDate || null }),
    ...Object.fromEntries(sameStaff.map(field => [field, undefined])),
    ...(stored && { rmPicVideoIdList: missing(stored.picVideoList, form.picVideoList) }),
    ...(stored?.distributionGoodsList && {
      removeGoodsIdList: missing(stored.distributionGoodsList, form.distributionGoodsList),
    }),
  }
}

/** As `constituteType`: others than the signer live there. */
export const WITH_OCCUPANTS = 2

export const firstOccupant = (together: string | undefined): Person | undefined =>
  parseJsonSafe<Person[]>(together, [])[0]

/** Who asks under the chosen contract. */
export const requesterOf = ({ belongType, constituteType, together }: OrderEntry, signer: Person): Person =>
  belongType === Requester.occupant && constituteType === WITH_OCCUPANTS && together ? together : signer
