import type {
  DeliveryForm,
  GoodsLine,
  HandoverLine,
  HandoverLists,
  MeterLine,
  PropertyDelivery,
} from '@/areas/handover/api'
import { Brand } from '@/areas/devices/rules/brands'
import { HandoverScene, ValueType } from '@/areas/handover/codes'
import { isGoodsComplete } from '@/areas/handover/rules/lines'
import { goodsLists, meterLists, toRecord } from '@/areas/handover/rules/record'
import { requireAmount } from '../../checks'
import { fail } from '../../context'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { anyRoom } from '../houses/rooms'
import { bookReading, dropReading } from '../meters/closing'
import { billOf } from '../meters/state'
import type { Handover, HandoverKey } from './model'
import { templateOf } from './template'

type Change = <Line extends HandoverLine>(line: Line) => Line

const mapLines = (lists: HandoverLists, change: Change): HandoverLists => ({
  roomGoodsDeliveryList: lists.roomGoodsDeliveryList.map(change),
  pubGoodsDeliveryList: lists.pubGoodsDeliveryList.map(change),
  roomEnergyDeliveryList: lists.roomEnergyDeliveryList.map(change),
  pubEnergyDeliveryList: lists.pubEnergyDeliveryList.map(change),
  buildingHouseEnergyDeliveryList: lists.buildingHouseEnergyDeliveryList.map(group => ({
    ...group,
    energyDelivery: group.energyDelivery.map(change),
  })),
})

const roomOf = (store: Store, roomId: string) => anyRoom(store, roomId) ?? fail('请先关联房源')

export const handoverOf = (store: Store, { bizId, roomId, scene }: Omit<HandoverKey, 'holder'>): Handover | undefined =>
  store.handovers.by('record', bizId).find(one => one.roomId === roomId && one.scene === scene)

export const toDelivery = (
  store: Store,
  handover: Pick<Handover, 'lists' | 'fileIds' | 'comment' | 'confirmedAt'> & { id?: string },
): PropertyDelivery => ({
  ...mapLines(handover.lists, line => ({ ...line, fileDTOList: filesByIds(store, line.fileIds) })),
  id: handover.id,
  fileDTOList: filesByIds(store, handover.fileIds),
  comment: handover.comment,
  isConfirmed: flag(handover.confirmedAt),
})

const unremarked = ({ name, value, unitPrice, brandList, modelList }: GoodsLine): GoodsLine => ({
  name,
  value,
  unitPrice,
  brandList,
  modelList,
})

/** What an editor begins with: what was saved, else the template, at moving out with the goods of the moving in. */
export function draftOf(store: Store, key: Omit<HandoverKey, 'holder'>): PropertyDelivery {
  const saved = handoverOf(store, key)
  if (saved) return toDelivery(store, saved)
  const draft = toRecord(templateOf(store, roomOf(store, key.roomId)))
  const movedIn = handoverOf(store, { ...key, scene: HandoverScene.moveIn })
  if (movedIn) for (const list of goodsLists) draft[list] = movedIn.lists[list].map(unremarked)
  return draft
}

/** With what the house has got since they were handed over. */
export function withNewGoods(store: Store, roomId: string, delivery: PropertyDelivery): PropertyDelivery {
  const present = templateOf(store, roomOf(store, roomId))
  const joined = goodsLists.map(list => {
    const handed = delivery[list]
    return [list, [...handed, ...present[list].filter(({ name }) => !handed.some(line => line.name === name))]]
  })
  return { ...delivery, ...Object.fromEntries(joined) }
}

/** The lists of a request, checked, without what only the screens need. */
export function listsOf(form: DeliveryForm): HandoverLists {
  const lists = mapLines(toRecord(form), line => {
    const { name, unitPrice, renterDamages } = line as GoodsLine
    for (const amount of [unitPrice, renterDamages]) if (amount) requireAmount(amount, `${name}的金额`)
    const kept = { ...line }
    for (const key of ['fileDTOList', 'picList', 'rmFileIds', 'readErrorFlag', 'disabledFul'] as const)
      delete (kept as Partial<MeterLine>)[key]
    return kept
  })
  if (!goodsLists.every(list => lists[list].every(isGoodsComplete))) fail('请检查必填项')
  return lists
}

/** What a form has sent, as an editor shows it again. */
export const deliveryOf = (store: Store, form: DeliveryForm): PropertyDelivery =>
  toDelivery(store, { lists: listsOf(form), fileIds: form.fileIds ?? [], comment: form.comment ?? '' })

const readingsIn = (lists?: HandoverLists) => meterLists.flatMap(list => lists?.[list] ?? [])

/**
 * Whoever moves in or out pays for a meter that is read by hand from, or up to, what it showed then. Where it comes too
 * late for that, what is new since `before` is refused.
 */
function noteReadings(store: Store, { id: handoverId, scene, lists, roomId }: Handover, before?: HandoverLists): void {
  const others = store.handovers.by('room', roomId).filter(one => one.id !== handoverId && one.scene === scene)
  const isRepeated = ({ meterId, value }: MeterLine) =>
    others.some(one => readingsIn(one.lists).some(line => line.meterId === meterId && line.value === value))
  for (const line of readingsIn(lists)) {
    const { meterId, value, valueType } = line
    const meter = store.meters.get(meterId)
    if (meter?.brand !== Brand.plain || valueType !== ValueType.reading || value === undefined) continue
    const readings = () => store.meterReadings.by('meter', meter.id)
    const own = readings().findLast(reading => reading.handoverId === handoverId)
    if (own?.value === value) continue
    const isLate = own && (own !== readings().at(-1) || billOf(store, own))
    if (own && !isLate) dropReading(store, meter, own)
    // As long as nobody has read it, the sheet knows best where it stood.
    if (!readings().length && value < meter.lastRead.value) meter.lastRead = { ...meter.lastRead, value }
    if (isLate || value < meter.lastRead.value) {
      const noted = readingsIn(before).find(other => other.meterId === meterId)
      // A flatmate may have told a later reading of a meter that they share, and a renewal repeats the sheet before it.
      if (noted ? noted.value === value : meter.roomId !== roomId || isRepeated(line)) continue
      fail(`${meter.name}已抄表至${meter.lastRead.value}，请核对底数，或先删除该抄表记录`)
    }
    const { shares } = bookReading(store, meter, { value, handoverId, createName: '', comment: '物业交割' })
    if (scene === HandoverScene.moveIn) for (const share of shares) if (share.roomId === roomId) share.payerIds = []
  }
}

/** Keeps the handover that a form sent, in place of an earlier one. Whoever had confirmed that one has to confirm again. */
export function saveHandover(store: Store, key: HandoverKey, form: DeliveryForm): Handover {
  const saved = handoverOf(store, key)
  const content = {
    lists: listsOf({ ...saved?.lists, ...form }),
    fileIds: form.fileIds ?? [],
    comment: form.comment ?? '',
  }
  const { tenantId } = roomOf(store, key.roomId).home
  const before = saved?.lists
  const handover = saved
    ? Object.assign(saved, content, { confirmedAt: undefined })
    : store.handovers.add({ ...key, ...content, id: store.newId(), tenantId, createTime: store.now() })
  noteReadings(store, handover, before)
  return handover
}

/** For a quit that is rejected or taken back. Its readings go too, unless they are billed or others have followed. */
export function dropHandovers(store: Store, bizId: string, scene: HandoverScene): void {
  for (const one of store.handovers.by('record', bizId).filter(one => one.scene === scene)) {
    for (const { meterId } of readingsIn(one.lists)) {
      const [meter, latest] = [store.meters.get(meterId), store.meterReadings.by('meter', meterId).at(-1)]
      if (meter && latest?.handoverId === one.id && !billOf(store, latest)) dropReading(store, meter, latest)
    }
    store.handovers.remove(one)
  }
}

/** Its damages stand on a bill now, and are never charged again. */
export function markDamagesCharged({ lists }: Handover): void {
  for (const line of goodsLists.flatMap(list => lists[list])) if (line.isDamage) line.isAlreadyGenDamages = 1
}
