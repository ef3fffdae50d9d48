// What Lumio's cloud says about the codes on its devices, and how its meters join a network.
import {
  analyzeStarMeterInfo,
  checkStarWifi,
  getStarWifiCmd,
  registerMeter,
  type MeterAnalysis,
  type MeterCode,
} from '@/areas/binding/api/scan'
import { Brand } from '@/areas/devices/rules/brands'
import { getStarLockStatus, registerVooctDevice } from '@/areas/locks/api/binding'
import { MeterModel, MeterRole, PaymentMode, WaterKind, type MeterKind } from '@/areas/meters/codes'
import { withRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { flag } from '../../queries'
import { findVendorAccount } from '../devices/accounts'
import { beginCommand, takeAnswer, WIFI_PASSWORD } from '../devices/frames'
import { findMeter, protocolsOf } from '../meters/state'
import { bindingRights, devicesOf, isBound, newMeter } from './devices'

const ZHENGTAI = '02'

/** A number tells its model: Boming's Bluetooth meters begin with 03 or 04, and a collector says so in its code. */
function modelOf(kind: MeterKind, { deviceNo, type, deviceCode }: MeterCode): number {
  if (!/^[\da-z]{6,20}$/i.test(deviceNo ?? '')) fail('无法识别该设备编号，请重新扫码')
  if (kind === 'water') return MeterModel.water
  const told = [MeterModel.wired, MeterModel.collector].find(model => model === Number(type ?? deviceCode))
  return told ?? (/^0[34]/.test(deviceNo) ? MeterModel.bluetooth : MeterModel.wifi)
}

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
    findVendorAccount(context, authAccountId)
    return analyse(kind, code)
  }),
  answer(
    registerMeter[kind],
    ({ authAccountId, deviceNo: sn, name, paymentMode, overdraft = 0, extraInfo }, context) => {
      const { store } = context
      const { id, tenantId, brand } = findVendorAccount(context, authAccountId)
      if (brand !== Brand.lumio) fail('该账号不属于此品牌')
      if (paymentMode !== PaymentMode.prepaid && paymentMode !== PaymentMode.postpaid) fail('请选择付费模式')
      if (!(overdraft >= 0 && overdraft <= 999)) fail('透支额度不能大于999')
      const type = modelOf(kind, { deviceNo: sn, ...extraInfo })
      const known = devicesOf(store, kind, brand).find(
        one => one.sn === sn && (isBound(one) || one.tenantId === tenantId),
      )
      // A meter that is in use stays as it is; its binding will say where.
      if (known && isBound(known)) return known.id
      const origin = { tenantId, brand, authAccountId: id, sn }
      const state = { type, isOnline: !protocolsOf({ type }).includes('WiFi') }
      const meter =
        store.unboundMeters.get(known?.id) ??
        store.unboundMeters.add(newMeter(store, origin, kind === 'water' ? WaterKind.cold : undefined, state))
      return Object.assign(meter, { address: name || fail('请输入安装地址'), paymentMode, overdraft }).id
    },
  ),
]

const WIFI_SCENE = 7

function wifiMeter(context: Context, id: string) {
  const meter = findMeter(context, id)
  return protocolsOf(meter).includes('WiFi') ? meter : fail('此设备不支持Wi-Fi')
}

export const scanHandlers = [
  ...withRight(bindingRights.lock, [
    answer(getStarLockStatus, ({ authAccountId, deviceUid }, context) => {
      const { store } = context
      const { tenantId } = findVendorAccount(context, authAccountId)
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
    answer(getStarWifiCmd, ({ meterId, ssid, pwd }, context) => {
      wifiMeter(context, meterId)
      if (!ssid || !pwd) fail('请输入Wi-Fi名称和密码')
      const frame = () => beginCommand(context.store, { scene: WIFI_SCENE, finish() {} })
      const [name, password] = [frame(), frame()]
      return { ssidResCmd: name.content, pwdResCmd: password.content, seq: name.traceId }
    }),
    answer(checkStarWifi, ({ meterId, pwd, ssidResCmd, pwdResCmd }, context) => {
      const meter = wifiMeter(context, meterId)
      const results = [ssidResCmd, pwdResCmd].map(hex => takeAnswer(context.store, hex).cmdResult)
      const hasJoined = results.every(Boolean) && pwd === WIFI_PASSWORD
      if (hasJoined) meter.isOnline = meter.isNetworkConfigured = true
      return flag(hasJoined)
    }),
  ]),
]
