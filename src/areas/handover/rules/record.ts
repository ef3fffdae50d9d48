import type { FileRecord } from '@/core/api/files'
import type { DeliveryForm, DeliveryReply, GoodsLine, HandoverLine, MeterLine, PropertyDelivery } from '../api'
import { HandoverScene, SIGNED_SHEET } from '../codes'
import type { HolderKind } from '../screens'
import { hasNotes } from './lines'

export const goodsLists = ['roomGoodsDeliveryList', 'pubGoodsDeliveryList'] as const
export const meterLists = ['pubEnergyDeliveryList', 'roomEnergyDeliveryList'] as const

/** Values come as numbers or as texts such as "0.0" and "". */
function withNumber<Line extends HandoverLine>(line: Line): Line {
  const value: unknown = line.value
  return { ...line, value: (value ?? '') === '' ? undefined : Number(value) }
}

const linesOf = <Line extends HandoverLine>(lines: Line[] | null | undefined) => (lines ?? []).map(withNumber)

/** A whole record from a reply; without one, an empty record. */
export const toRecord = (reply: DeliveryReply = {}): PropertyDelivery => ({
  id: reply.id || undefined,
  roomGoodsDeliveryList: linesOf(reply.roomGoodsDeliveryList),
  pubGoodsDeliveryList: linesOf(reply.pubGoodsDeliveryList),
  roomEnergyDeliveryList: linesOf(reply.roomEnergyDeliveryList),
  pubEnergyDeliveryList: linesOf(reply.pubEnergyDeliveryList),
  buildingHouseEnergyDeliveryList: (reply.buildingHouseEnergyDeliveryList ?? []).map(group => ({
    ...group,
    energyDelivery: linesOf(group.energyDelivery),
  })),
  fileDTOList: reply.fileDTOList ?? [],
  comment: reply.comment ?? '',
  isConfirmed: reply.isConfirmed ?? 0,
})

export const metersOf = (record: PropertyDelivery): MeterLine[] => [
  ...record.roomEnergyDeliveryList,
  ...record.pubEnergyDeliveryList,
]

export const photosOf = ({ fileDTOList }: PropertyDelivery): FileRecord[] =>
  fileDTOList.filter(file => file.subBizType !== SIGNED_SHEET)
export const signedSheetsOf = ({ fileDTOList }: PropertyDelivery): FileRecord[] =>
  fileDTOList.filter(file => file.subBizType === SIGNED_SHEET)

const allLines = (record: PropertyDelivery): HandoverLine[] =>
  [...goodsLists, ...meterLists].flatMap((list): HandoverLine[] => record[list])

const goodsOf = (record: PropertyDelivery): GoodsLine[] => goodsLists.flatMap(list => record[list])
const holdsValue = (line: HandoverLine) => Boolean(line.value)

/** As what a handover is shown. "digest": a contract's that is to be approved, or one of several houses. */
export type HandoverLook = HolderKind | 'digest'

/** One that nobody has read may hold 0, but has neither photo nor remark. A tenant's contract shows it even so, an owner's where its account is known. */
export const showsMeter = (look: HandoverLook, line: MeterLine): boolean =>
  look === 'tenantContract' ||
  holdsValue(line) ||
  hasNotes(line) ||
  (look === 'ownerContract' && Boolean(line.accountNumber))

/** Forms save all lines of a handover, also where nobody has gone through it. A check-in's count even so. */
const tells = (look: HandoverLook, record: PropertyDelivery): boolean =>
  look === 'checkIn'
    ? allLines(record).length > 0
    : goodsOf(record).some(holdsValue) || metersOf(record).some(line => showsMeter(look, line))

/** Nothing was handed over: the lines tell of nothing, and there is neither photo nor remark. */
export const isBlank = (record: PropertyDelivery, look: HandoverLook): boolean =>
  !tells(look, record) && photosOf(record).length === 0 && !record.comment

/** Something in it has a count or a reading, or there is a remark. */
export const hasHandedOver = (record: PropertyDelivery): boolean =>
  allLines(record).some(holdsValue) || metersOf(record).some(hasNotes) || Boolean(record.comment)

export const idsOf = (files: readonly FileRecord[] = []): string[] => files.map(file => file.id)
const without = (ids: readonly string[], kept: readonly string[]) => ids.filter(id => !kept.includes(id))

const toSent =
  (isCopy?: boolean) =>
  <Line extends HandoverLine>(line: Line, sort: number): Line => {
    const fileIds = idsOf(line.fileDTOList)
    return { ...line, sort, fileIds, rmFileIds: isCopy ? undefined : without(line.picList ?? [], fileIds) }
  }

const withinCount = (line: GoodsLine): GoodsLine => ({
  ...line,
  brandList: line.brandList?.slice(0, line.value ?? 0),
  modelList: line.modelList?.slice(0, line.value ?? 0),
})

interface FormOptions {
  /** The record as it was loaded: photos that are gone since are named as removed. */
  loaded?: PropertyDelivery
  /** The brands and models of pieces that weren't handed over stay in the record. */
  keepsBrands?: boolean
  /** It becomes a record of its own, and the one that it was made from keeps its photos. */
  isCopy?: boolean
}

/** The record as a request carries it. */
export function toDeliveryForm(
  record: PropertyDelivery,
  { loaded, keepsBrands, isCopy }: FormOptions = {},
): DeliveryForm {
  const send = toSent(isCopy)
  const goods = (lines: GoodsLine[]) => (keepsBrands ? lines : lines.map(withinCount)).map(send)
  const fileIds = idsOf(record.fileDTOList)
  return {
    id: isCopy ? undefined : record.id,
    roomGoodsDeliveryList: goods(record.roomGoodsDeliveryList),
    pubGoodsDeliveryList: goods(record.pubGoodsDeliveryList),
    roomEnergyDeliveryList: record.roomEnergyDeliveryList.map(send),
    pubEnergyDeliveryList: record.pubEnergyDeliveryList.map(send),
    buildingHouseEnergyDeliveryList: record.buildingHouseEnergyDeliveryList.map(group => ({
      ...group,
      energyDelivery: group.energyDelivery.map(send),
    })),
    comment: record.comment,
    fileIds,
    ...(loaded && { rmFileIds: without(idsOf(loaded.fileDTOList), fileIds) }),
  }
}

const unlessEmpty = <Line>(lines: Line[] | null | undefined) => (lines?.length ? lines : null)

/** The record as the save of a contract or check-in brings it along. `isOwn`: that had it before, so it keeps its id. */
export function toMoveInForm(record: PropertyDelivery, { isOwn }: { isOwn: boolean }): DeliveryForm {
  const form = toDeliveryForm(record, { keepsBrands: true, isCopy: !isOwn })
  return {
    ...form,
    roomGoodsDeliveryList: unlessEmpty(form.roomGoodsDeliveryList),
    pubGoodsDeliveryList: unlessEmpty(form.pubGoodsDeliveryList),
    sceneType: HandoverScene.moveIn,
  }
}
