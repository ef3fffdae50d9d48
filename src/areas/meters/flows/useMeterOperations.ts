import { Brand } from '@/areas/devices/rules/brands'
import { lazy } from '@/components/common/lazy'
import { confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import type { MeterDetail } from '../api/detail'
import { ofMeter } from '../api/kinds'
import * as api from '../api/operations'
import { AllocationMode, allocationModeNames, kindWords, paymentModeNames, type MeterKind } from '../codes'
import { isSetBlePowerLumio } from '../rules/bluetooth'
import { isOnPlatform, isPrepaid, needsInit, obstacleTo, type MeterOperation } from '../rules/operations'
import { useDeviceOperation, type DeviceOperation } from './useDeviceOperation'

const SettingsPopup = lazy(() => import('../components/MeterSettingsPopup.vue'))
const silent = { silent: true }

/** Carries out what a meter's detail offers. */
export function useMeterOperations(
  kind: MeterKind,
  meter: () => MeterDetail,
  on: { changed(): void; unbound(): void },
) {
  const { progress, chooseRoad, follow } = useDeviceOperation(kind, meter)
  const { what } = kindWords[kind]
  const byId = () => ({ id: meter().id })
  const named = () => ofMeter(kind, meter().id)
  const edit = (setting: 'overdraft' | 'paymentMode' | 'info') => openPopup(SettingsPopup, { setting, meter: meter() })

  async function run(operation: DeviceOperation) {
    const road = await chooseRoad(operation.type)
    if (!road) return
    await follow(operation, road)
    on.changed()
  }

  async function save(request: Promise<Envelope<unknown>>, done: string) {
    if (!(await okReply(request))) return false
    toast(done)
    on.changed()
    return true
  }

  const actions: Record<MeterOperation, () => Promise<unknown>> = {
    recharge: () => open('pages/smart-meter/charge-amount', { kind, ...byId() }),
    price: () => open('pages/smart-meter/modifyElectricityBill', { kind, ...byId() }),
    wifi: () => open('pages/smart-meter/wifi-setting', { meterId: meter().id }),
    subMeters() {
      const { id, brand, authAccountId = '' } = meter()
      return brand === Brand.yunding
        ? open('pages/smart-meter/bindSubMeter', {}, meter())
        : open('pages/smart-meter/selectSubMetercy', { authAccountId, from: 'detail', meterId: id })
    },

    async read() {
      const { id, brand, billingMethod } = meter()
      if (brand === Brand.plain) return open('pages/smart-meter/add-read-record', { kind, id, billingMethod })
      const choices = [
        { value: true, title: '抄表并生成账单' },
        { value: false, title: '仅抄表' },
      ]
      const asks = kind === 'electric' && (brand === Brand.lumio || brand === Brand.chaoyi)
      const needGenBill = asks ? await chooseRecord({ title: '抄表', choices }) : false
      if (needGenBill == null) return
      await run({
        ...{ type: 'read', title: '抄表', running: '正在抄表，请耐心等待···' },
        send: () => api.readMeter[kind]({ ...named(), ...(asks && { needGenBill }) }, silent),
        overBluetooth: { type: 'MeterReading', needGenBill: Number(needGenBill) },
      })
    },

    async powerOff() {
      if (!(await confirm({ title: `确定要对「${meter().fullAddress}」断${what}吗？`, danger: true }))) return
      await run({
        ...{ type: 'powerOff', title: `断${what}`, running: `正在断${what}中，请稍后···` },
        send: () => api.powerOff[kind]({ ...byId(), ...(kind === 'electric' && { valveForcePowerOff: 0 }) }, silent),
        overBluetooth: { type: 'powerOffFul' },
      })
    },

    async powerOn() {
      if (
        kind === 'electric' &&
        isPrepaid(meter()) &&
        isOnPlatform(meter()) &&
        hasMark('mk_smartDevices_electric_bdms')
      )
        return open('pages/smart-meter/setGuarantee', {}, meter())
      if (
        meter().brand !== Brand.lumio &&
        !(await confirm({ title: `确定要对「${meter().fullAddress}」启动供${what}吗？` }))
      )
        return
      await run({
        ...{ type: 'powerOn', title: `供${what}`, running: `正在供${what}中，请稍后···` },
        send: () => api.powerOn[kind](byId(), silent),
        overBluetooth: { type: 'powerOffFul' },
      })
    },

    async clear() {
      const used = `已用${what}量(${what}表读数)`
      const title = `确定要清空${what}表「 ${meter().fullAddress}」上${used}或已充值${what}量吗？`
      const tips = `该操作会清空${what}表${used}和已充值${what}量，透支额度不会清除；清空后不可恢复，请谨慎操作`
      if (!(await confirm({ title, tips, danger: true }))) return
      await run({
        ...{ type: 'clear', title: '清零读数', running: '正在清零读数，请稍后···' },
        send: () =>
          api.clearMeter[kind]({ ...named(), ...(isSetBlePowerLumio(meter()) && { sendingMethod: 0 }) }, silent),
        overBluetooth: { type: 'clear' },
      })
    },

    async overdraft() {
      const form = await edit('overdraft')
      if (!form) return
      const { overdraft = 0, comment } = form
      await run({
        ...{ type: 'overdraft', title: '修改透支额度', running: '正在修改透支额度中，请稍后···' },
        send: () => api.setOverdraft[kind]({ ...named(), overdraft, comment }, silent),
        overBluetooth: { type: 'overdraft', overdraft },
      })
    },

    async paymentMode() {
      const form = await edit('paymentMode')
      if (!form) return
      const { paymentMode, overdraft } = form
      if (
        paymentMode !== meter().paymentMode &&
        !(await confirm({ title: `确定要切换为${paymentModeNames[paymentMode]}吗？` }))
      )
        return
      const whose = kind === 'water' ? named() : { electricMeterIdList: [meter().id], sendingMethod: 0 }
      await run({
        ...{ type: 'paymentMode', title: '修改付费模式', running: '正在修改付费模式中，请稍后···' },
        send: () => api.setPaymentMode[kind]({ ...whose, paymentMode, overdraft }, silent),
        overBluetooth: { type: 'switching', paymentMode, overdraft },
      })
    },

    async edit() {
      const form = await edit('info')
      if (form) await save(api.editElectricInfo({ ...byId(), uuid: form.uuid, name: form.name }), '修改成功')
    },

    async allocation() {
      const { id, brand, paymentMode, pubAllocationMode: current } = meter()
      const hasMainMeter = brand === Brand.yunding || brand === Brand.fengdian
      const choices = [
        AllocationMode.separately,
        ...(hasMainMeter ? [AllocationMode.byMainMeter] : []),
        AllocationMode.none,
      ].map(value => ({ value, title: allocationModeNames[value]!, lines: value === current ? ['当前模式'] : [] }))
      const pubAllocationMode = await chooseRecord({ title: '调整分摊模式', choices })
      if (pubAllocationMode == null) return
      await save(
        api.setAllocationMode({ electricMeterIdList: [id], isBatchMode: false, paymentMode, pubAllocationMode }),
        '修改成功',
      )
    },

    guarantee: () =>
      confirm({
        title: '确定要关闭保电模式吗？',
        tips: '关闭后，余额不足时将自动断电',
        submit: () => save(api.endGuarantee({ ...byId(), enable: 0 }), '关闭保电模式成功'),
      }),

    async unbind() {
      const submit = async () => !!(await okReply(api.removeMeter[kind](byId())))
      const title = `确定要解绑「${meter().fullAddress}」的${what}表吗？`
      if (!(await confirm({ title, tips: '解绑后不可恢复，请谨慎操作', danger: true, submit }))) return
      toast('解绑成功')
      on.unbound()
    },

    sync: () =>
      isSetBlePowerLumio(meter()) && !needsInit(meter())
        ? run({
            ...{ type: 'sync', title: '同步', running: '数据正在同步，请耐心等待···' },
            send: () => api.starSync[kind](byId(), silent),
            overBluetooth: { type: 'syncByBlue' },
          })
        : save(api.syncMeter[kind](byId()), '同步成功'),

    init: () =>
      run({
        ...{ type: 'init', title: '初始化', running: '正在初始化，请稍后···' },
        send: () => api.starInit[kind](byId(), silent),
        overBluetooth: { type: 'init' },
      }),
  }

  async function operate(type: MeterOperation): Promise<void> {
    const obstacle = obstacleTo(type, kind, meter())
    if (!obstacle) await actions[type]()
    else if ('toast' in obstacle) toast(obstacle.toast)
    else await notice(obstacle.notice)
  }

  return { progress, operate }
}
