/*
 * Builds the directions to device screens: locks, meters, entrances, vendor accounts and
 * installation reports. Screens that a query can open get just the query; those that depend on
 * earlier input get a walk from a screen before them. Sample devices are looked up when the
 * function is called, but the functions placed inside walks run later, in step order, to prepare
 * the store or to wait for a result on the screen.
 */
import { RuntimeMode } from '@/areas/devices/codes'
import { Brand } from '@/areas/devices/rules/brands'
import { LockNetwork } from '@/areas/locks/codes'
import { customerOf } from '../../backend/areas/people/customers'
import { currentContract } from '../../backend/areas/tenantContracts/actions'
import { configure, on } from '../../backend/core/companySettings'
import type { Store } from '../../backend/store'
import { expect, type App } from '../app'
import { first, type Samples } from './samples'
import { at, type Ways } from './way'

export function deviceWays(store: Store, { house, site, contract, openBill, vendor }: Samples): Ways {
  const lock = { id: 'lock_h2' }
  // Comes from the current contract of h2, the home of the sample lock, because
  // authorizationDetail is reached by tapping this name on that lock's page.
  const tenant = customerOf(store, currentContract(store, 'h2')!).name
  const lockDetail = at('plugin/smartDoorLockDetail', lock)
  const meter = { id: 'electric_h2' }
  // Account and brand have to agree: both use 99, as do the brand picked in the lock batch and the
  // unbound lock whose serial number is typed in.
  const lumio = { authAccountId: vendor(99), brand: 99 }
  const wifi = { meterId: meter.id }
  const pass = first(store.passes)
  const guard = { id: pass.guardId, businessId: pass.guardId }
  const deviceContract = { id: first(store.deviceContracts).id }
  const lockBinding = at('smart-device/singleBinding', { ...site('h4'), kind: 'lock' })
  // Limits the match to buttons inside the open sheet, so the same brand name elsewhere on the
  // page is not hit. brand('Lumio') gives .sheet button:has-text("Lumio").
  const brand = (name: string) => `.sheet button:has-text("${name}")`
  // Ends by opening a field within an article, which is selectDevice itself. Walks that type a
  // code by hand go on from there.
  const lockBatch = [
    at('smart-device/batchBinding', { kind: 'lock' }),
    '品牌',
    brand('Lumio'),
    '[class] article .form-field',
  ]
  // Stops with the brand list open, since the two walks that use it pick different brands and so
  // end on different screens.
  const meterBatch = [at('smart-device/batchBinding', { kind: 'electric' }), '品牌']
  // Needs a Wi-Fi lock of brand 99. The longer walks differ in the password: 12345678 leads to
  // configLoading and 87654321 to errorConfigNetwork.
  const network = [
    at('plugin/smartDoorLockDetail', {
      id: first(store.doorLocks, lock => lock.brand === 99 && lock.type === LockNetwork.wifi).id,
    }),
    '更多',
    '配置网络',
  ]
  // Doubles as the query for add-read-record, so billingMethod is passed along with the id and
  // must equal the value in the search condition.
  const readByHand = {
    id: first(store.meters, ({ brand, water, billingMethod }) => brand === Brand.plain && !water && billingMethod === 2)
      .id,
    billingMethod: 2,
  }
  // Submits a reading, then opens the meter's records and a card there, so the record shown exists
  // because of this walk. Two walks use the same meter with their own values: after 9000, a
  // reading of 9100 is 100 higher.
  const reading = (value: number) => [
    at('smart-meter/add-read-record', readByHand),
    `底数=${value}`,
    '确认',
    at('smart-meter/detail', { id: readByHand.id }),
    '抄表记录',
    '.list-card',
  ]
  // Keeps the record itself and not just its id, because cutOff writes to this object.
  const onPlatform = first(
    store.meters,
    ({ water, paymentMode, runtimeMode }) => !water && paymentMode === 1 && runtimeMode === RuntimeMode.platform,
  )
  // Marks the meter as cut off just before its detail page is visited, so the button that starts
  // the supply can be found there. The mark is not taken back afterwards.
  const cutOff = () => Object.assign(onPlatform, { isCutOff: true })
  // Has to be the first step of its walk: the recharge screen must open with this setting already
  // in the store for the final confirmation to lead to setCostBearer.
  const payFirst = () => configure(store, { decisions: { SMART_DEVICES_RECHARGE_COST_SYNC: on({ list: [2] }) } })
  // A step that waits instead of acting. After 100 is entered the screen has to show 125, and the
  // assertion retries until it does, so the next tap cannot run ahead of the calculated amount.
  const priced = ({ screen }: App) => expect(screen).toContainText('125')
  const recharge = [at('smart-meter/charge-amount', meter), '充值金额=100', priced]
  // For viewSubtable the id is the pid of a sub-meter, so the screen opens on the parent and not
  // on the meter that was found.
  return {
    'smart-account/addAccount': { brand: 1 },
    'smart-account/detail': { id: vendor(1) },
    'smart-account/guidance': { brand: 1, guidanceType: 1 },
    'smart-device/singleBinding': [lockBinding],
    'smart-device/batchBinding': { kind: 'electric' },
    'smart-device/selectDevice': lockBatch,

    'plugin/smartDoorLockDetail': lock,
    'plugin/authorizationDetail': [lockDetail, tenant],
    'plugin/nearDoorLock': { ...lumio, ...site('h4') },
    'plugin/bindByInput': [at('plugin/nearDoorLock', { ...lumio, ...site('h4') }), '+ 点击绑定'],
    'smartDoorLock/doorLockInfo': [...lockBatch, '输入编码'],
    'smartDoorLock/doorLockSet': lock,
    'smartDoorLock/editPassword': lock,
    'smartDoorLock/modifyInfokjx': { lockInfoId: 'lock_h9', custName: '大门' },
    'smartDoorLock/modifyInfoLeqi': { authAccountId: vendor(26), type: 'add' },
    'smartDoorLock/deviceList': { authAccountId: first(store.lockGateways).authAccountId },
    'smartDoorLock/addAuthorization': { ...lock, ...house },
    'smartDoorLock/occupantsManage': { id: house.houseId, housePid: house.housePid },
    'smartDoorLockSubcontract/EditAdminPwdLm': { lockInfoId: lock.id },
    'smartDoorLockSubcontract/configfrequency': lock,
    'smartDoorLockSubcontract/uploadPhoto': { authId: first(store.lockAuths).id },
    'smartDoorLockSubcontract/equipmentTipRqCode': lumio,
    'smartDoorLockSubcontract/equipmentBindingSuccess': [
      ...lockBatch,
      '输入编码',
      `请输入门锁编码=${first(store.unboundLocks, ({ brand }) => brand === 99).sn}`,
      '确定',
    ],
    'smartDoorLockSubcontract/equipmentTipZero': network,
    'smartDoorLockSubcontract/configWifiList': [...network, '确定'],
    'smartDoorLockSubcontract/configLoading': [...network, '确定', 'Halvik-2.4G', '密码=12345678', '下一步'],
    'smartDoorLockSubcontract/errorConfigNetwork': [...network, '确定', 'Halvik-2.4G', '密码=87654321', '下一步'],

    'smart-meter/detail': meter,
    'smart-meter/charge-amount': meter,
    'smart-meter/add-bill-meter': [...recharge, '[role=switch]'],
    'smart-meter/setCostBearer': [payFirst, ...recharge, '确定充值'],
    'smart-meter/offlinePayment': { billId: openBill },
    'smart-meter/add-read-record': readByHand,
    'smart-meter/read-record-detail': reading(9000),
    'smart-meter/add-bill-meter-cb': [...reading(9100), '生成账单'],
    'smart-meter/choosePower': { buildingInfoId: 'p1b1', isGenBill: 1, isIntoRecentBill: 0 },
    'smart-meter/modifyElectricityBill': meter,
    'smart-meter/setGuarantee': [cutOff, at('smart-meter/detail', { id: onPlatform.id }), '启动供电'],
    'smart-meter/viewSubtable': { id: first(store.meters, ({ water, pid }) => !water && pid).pid! },
    'smart-meter/selectSubMetercy': { authAccountId: vendor(4) },
    'smart-meter/meterInfo': [...meterBatch, brand('超仪'), '批量设置单价'],
    'smart-meter/meterInfoZf': [...meterBatch, brand('智房'), '[class] article .form-field'],
    'smart-meter/bindSubMeter': [at('smart-meter/detail', { id: 'electric_h13' }), '更多', '关联子表'],
    'smart-meter/scanBindPower': { ...lumio, ...site('h3') },
    'smart-meter/power-bind': [
      at('smart-meter/scanBindPower', { ...lumio, ...site('h3') }),
      '开始扫描',
      '输入二维码或条形码的内容=http://m/260700112233',
      '确定',
    ],
    'smart-meter/wifi-setting': wifi,
    'smart-meter/bindWifi': wifi,
    'smart-meter/bindWifiIng': [at('smart-meter/bindWifi', wifi), 'Halvik-2.4G', '密码=12345678', '下一步'],
    'smart-meter/bindWifiError': wifi,
    'contractExd/rechargeRecord': { contractId: contract },
    'contractExd/consumptionRecord': { contractId: contract },
    'contractExd/rechargeFee': { contractId: contract, accountType: 1, deptId: 'd111', contractSigner: tenant },

    'smart-entrance/detail': guard,
    'smart-entrance/openDetail': [at('smart-entrance/detail', guard), '通行记录', '.list-card'],
    'smart-entrance/authEntrance': guard,
    'smart-entrance/occupantsManage': { id: house.houseId },
    'smart-entrance/authEntranceDetail': { ...guard, authId: pass.id },
    'smart-entrance/uploadPhoto': { authId: pass.id },
    'reportingInstallation/detail': { id: first(store.deviceReports).id },
    'reportingInstallation/add': { bizId: 'invite_1' },
    'reportingInstallation/device/detail': deviceContract,
    'reportingInstallation/device/waterList': { id: first(store.deviceStages).id, occurredMoney: 29_000 },
  }
}
