/*
 * Answers the requests that put locks and meters onto houses, singly or in batches. sourceOf
 * settles the account and vendor for the whole request; then each entry passes through bind to
 * lockOnto or meterOnto, which look the device up with identify, check it, and write through
 * bindLock or bindMeter. Two exceptions carry a no: Taken becomes an ordinary reply with a
 * failType, while a Refusal ends a single request but in a batch just adds the house to the
 * failures. Entries of a batch run in order, and later ones see what earlier ones wrote.
 */
import { batchBindDevices, bindDevice } from '@/areas/binding/api/binding'
import { MOST_SUB_METERS, type DeviceKind } from '@/areas/binding/codes'
import { isFree, needsPrice } from '@/areas/binding/rules/requests'
import { bodyKey, vendorOf, type Source } from '@/areas/binding/rules/vendors'
import type { BatchResult, BindRequest, BindResult, HouseInfo } from '@/areas/devices/api/binding'
import { BindFailure } from '@/areas/devices/rules/binding'
import { Brand } from '@/areas/devices/rules/brands'
import type { ExtraFee, MultiRatePrice } from '@/areas/meters/api/detail'
import { AllocationMode, BillingMethod, MeterModel, MeterRole, WaterKind } from '@/areas/meters/codes'
import { parseJsonSafe } from '@/core/text'
import { holds, withRight } from '../../checks'
import { answer, fail, Refusal, type Context } from '../../context'
import { flag } from '../../queries'
import { findVendorAccount } from '../devices/accounts'
import type { Room } from '../houses/model'
import { findRoom, isLettable, visibleTo } from '../houses/rooms'
import { placeOf } from '../houses/whereabouts'
import { bindLock, unbindLock } from '../locks/actions'
import { requireAdminPwd } from '../locks/settings'
import { bindMeter } from '../meters/actions'
import type { MeterDevice, MeterTerms } from '../meters/model'
import { findMeter, protocolsOf, subMetersOf } from '../meters/state'
import { bindingRights, devicesOf, isBound, newLock, newMeter, type Held } from './devices'
import { dialects, factsOf } from './dialects'

/** One device of a request, with what the request says for all of them. */
interface Entry {
  houseInfo?: HouseInfo
  remark?: string
  /**
   * The lock now on the house that may be replaced; lockOnto removes the old one just when its id
   * matches.
   */
  originLockId?: string
  pwd?: string
  adminPwd?: string
  gwId?: string
  name?: string
  unitPrice?: number
  /**
   * Prices by time of day as JSON text, which termsOf parses. With them the flat unitPrice may be
   * 0.
   */
  multiRatePrice?: string
  billingMethod?: BillingMethod
  pubAllocationMode?: AllocationMode
  extraFeeSettingList?: ExtraFee[]
  meterType?: number
  meterSubType?: string
  /**
   * The main meter's id, needed when meterType says sub meter; the room then comes from that meter
   * and not from houseInfo.
   */
  pid?: string
  subMeterIds?: string[]
  /**
   * Vendors name their device in different fields, and identify reads them by the names in the
   * vendor's dialect.
   */
  [field: string]: unknown
}

/** The device is in use elsewhere, which is an answer and no error. */
class Taken extends Error {
  constructor(readonly result: Pick<BindResult, 'failType' | 'message'>) {
    super()
  }
}

function sourceOf(context: Context, kind: DeviceKind, { brand, authAccountId, meterType }: BindRequest): Source {
  // Plain devices belong to no account. Their empty id is turned into undefined before it is
  // stored.
  const account = brand === Brand.plain ? { id: '', brand } : findVendorAccount(context, authAccountId)
  const water = Object.values(WaterKind).find(one => one === Number(meterType))
  return { kind, account, meterType: kind === 'water' ? water : undefined }
}

function roomOf(context: Context, { houseInfo }: Entry): Room {
  const room = findRoom(context, houseInfo?.houseId)
  return visibleTo(context.store, context.me)(room) ? room : fail('暂无该房源的数据权限')
}

/** The device that an entry names. A vendor without a list takes every number, so there the device may be new. */
function identify({ store, me }: Context, source: Source, entry: Entry): { sn: string; device?: Held } {
  if (source.account.brand === Brand.plain) return { sn: '' }
  const { code, picker } = vendorOf(source)
  const [fields, fact] = dialects[source.kind][code]!.knownBy
  // The first field that is filled in wins. For a star meter, knownBy is uuid, then meterId, both
  // compared with the fact id, so a request with just meterId is still understood.
  const text = String(fields.map(field => entry[field]).find(Boolean) ?? fail('请选择要绑定的设备'))
  const all = devicesOf(store, source.kind, source.account.brand)
  const named = all.filter(one => String(factsOf(store, one)[fact]).toLowerCase() === text.toLowerCase())
  // Several companies can hold a record of the same device, so the own one goes before the first
  // match.
  const own = named.find(({ tenantId }) => tenantId === me.enterprise.tenantId)
  // The text may have been an id or a room code; from here on the device goes by its sn. A text
  // that matches nothing is taken as the sn itself.
  const sn = (own ?? named[0])?.sn ?? text
  // A bound record with this sn outranks the own unbound one. Otherwise a device in use at another
  // company could be bound a second time through the own list.
  const device = all.find(one => isBound(one) && one.sn === sn) ?? own
  // No message goes along here, so the user learns that another company has the device but not
  // where it hangs.
  if (device && device.tenantId !== me.enterprise.tenantId) throw new Taken({ failType: BindFailure.otherCompany })
  return device || !picker ? { sn, device } : fail('未找到设备')
}

function requireUnbound({ store }: Context, device: Held | undefined): void {
  if (!device || !isBound(device)) return
  // An outdoor unit is bound with an empty room id, so its own location is tried before the
  // address of a room.
  const message = device.location ?? placeOf(store, device.roomId).fullAddress
  throw new Taken({ failType: BindFailure.boundHere, message })
}

const originOf = ({ me }: Context, { account }: Source, sn: string) => ({
  tenantId: me.enterprise.tenantId,
  brand: account.brand,
  authAccountId: account.id || undefined,
  sn,
})

function lockOnto(context: Context, source: Source, entry: Entry): string {
  const { store } = context
  const { brand } = source.account
  const room = roomOf(context, entry)
  const { sn, device } = identify(context, source, entry)
  // A code sent along for any other brand is dropped.
  const pwd = brand === Brand.plain ? entry.pwd : undefined
  const [present] = store.doorLocks.by('room', room.id)
  // A batch sends the locks again that its rows have bound one by one.
  if (present?.brand === brand && present.sn === sn && present.pwd === pwd) {
    present.remark = entry.remark ?? present.remark
    return present.id
  }
  // Has to follow the return above: a lock that is sent again is bound already and would be
  // refused here.
  requireUnbound(context, device)
  const authAccountId = source.account.id || undefined
  const gateway = brand === Brand.leqi ? store.lockGateways.get(entry.gwId) : undefined
  // A known unbound lock keeps its record and id. newLock just builds an object, so nothing is
  // stored yet if a later check refuses.
  const lock = store.unboundLocks.get(device?.id) ?? newLock(store, originOf(context, source, sn))
  const adminPwd = entry.adminPwd ? requireAdminPwd(entry.adminPwd) : lock.adminPwd
  if (present && present.id === entry.originLockId) {
    // Whoever may bind can replace a lock that nobody is authorised on; once there are
    // authorisations, the right to unbind is needed as well.
    const isInUse = store.lockAuths.by('lock', present.id).length > 0
    if (isInUse && !holds(context, 'mk_smartDevices_doorLoc_jb')) fail('原门锁已有授权，暂无解绑权限')
    // Removes the old lock after the checks above have passed, the one on the admin code included,
    // so their refusal leaves the house with the lock it had.
    unbindLock(store, present)
  }
  // A new admin code counts as not yet synced, and having none counts as synced.
  return bindLock(store, room.id, lock, {
    ...{ authAccountId, pwd, adminPwd, isAdminPwdSynced: !adminPwd, isNew: false, remark: entry.remark ?? '' },
    ...(gateway && { gwId: gateway.id, uuid: sn }),
  }).id
}

/**
 * The lower bound is included and the upper one is not: 0.01 and 9999.99 pass, 10000 fails. A
 * number sent as text fails too.
 */
const isPrice = (value: unknown, least = 0.01): value is number =>
  typeof value === 'number' && value >= least && value < 10_000

function termsOf(entry: Entry, device: MeterDevice, needsUnitPrice: boolean): MeterTerms {
  const { unitPrice = 0, extraFeeSettingList: extraFees = [] } = entry
  const { billingMethod = BillingMethod.counter, pubAllocationMode = AllocationMode.separately } = entry
  const rates = entry.multiRatePrice ? parseJsonSafe<MultiRatePrice>(entry.multiRatePrice, {}) : undefined
  if (rates && device.isSingleRate) fail('此电表不支持尖峰平谷模式')
  // A missing unitPrice counts as 0. That fails where a price is needed, since 0 is below 0.01,
  // but passes with multi-rate prices or where none is needed, as the bound is then 0.
  if (!isPrice(unitPrice, needsUnitPrice && !rates ? 0.01 : 0)) fail(`请输入${device.water ? '水费' : '电费'}单价`)
  return { unitPrice, multiRatePrice: rates, extraFees, billingMethod, pubAllocationMode }
}

/** Some codes of Lumio don't say what they stand on; then the user has. */
function toldModel({ account }: Source, { deviceType }: Entry, known: MeterDevice): Partial<MeterDevice> {
  // A missing deviceType becomes NaN, which is falsy, so the known type stays. A type that differs
  // and works over WiFi starts offline.
  const type = account.brand === Brand.lumio && Number(deviceType)
  return type && type !== known.type ? { type, isOnline: !protocolsOf({ type }).includes('WiFi') } : {}
}

function meterOnto(context: Context, source: Source, entry: Entry): string {
  const { store } = context
  const water = source.meterType as WaterKind | undefined
  const { sn, device } = identify(context, source, entry)
  requireUnbound(context, device)
  const known = store.unboundMeters.get(device?.id) ?? newMeter(store, originOf(context, source, sn), water)
  const meter = { ...known, ...toldModel(source, entry, known), water, isNew: false }
  // The user's name counts just for a meter without a number; any other keeps the name it is known
  // by.
  meter.name = (!sn && entry.name) || known.name
  const remark = entry.remark ?? ''

  if (!water && entry.meterType === MeterRole.outdoorUnit) {
    const location = entry.houseInfo?.fullAddress
    // Looks all sub meters up before the first write, so one bad id leaves none of them linked.
    const subs = (entry.subMeterIds ?? []).map(id => findMeter(context, id))
    if (subs.some(({ role, outdoorUnitId }) => role !== MeterRole.sub || outdoorUnitId))
      fail('所选子表已关联其他外机表')
    // The empty room id still makes the unit count as bound, because isBound asks only whether
    // roomId is undefined.
    const { id } = bindMeter(store, '', meter, {
      ...termsOf(entry, meter, true),
      role: MeterRole.outdoorUnit,
      location,
    })
    for (const sub of subs) sub.outdoorUnitId = id
    return id
  }
  if (!water && entry.meterType === MeterRole.sub) {
    const main = findMeter(context, entry.pid)
    if (main.water || main.role !== MeterRole.main) fail('只有主表可以关联子表')
    // Counted anew for each entry, so the limit also holds within one batch.
    if (subMetersOf(store, main).length >= MOST_SUB_METERS) fail(`一个主表最多关联${MOST_SUB_METERS}个子表`)
    // The main meter's price applies where the entry brings none, and a Hitachi unit may go
    // without a price.
    const terms = termsOf({ unitPrice: main.unitPrice, ...entry }, meter, meter.brand !== Brand.hitachi)
    return bindMeter(store, main.roomId, meter, {
      ...terms,
      role: MeterRole.sub,
      pid: main.id,
      meterSubType: entry.meterSubType,
    }).id
  }
  const room = roomOf(context, entry)
  // Whether the room is a public area is worked out from the stored room, not taken from the
  // request.
  const house = { houseId: room.id, fullAddress: '', isPubArea: flag(!isLettable(room)) }
  // A collector, a free house or a vendor that needs no price lets a unitPrice of 0 through
  // termsOf.
  const isCharged = needsPrice(source) && !isFree(source, house) && meter.type !== MeterModel.collector
  return bindMeter(store, room.id, meter, { ...termsOf(entry, meter, isCharged), remark }).id
}

function bind(context: Context, source: Source, entry: Entry): BindResult {
  try {
    return { deviceId: (source.kind === 'lock' ? lockOnto : meterOnto)(context, source, entry), isSuccess: true }
  } catch (error) {
    if (error instanceof Taken) return { deviceId: '', isSuccess: false, ...error.result }
    throw error
  }
}

/** Every binding checks all before it writes, so one that is refused leaves the others as they are. */
function bindAll(context: Context, source: Source, entries: Entry[]): BatchResult {
  // Each failure adds one house id and each success nothing, so the length is the count: three
  // entries with one refused give 2 and 1. An entry without a house adds an empty string and is
  // still counted.
  const failures = entries.flatMap(entry => {
    const houseId = entry.houseInfo?.houseId ?? ''
    try {
      const result = bind(context, source, entry)
      return result.isSuccess ? [] : houseId
    } catch (error) {
      // Anything but a Refusal is no verdict on one house and ends the whole batch.
      if (!(error instanceof Refusal)) throw error
      return houseId
    }
  })
  return {
    successTotal: entries.length - failures.length,
    failTotal: failures.length,
    failHouseIdList: failures,
  }
}

export const bindHandlers = (Object.keys(bindingRights) as DeviceKind[]).flatMap(kind =>
  withRight(bindingRights[kind], [
    answer(bindDevice[kind], (request, context) => {
      const { brand, houseInfo, originLockId, pubAllocationMode } = request
      // The device's fields lie under a key that depends on kind and brand; the house and the lock
      // to replace lie beside it and are merged in.
      const entry = { ...(request[bodyKey(kind, brand)] as object), houseInfo, originLockId, pubAllocationMode }
      return bind(context, sourceOf(context, kind, request), entry as Entry)
    }),
    answer(batchBindDevices[kind], (request, context) => {
      const source = sourceOf(context, kind, request)
      // Wrapping and flattening accepts a list, a lone object or nothing at all; a missing list
      // gives no entries and a total of 0.
      const sent = [request[`${bodyKey(kind, request.brand)}List`] ?? []].flat() as Entry[]
      const pubAllocationMode = request.pubAllocationMode as AllocationMode | undefined
      return bindAll(
        context,
        source,
        sent.map(entry => ({ ...entry, pubAllocationMode })),
      )
    }),
  ]),
)
