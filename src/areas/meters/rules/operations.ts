// What can be done with a meter, by its kind, brand, mode and state.
import { OnlineStatus, RuntimeMode, ValveStatus } from '@/areas/devices/codes'
import { Brand } from '@/areas/devices/rules/brands'
import type { StateLook } from '@/core/codes'
import type { HeldMarks, Mark } from '@/core/marks'
import { buildMenu, type MenuEntry } from '@/core/menu'
import { parseJsonSafe } from '@/core/text'
import type { MeterDetail } from '../api/detail'
import { FAULTY, kindWords, MeterModel, MeterRole, PaymentMode, type MeterKind } from '../codes'
import { meterCan, waterObeys, type MeterAbility, type MeterOrder } from './abilities'
import { bluetoothType, isSetBlePowerLumio, refusesPaymentModeEdit } from './bluetooth'
import { isMultiRate } from './rates'

/**
 * The keys are the operations' names, by which `meterOperations` finds the mark. `subMeters` and
 * `wifi` have none, and their entries are built without one.
 */
export const meterMarks = {
  electric: {
    view: 'mk_smartDevices_electric_ck',
    recharge: 'mk_smartDevices_electric_czdl',
    revoke: 'mk_smartDevices_electric_cxcz',
    read: 'mk_smartDevices_electric_cb',
    powerOff: 'mk_smartDevices_electric_dd',
    powerOn: 'mk_smartDevices_electric_qdgd',
    clear: 'mk_smartDevices_electric_dbql',
    price: 'mk_smartDevices_electric_xgdfdj',
    overdraft: 'mk_smartDevices_electric_xgtzed',
    paymentMode: 'mk_smartDevices_electric_tzffms',
    unbind: 'mk_smartDevices_electric_jbdb',
    edit: 'mk_smartDevices_electric_xgdbxx',
    allocation: 'mk_smartDevices_electric_tzftms',
    guarantee: 'mk_smartDevices_electric_bdms',
  },
  water: {
    view: 'mk_smartDevices_water_ck',
    recharge: 'mk_smartDevices_water_cz',
    revoke: 'mk_smartDevices_water_cxcz',
    read: 'mk_smartDevices_water_cb',
    powerOff: 'mk_smartDevices_water_ds',
    powerOn: 'mk_smartDevices_water_qdgs',
    clear: 'mk_smartDevices_water_ql',
    price: 'mk_smartDevices_water_xgsfdj',
    overdraft: 'mk_smartDevices_water_xgtzed',
    paymentMode: 'mk_smartDevices_water_tzffms',
    unbind: 'mk_smartDevices_water_jb',
  },
} as const

/**
 * These keys make up the type `Offered`, so a new operation of the bar begins here. The compiler
 * then accepts it in `offers`, but doesn't demand an entry there.
 */
const icons = {
  recharge: 'wallet',
  read: 'gauge',
  powerOff: 'power-off',
  powerOn: 'power',
  clear: 'eraser',
  price: 'tag',
  overdraft: 'credit-card',
  paymentMode: 'repeat',
  unbind: 'unlink',
  edit: 'pencil',
  allocation: 'split',
  guarantee: 'shield-off',
  subMeters: 'link',
  wifi: 'wifi',
} as const

const { plain, yunding, fengdian, chaoyi, dianwate, zhifang, painuo, tuoqiang, hitachi, weiliu, chenyu, lumio } = Brand

type Offered = keyof typeof icons
/**
 * `sync` and `init` have no entry in the bar, yet they can be checked by `obstacleTo` and routed
 * by `roadFor`.
 */
export type MeterOperation = Offered | 'sync' | 'init'

type Meter = MeterDetail
const of = ({ brand }: Meter, ...brands: number[]) => brands.includes(brand)
export const isPrepaid = (meter: Meter) => meter.paymentMode === PaymentMode.prepaid
export const isOnPlatform = (meter: Pick<Meter, 'runtimeMode'>) => meter.runtimeMode === RuntimeMode.platform
type Valve = Pick<Meter, 'valveStatus'>
/**
 * A valve that is neither supplying nor cut off is offered neither `powerOff` nor `powerOn`, and
 * `supplyLook` calls it unknown.
 */
const isSupplying = ({ valveStatus }: Valve) => valveStatus === ValveStatus.open || valveStatus === ValveStatus.normal
export const isCutOff = ({ valveStatus }: Valve) => valveStatus === ValveStatus.cutOff
export function supplyLook(kind: MeterKind, meter: Valve): StateLook {
  const { what } = kindWords[kind]
  if (isSupplying(meter)) return { text: `供${what}`, tone: 'info' }
  return isCutOff(meter) ? { text: `断${what}`, tone: 'off' } : { text: '未知', tone: 'overdue' }
}
/**
 * A meter with any other status loses the offers that ask for this, such as recharging and
 * clearing.
 */
const isKnown = ({ status }: Meter) => status === OnlineStatus.online || status === OnlineStatus.offline
const isSharedDianwate = (meter: Meter) => meter.brand === dianwate && meter.isPubDevice === 1

const electricCan = (meter: Meter, ability: MeterAbility) => meterCan('electric', meter, ability)
const waterCan = (meter: Meter, ability: MeterAbility) => meterCan('water', meter, ability)
/**
 * The comparison is strict: a main meter with 5 sub meters may still get another, one with 6 may
 * not.
 */
const MOST_SUB_METERS = 6

/** What Tuoqiang's meters are charged is known only where the platform keeps it. */
const isAdjustable = (meter: Meter, unlessTuoqiang: boolean) =>
  isKnown(meter) && (meter.brand === tuoqiang ? isOnPlatform(meter) : unlessTuoqiang)

/** In the order of the bar. */
const offers: Record<MeterKind, [Offered, name: string, when: (meter: Meter, now: number) => boolean][]> = {
  electric: [
    ['edit', '修改电表信息', m => of(m, zhifang)],
    ['powerOn', '启动供电', m => electricCan(m, 'switch') && isCutOff(m)],
    ['powerOff', '断电', m => electricCan(m, 'switch') && isSupplying(m)],
    [
      'recharge',
      '充值电量',
      m => electricCan(m, 'charge') && isPrepaid(m) && isKnown(m) && !m.isPubRoomPrepaid && !isSharedDianwate(m),
    ],
    [
      'read',
      '抄表',
      m =>
        of(m, plain) ||
        (electricCan(m, 'read') &&
          !isPrepaid(m) &&
          isKnown(m) &&
          (m.meterType === MeterRole.main || !of(m, chaoyi, lumio))),
    ],
    ['price', '修改电费单价', m => electricCan(m, 'price') && !isSharedDianwate(m)],
    ['clear', '清零', m => electricCan(m, 'charge') && isKnown(m) && isPrepaid(m)],
    ['overdraft', '修改透支额度', m => electricCan(m, 'overdraft') && isPrepaid(m) && isAdjustable(m, !isMultiRate(m))],
    [
      'paymentMode',
      '调整付费模式',
      m =>
        electricCan(m, 'paymentMode') &&
        isAdjustable(m, m.meterType !== MeterRole.sub && m.meterType !== MeterRole.outdoorUnit),
    ],
    ['allocation', '调整分摊模式', m => m.isPubDevice === 1 && !of(m, painuo, hitachi, weiliu, chenyu)],
    [
      'subMeters',
      '关联子表',
      m =>
        m.meterType === MeterRole.outdoorUnit ||
        (isOnPlatform(m) &&
          m.meterType === MeterRole.main &&
          of(m, yunding) &&
          (m.subMeterCount ?? 0) < MOST_SUB_METERS),
    ],
    ['wifi', '配网', m => isSetBlePowerLumio(m) && m.type === MeterModel.wifi],
    [
      'guarantee',
      '关闭保电模式',
      (m, now) => isOnPlatform(m) && isPrepaid(m) && !of(m, plain, hitachi) && (m.guaranteeDeadline ?? 0) > now,
    ],
    ['unbind', '解绑', () => true],
  ],
  water: [
    ['powerOff', '断水', m => waterCan(m, 'switch') && isSupplying(m)],
    ['powerOn', '启动供水', m => waterCan(m, 'switch') && isCutOff(m)],
    ['recharge', '充值水量', m => waterCan(m, 'charge') && isPrepaid(m) && isKnown(m)],
    [
      'read',
      '抄表',
      m => of(m, plain) || (waterCan(m, 'read') && m.paymentMode === PaymentMode.postpaid && isKnown(m)),
    ],
    ['price', '修改水费单价', isKnown],
    ['overdraft', '修改透支额度', m => waterCan(m, 'overdraft') && isPrepaid(m) && isKnown(m)],
    ['paymentMode', '调整付费模式', m => waterCan(m, 'paymentMode') && isKnown(m)],
    ['clear', '清零', m => waterCan(m, 'charge') && isPrepaid(m) && isKnown(m)],
    ['unbind', '解绑', () => true],
  ],
}

/**
 * `now` must be in the same unit as `guaranteeDeadline`, since the guarantee entry compares them
 * directly.
 */
export function meterOperations(kind: MeterKind, meter: Meter, held: HeldMarks, now: number) {
  // The wider type lets any offered operation be looked up, though the water marks lack some of
  // the keys.
  const marks: Partial<Record<Offered, Mark>> = meterMarks[kind]
  // The position in `offers` becomes the sort key, so the table's order is the bar's order.
  const entries = offers[kind].map(([type, name, when], sort): MenuEntry<Meter, Offered> => {
    const mark = marks[type]
    return { type, name, sort, icon: icons[type], marks: mark && [mark], when: record => when(record, now) }
  })
  return buildMenu(entries, meter, held)
}

export const mayRevoke = (kind: MeterKind, meter: Pick<Meter, 'brand' | 'runtimeMode'>): boolean =>
  kind === 'water' ? meter.brand === chaoyi : isOnPlatform(meter)

export function needsInit(meter: Meter): boolean {
  // A missing flag counts as initialised, so that meters which don't report it aren't blocked;
  // just the numbers 0 and -1 ask for initialisation.
  const { isInitialized = 1 } = parseJsonSafe<{ isInitialized?: number } | null>(meter.extraParam, {}) ?? {}
  return meter.brand === lumio && meter.type !== MeterModel.collector && [0, -1].includes(isInitialized)
}

/**
 * Serves as both the list of refusals and their wording: `clear` becomes "该设备不支持电表清零". An
 * operation without a key is not refused on this ground.
 */
const fengdianLacks: Partial<Record<MeterOperation, string>> = {
  read: '抄表',
  clear: '电表清零',
  price: '修改电费单价',
  overdraft: '修改透支额度',
  paymentMode: '调整付费模式',
}

/** What the user is told whose water meter can't do what it is offered. */
const waterOrderNames: Record<MeterOrder, string> = {
  recharge: '充值水量',
  powerOff: '水表断水',
  powerOn: '启动供水',
  clear: '水表清零',
  price: '修改水费单价',
  overdraft: '修改透支额度',
  paymentMode: '调整付费模式',
}

/** Why an operation that is offered can't start, for the meter or for one of its rooms. */
export function obstacleTo(
  type: MeterOperation,
  kind: MeterKind,
  meter: Meter,
  ofRoom = false,
): { notice: string } | { toast: string } | undefined {
  // The checks below run from the general to the particular and the first hit is what the user
  // reads, so their order decides the message.
  const isElectric = kind === 'electric'
  // A room's balance on an electric meter is kept without the vendor.
  const isFengdian = isElectric && meter.brand === fengdian && !ofRoom
  if (isFengdian && !isOnPlatform(meter) && fengdianLacks[type]) return { notice: `该设备不支持${fengdianLacks[type]}` }
  // A faulty meter can't even be unbound, as no operation is exempt here.
  if (meter.status === FAULTY) return { toast: '设备异常，请检查设备' }
  // `init` has to be exempt, or the meter could never get past this check.
  if (needsInit(meter) && !['unbind', 'sync', 'wifi', 'init'].includes(type)) return { toast: '请先初始化' }
  // Operations without a name in the table, such as `read` and `unbind`, skip this check; the `in`
  // test is also what justifies the cast.
  if (!isElectric && type in waterOrderNames && !waterObeys(meter, type as MeterOrder, ofRoom))
    return { notice: `该设备暂不支持${waterOrderNames[type as MeterOrder]}` }
  // A phone can stand in for the network at a Lumio meter, except for reading a water meter
  // outside device mode: offline, that reading passes in mode 0 and is refused in mode 9.
  const phoneReaches = of(meter, lumio) && (isElectric || type !== 'read' || isSetBlePowerLumio(meter))
  // Besides these three operations, a Fengdian recharge needs the network. For a room `isFengdian`
  // is false, so the same recharge passes offline.
  const needsNetwork = ['read', 'powerOff', 'powerOn'].includes(type)
    ? !of(meter, plain) && !phoneReaches
    : type === 'recharge' && isFengdian
  // Anything but online is refused here, an unknown status included.
  if (needsNetwork && meter.status !== OnlineStatus.online) return { notice: '离线设备不支持该操作' }
  // The overdraft counts as available: a balance of -5 with an overdraft of 5 comes to 0 and is
  // refused, with 6 it passes.
  if (type === 'powerOn' && of(meter, lumio) && isPrepaid(meter) && meter.surplusBalance + meter.overdraft <= 0)
    return { toast: '可用余额不足，请先充值' }
  // What follows reads roles and abilities of electric meters. Without this return a Lumio water
  // meter would be refused a change of payment mode by them.
  if (!isElectric) return undefined
  // Comes before the check of the abilities, so that a sub meter or outdoor unit is told the more
  // exact reason.
  if (type === 'paymentMode' && of(meter, chaoyi, lumio) && meter.meterType !== MeterRole.main)
    return { toast: `${meter.meterType === MeterRole.sub ? '子表' : '空调外机表'}仅支持后付费模式，不支持调整付费模式` }
  if (type === 'paymentMode' && refusesPaymentModeEdit(meter)) return { toast: '此设备不支持切换付费模式' }
  if (type === 'unbind' && of(meter, chaoyi, yunding) && meter.meterType === MeterRole.main && meter.isAssociate)
    return { toast: '请先解绑子表后再解绑主表' }
  return undefined
}

/** How an operation reaches the meter; "ask" leaves it to the user. */
export function roadFor(type: MeterOperation, kind: MeterKind, meter: Meter): 'network' | 'bluetooth' | 'ask' {
  // These operations may go by Bluetooth whatever the runtime mode is. The others do so just in
  // device mode, so clearing a Lumio meter of type 202 asks in mode 0 and takes the network in
  // mode 9.
  const isInEveryMode = [
    'powerOff',
    'powerOn',
    'init',
    ...(kind === 'electric' ? ['read', 'paymentMode'] : ['recharge']),
  ].includes(type)
  if (meter.brand !== lumio || !(isInEveryMode || isSetBlePowerLumio(meter))) return 'network'
  // A recharge of a meter that isn't online leaves the user no choice. Other operations still ask,
  // even offline.
  const either = type === 'recharge' && meter.status !== OnlineStatus.online ? 'bluetooth' : 'ask'
  // Water meters are told apart by model and not by their abilities; one without a type counts as
  // 0 and takes the network.
  if (kind === 'water')
    return meter.type === MeterModel.water ? 'bluetooth' : [302, 303].includes(meter.type ?? 0) ? either : 'network'
  const link = bluetoothType(meter)
  // Must precede the next check: a meter that broadcasts asks even for a change of payment mode,
  // while one with a plain Bluetooth link takes the network for it.
  if (link === 'bluetoothSwitch') return 'ask'
  if (link === 'netWork' || type === 'paymentMode') return 'network'
  // The Bluetooth model goes by Bluetooth even while it is online; other models leave the choice
  // open unless an offline recharge settles it.
  return meter.type === MeterModel.bluetooth ? 'bluetooth' : either
}
