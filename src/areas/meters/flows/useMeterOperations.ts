import { sumOf } from '@/areas/bills/rules/amounts'
import { Brand } from '@/areas/devices/rules/brands'
import { nameOfRoom } from '@/areas/houses/rules/identity'
import { lazy } from '@/components/common/lazy'
import { confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { isEditionBrandEnabled } from '@/core/edition'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { formatYuan, toFen } from '@/core/money'
import { okReply, type Envelope } from '@/core/request'
import { hasMark } from '@/core/session'
import type { MeterDetail, MeterRoom } from '../api/detail'
import { ofMeter } from '../api/kinds'
import * as api from '../api/operations'
import type { Setting, Settings } from '../components/MeterSettingsPopup.vue'
import { AllocationMode, allocationModeNames, kindWords, PaymentMode, paymentModeNames, type MeterKind } from '../codes'
import { isSetBlePowerLumio } from '../rules/bluetooth'
import { isOnPlatform, isPrepaid, needsInit, obstacleTo, type MeterOperation } from '../rules/operations'
import { useDeviceOperation, type DeviceOperation } from './useDeviceOperation'

const SettingsPopup = lazy(() => import('../components/MeterSettingsPopup.vue'))
const PowerOffPopup = lazy(() => import('../components/PowerOffPopup.vue'))
const silent = { silent: true }

/** Carries out what a meter's detail offers. */
export function useMeterOperations(
  kind: MeterKind,
  meter: () => MeterDetail,
  on: { changed(): void; unbound(): void },
) {
  const { progress, chooseRoad, follow, release, connect, connectType } = useDeviceOperation(kind, meter)
  const { what } = kindWords[kind]
  const byId = () => ({ id: meter().id })
  const named = () => ofMeter(kind, meter().id)
  const edit = (setting: Setting, submit?: (form: Settings) => Promise<boolean>) =>
    openPopup(SettingsPopup, { setting, meter: meter(), submit })

  /** What goes with the meter's account, where somebody has paid ahead. */
  const balanceToSettle = (balance = toFen(meter().surplusBalance)) =>
    isPrepaid(meter()) && balance ? `表上余额${formatYuan(balance)}将不再用于扣费，请核对是否已与租客结清` : ''

  async function run(operation: DeviceOperation, only?: 'network') {
    const road = only ?? (await chooseRoad(operation.type))
    if (!road) return
    const isDone = await follow(operation, road)
    // What only the phone or a new meter can tell, the gateway learns by a synchronisation. It also knows more than a meter
    // that the network doesn't reach.
    if (operation.type === 'sync' ? !!isDone === (road === 'bluetooth') : isDone && operation.type === 'init')
      await okReply(api.syncMeter[kind](byId(), silent))
    on.changed()
    return isDone
  }

  async function save(request: Promise<Envelope<unknown>>, done: string) {
    if (!(await okReply(request))) return false
    toast(done)
    on.changed()
    return true
  }

  const actions: Record<MeterOperation, (room?: MeterRoom) => Promise<unknown>> = {
    recharge(room) {
      // The recharge has a link of its own, and a meter takes only one.
      release()
      return open('pages/smart-meter/charge-amount', { kind, ...byId(), roomId: room?.id })
    },
    price: () => open('pages/smart-meter/modifyElectricityBill', { kind, ...byId() }),
    wifi() {
      // So has this.
      release()
      return open('pages/smart-meter/wifi-setting', { meterId: meter().id })
    },
    subMeters() {
      const { id, brand, authAccountId = '' } = meter()
      return brand === Brand.yunding
        ? open('pages/smart-meter/bindSubMeter', {}, meter())
        : open('pages/smart-meter/selectSubMetercy', { authAccountId, from: 'detail', meterId: id })
    },

    async read() {
      const { id, brand, billingMethod, fullAddress, houseId, deptId } = meter()
      const reading = { type: 'read', title: '抄表', running: '正在抄表，请耐心等待···' } as const
      if (brand === Brand.plain) {
        const place = { fullAddress, houseId, deptId }
        const started = await open('pages/smart-meter/add-read-record', { kind, id, billingMethod, ...place })
        const send = async () => ({ code: 200, data: started })
        return (
          started?.operationId && run({ ...reading, send, overBluetooth: { type: 'MeterReading', needGenBill: false } })
        )
      }
      const choices = [
        { value: true, title: '抄表并生成账单' },
        { value: false, title: '仅抄表' },
      ]
      const asks =
        kind === 'electric' && (brand === Brand.lumio || (brand === Brand.chaoyi && isEditionBrandEnabled(brand)))
      const needGenBill = asks ? await chooseRecord({ title: '抄表', choices }) : false
      if (needGenBill == null) return
      await run({
        ...reading,
        send: () => api.readMeter[kind]({ ...named(), ...(asks && { needGenBill }) }, silent),
        overBluetooth: { type: 'MeterReading', needGenBill },
      })
    },

    async powerOff() {
      const how = await openPopup(PowerOffPopup, { kind, meter: meter() })
      if (!how) return
      await run({
        ...{ type: 'powerOff', title: `断${what}`, running: `正在断${what}中，请稍后···` },
        send: () => api.powerOff[kind]({ ...byId(), ...(kind === 'electric' && how) }, silent),
        overBluetooth: { type: 'powerOff', ...how },
      })
    },

    async powerOn() {
      if (
        kind === 'electric' &&
        isPrepaid(meter()) &&
        isOnPlatform(meter()) &&
        hasMark('mk_smartDevices_electric_bdms')
      ) {
        // That screen reaches the meter over the network.
        release()
        return open('pages/smart-meter/setGuarantee', {}, meter())
      }
      if (
        meter().brand !== Brand.lumio &&
        !(await confirm({ title: `确定要对「${meter().fullAddress}」启动供${what}吗？` }))
      )
        return
      await run({
        ...{ type: 'powerOn', title: `供${what}`, running: `正在供${what}中，请稍后···` },
        send: () => api.powerOn[kind](byId(), silent),
        overBluetooth: { type: 'powerOn' },
      })
    },

    async clear(room) {
      const { fullAddress } = meter()
      const used = `已用${what}量(${what}表读数)`
      const question = room
        ? {
            title: `确定要清空房间「 ${fullAddress}${nameOfRoom(room.roomName)}」上的剩余${what}量吗？`,
            tips: `该操作会清空子间虚拟${what}表的剩余${what}量；清空后不可恢复，请谨慎操作`,
          }
        : {
            title: `确定要清空${what}表「 ${fullAddress}」上${used}或已充值${what}量吗？`,
            tips: `该操作会清空${what}表${used}和已充值${what}量，透支额度不会清除；清空后不可恢复，请谨慎操作`,
          }
      const isCut = !room && isPrepaid(meter()) && meter().overdraft <= 0
      const tips = `${question.tips}${isCut ? `\n清零后没有余额和透支额度，会断${what}，充值后恢复` : ''}`
      if (!(await confirm({ ...question, tips, danger: '清零' }))) return
      const cleared = { ...named(), ...(room && { isAllocation: 1 as const, houseId: room.id }) }
      const clearing: DeviceOperation = {
        ...{ type: 'clear', title: '清零读数', running: '正在清零读数，请稍后···' },
        send: () =>
          api.clearMeter[kind](
            { ...cleared, ...(kind === 'electric' && isSetBlePowerLumio(meter()) && { sendingMethod: 0 }) },
            silent,
          ),
        // This would have the gateway clear a water meter itself.
        ...(kind === 'electric' && { announce: () => api.clearMeter[kind]({ ...cleared, sendingMethod: 1 }) }),
        overBluetooth: { type: 'clear' },
      }
      // A phone can't say which room of a water meter is meant, and would clear them all.
      await run(clearing, kind === 'water' && room ? 'network' : undefined)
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
      async function isAgreed({ paymentMode, overdraft = 0 }: Settings) {
        if (paymentMode === meter().paymentMode) return true
        const isCut = paymentMode === PaymentMode.prepaid && meter().surplusBalance + overdraft <= 0
        const tips = isCut
          ? `余额与透支额度合计不足，切换后将立即断${what}，充值后恢复。需要继续供${what}时，请先填写透支额度。`
          : balanceToSettle()
        return confirm({
          title: `确定要切换为${paymentModeNames[paymentMode]}吗？`,
          tips,
          danger: isCut && `切换并断${what}`,
        })
      }
      if (kind === 'water')
        return edit('paymentMode', async form => {
          const { paymentMode, overdraft } = form
          return (
            (await isAgreed(form)) &&
            save(api.setPaymentMode.water({ ...named(), paymentMode, overdraft }), '切换付费模式成功')
          )
        })
      const form = await edit('paymentMode', isAgreed)
      if (!form) return
      const { paymentMode, overdraft } = form
      const change = { electricMeterIdList: [meter().id], sendingMethod: 0, paymentMode, overdraft }
      await run({
        ...{ type: 'paymentMode', title: '修改付费模式', running: '正在修改付费模式中，请稍后···' },
        send: () => api.setPaymentMode.electric(change, silent),
        announce: () => api.setPaymentMode.electric(change),
        overBluetooth: { type: 'switching', paymentMode, overdraft },
        isDoneAtOnce: !isSetBlePowerLumio(meter()),
      })
    },

    edit: () => edit('info', ({ uuid, name }) => save(api.editElectricInfo({ ...byId(), uuid, name }), '修改成功')),

    async allocation() {
      const { id, brand, paymentMode, pubAllocationMode: current, roomList = [] } = meter()
      const hasMainMeter = brand === Brand.yunding || brand === Brand.fengdian
      const choices = [
        AllocationMode.separately,
        ...(hasMainMeter ? [AllocationMode.byMainMeter] : []),
        AllocationMode.none,
      ].map(value => ({ value, title: allocationModeNames[value]!, lines: value === current ? ['当前模式'] : [] }))
      const set = (pubAllocationMode: AllocationMode) =>
        save(
          api.setAllocationMode({ electricMeterIdList: [id], isBatchMode: false, paymentMode, pubAllocationMode }),
          '修改成功',
        )
      // What one room owes takes nothing from what another has paid.
      const tips = balanceToSettle(sumOf(roomList, ({ surplusBalance }) => Math.max(toFen(surplusBalance), 0)))
      const isAgreed = async (mode: AllocationMode) =>
        mode !== AllocationMode.none ||
        !tips ||
        confirm({ title: `确定要切换为${allocationModeNames[mode]}吗？`, tips })
      // A refused one can be chosen otherwise at once.
      let chosen: AllocationMode | null | undefined
      do chosen = await chooseRecord({ title: '调整分摊模式', choices })
      while (chosen != null && !((await isAgreed(chosen)) && (await set(chosen))))
    },

    guarantee: () =>
      confirm({
        title: '确定要关闭保电模式吗？',
        tips: '关闭后，余额不足时将自动断电',
        confirmText: '关闭',
        submit: () => save(api.endGuarantee({ ...byId(), enable: 0 }), '关闭保电模式成功'),
      }),

    async unbind() {
      const submit = async () => !!(await okReply(api.removeMeter[kind](byId())))
      const title = `确定要解绑「${meter().fullAddress}」的${what}表吗？`
      const gone = balanceToSettle() || '抄表记录将一并删除，请核对未结清的用量是否已生成账单'
      const tips = `${gone}\n解绑后不可恢复，请谨慎操作`
      if (!(await confirm({ title, tips, danger: '解绑', submit }))) return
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

  async function unlessHindered(type: MeterOperation, act: () => Promise<unknown>, room?: MeterRoom): Promise<void> {
    const obstacle = obstacleTo(type, kind, meter(), !!room)
    if (!obstacle) await act()
    else if ('toast' in obstacle) toast(obstacle.toast)
    else await notice(obstacle.notice)
  }

  /** With a room, it concerns only that room of a shared meter. */
  const operate = (type: MeterOperation, room?: MeterRoom) => unlessHindered(type, () => actions[type](room), room)

  /** The price alone, without its extra fees. */
  const changeUnitPrice = () =>
    unlessHindered('price', () =>
      edit('unitPrice', ({ unitPrice, comment }) =>
        save(
          api.setUnitPrice.electric({ electricMeterIdList: [meter().id], unitPrice, comment }),
          '新电费单价设置成功',
        ),
      ),
    )

  return { progress, operate, changeUnitPrice, connect, connectType }
}
