// What Lumio's cloud says about the codes on its devices, and how its meters join a network.
import {
  analyzeStarMeterInfo,
  checkStarWifi,
  registerMeter,
  type MeterAnalysis,
  type MeterCode,
} from '@/areas/binding/api/scan'
import { Brand } from '@/areas/devices/rules/brands'
import { getStarLockStatus, registerVooctDevice } from '@/areas/locks/api/binding'
import { MeterModel, MeterRole, WaterKind, type MeterKind } from '@/areas/meters/codes'
import { withRight } from '../../checks'
import { answer, fail } from '../../context'
import { flag } from '../../queries'
import { findVendorAccount } from '../devices/accounts'
import { takeAnswer } from '../devices/frames'
import { findMeter, protocolsOf } from '../meters/state'
import { bindingRights, devicesOf, isBound, newMeter } from './devices'

const ZHENGTAI = '02'

/** A number tells its model: Boming's Bluetooth meters begin with 03 or 04, and a collector says so in its code. */
function modelOf(kind: MeterKind, { deviceNo, type, deviceCode }: MeterCode): MeterModel {
  // Checked before the kind is looked at, so water meters too need 6 to 20 letters or digits.
  if (!/^[\da-z]{6,20}$/i.test(deviceNo)) fail('无法识别该设备编号，请重新扫码')
  if (kind === 'water') return MeterModel.water
  // Only wired and collector are taken from the code itself, and type goes before deviceCode. With
  // neither, Number gives NaN, nothing matches and the serial number decides: 0312345678 becomes
  // bluetooth, 1212345678 becomes wifi.
  const told = [MeterModel.wired, MeterModel.collector].find(model => model === Number(type ?? deviceCode))
  return told ?? (/^0[34]/.test(deviceNo) ? MeterModel.bluetooth : MeterModel.wifi)
}

/**
 * Works from the code alone and stores nothing. The model also goes out as text in deviceCode,
 * where modelOf can read a wired or collector model back.
 */
function analyse(kind: MeterKind, code: MeterCode): MeterAnalysis {
  const type = modelOf(kind, code)
  const { deviceNo, commProviderCode = 'BOMING' } = code
  return {
    ...{ deviceNo, type, commProviderCode, deviceCode: String(type), meterType: MeterRole.main },
    commProvider: commProviderCode === ZHENGTAI ? '正泰' : '博铭',
    firmwareProvider: commProviderCode === ZHENGTAI ? 'CHINT' : 'BOMING',
    funcSupportList:
      type === MeterModel.collector ? ['数据采集'] : ['抄表', '充值', kind === 'water' ? '开关阀' : '通断电'],
    supportedCommProtocols: protocolsOf({ type }),
  }
}

const scanHandlersOf = (kind: MeterKind) => [
  answer(analyzeStarMeterInfo[kind], ({ authAccountId, ...code }, context) => {
    // The account is optional for an analysis; it is looked up only when the client names one.
    if (authAccountId) findVendorAccount(context, authAccountId)
    return analyse(kind, code)
  }),
  answer(
    registerMeter[kind],
    ({ authAccountId, deviceNo: sn, name, paymentMode, overdraft = 0, extraInfo }, context) => {
      const { store } = context
      const { id, tenantId, brand } = findVendorAccount(context, authAccountId)
      const type = modelOf(kind, { deviceNo: sn, ...extraInfo })
      // A bound meter is found whichever company owns it, an unbound one only within the caller's
      // company. Another company's unbound record with the same serial number is therefore not
      // reused.
      const known = devicesOf(store, kind, brand).find(
        one => one.sn === sn && (isBound(one) || one.tenantId === tenantId),
      )
      // A meter that is in use stays as it is; its binding will say where.
      if (known && isBound(known)) return known.id
      const origin = { tenantId, brand, authAccountId: id, sn }
      // A meter that speaks WiFi starts offline; one with other protocols counts as online at
      // once.
      const state = { type, isOnline: !protocolsOf({ type }).includes('WiFi') }
      // Registering the same unbound meter again reuses its record, so the serial number is not
      // listed twice for the company. The model and online state are set only on a new record.
      const meter =
        store.unboundMeters.get(known?.id) ??
        store.unboundMeters.add(newMeter(store, origin, kind === 'water' ? WaterKind.cold : undefined, state))
      // Changes the stored record in place, whether new or reused, so the latest name and payment
      // settings win. The name is kept as the address.
      return Object.assign(meter, { address: name, paymentMode, overdraft }).id
    },
  ),
]

export const scanHandlers = [
  ...withRight(bindingRights.lock, [
    answer(getStarLockStatus, ({ authAccountId, deviceUid }, context) => {
      const { store } = context
      const { tenantId } = findVendorAccount(context, authAccountId)
      // The uid is raised to upper case before the comparison, so a serial number stored with
      // lower-case letters would not be found. Without a uid nothing matches and isExist is false.
      const lock = devicesOf(store, 'lock', Brand.lumio).find(
        one => one.sn === deviceUid?.toUpperCase() && (isBound(one) || one.tenantId === tenantId),
      )
      return {
        isExist: !!lock,
        isRecentOnline: lock?.isOnline,
        recentOnlineTime: lock?.isOnline ? store.now() : undefined,
      }
    }),
    answer(
      registerVooctDevice,
      ({ accountId, imei }, context) => !!findVendorAccount(context, accountId) && /^\d{15,16}$/.test(imei),
    ),
  ]),
  ...withRight(bindingRights.water, scanHandlersOf('water')),
  ...withRight(bindingRights.electric, [
    ...scanHandlersOf('electric'),
    answer(checkStarWifi, ({ meterId, pwdResCmd }, context) => {
      // The meter found is not used further; the lookup runs before the answer to the command is
      // taken.
      findMeter(context, meterId)
      return flag(!!takeAnswer(context.store, pwdResCmd).cmdResult)
    }),
  ]),
]
