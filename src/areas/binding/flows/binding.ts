import { withProgress } from '@/areas/devices/flows/prompts'
import { bindRefusal } from '@/areas/devices/rules/binding'
import { Brand } from '@/areas/devices/rules/brands'
import type { AllocationMode } from '@/areas/meters/codes'
import { getStarLockStatus, registerVooctDevice } from '@/areas/locks/api/binding'
import { confirm, notice } from '@/components/overlay/dialogs'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { bindDevice } from '../api/binding'
import { vendorSyncs } from '../api/vendors'
import { deviceNouns } from '../codes'
import type { Choice } from '../rules/descriptors'
import { singleRequest, type Filling } from '../rules/requests'
import { leqiChoice, vendorOf, type Source } from '../rules/vendors'
import type { DevicePicking } from '../screens'

export const pickDevices = (picking: DevicePicking): Promise<Choice[] | undefined> =>
  open(vendorOf(picking.source).picker!.route, {}, picking)

/** Writes the chosen device into what is being filled in; going back changes nothing. */
export async function pickInto(target: { device?: Choice }, picking: DevicePicking): Promise<void> {
  const devices = await pickDevices({ ...picking, chosen: target.device && [target.device] })
  if (devices) target.device = devices[0]
}

export async function enterLeqiLock({ account }: Source, filling: Filling): Promise<void> {
  const before = { ...filling.device?.fields, remark: filling.remark }
  const entry = await open('pages/smartDoorLock/modifyInfoLeqi', { authAccountId: account.id, type: 'add' }, before)
  if (entry) update(filling, { device: leqiChoice(entry), remark: entry.remark })
}

/** Asks the vendors that can confirm a lock's number; undefined when no answer came. Whatever isn't true the user is told. */
export async function isKnownToVendor({ kind, account }: Source, number: string): Promise<boolean | undefined> {
  if (kind === 'lock' && account.brand === Brand.lumio) {
    const reply = await okReply(getStarLockStatus({ authAccountId: account.id, deviceUid: number }))
    if (reply && !reply.data?.isExist) toast('未找到设备')
    return reply && !!reply.data?.isExist
  }
  if (account.brand !== Brand.vooct) return true
  const reply = await okReply(registerVooctDevice({ accountId: account.id, imei: number }))
  if (reply && !reply.data) toast('厂商未确认该IMEI，请核对')
  return reply && !!reply.data
}

/**
 * What was scanned or chosen from the vendor's list needs no confirming. Vooct has to take a number before it is bound;
 * where another vendor can't be asked, the binding itself tells.
 */
export const isConfirmed = async (source: Source, device: Choice | undefined): Promise<boolean> =>
  !device?.isTyped || ((await isKnownToVendor(source, device.key)) ?? source.account.brand !== Brand.vooct)

/** What is entered for a device holds for one account alone; asked before it goes with another. */
export const askToReplace = (entered: string): Promise<boolean> =>
  confirm({ title: '确定更换吗？', tips: `已填写的${entered}尚未绑定，更换后需重新填写`, confirmText: '更换' })

function doneText({ kind, account }: Source, { lockId }: Filling): string {
  if (kind !== 'lock') return '绑表成功!'
  if (account.brand === Brand.vooct) return '绑锁成功!'
  return lockId ? '修改成功' : '绑定成功'
}

/**
 * Binds one device and tells the user how it went. `deviceId` is missing when the device is in use elsewhere; the
 * whole answer when the request failed, and the user can try again.
 */
export async function bindOne(
  source: Source,
  filling: Filling,
  pubAllocationMode?: AllocationMode,
): Promise<{ deviceId?: string } | undefined> {
  const result = (await okReply(bindDevice[source.kind](singleRequest(source, filling, pubAllocationMode))))?.data
  if (!result) return undefined
  if (result.isSuccess) toast(doneText(source, filling))
  else await notice({ ...bindRefusal(result, deviceNouns[source.kind]), icon: 'warning' })
  return result.isSuccess ? { deviceId: result.deviceId } : {}
}

/** The same for the lock of a batch's row, which takes it once it is on the door. */
export async function bindRow(source: Source, row: Filling, entered: Pick<Filling, 'device'> & Partial<Filling>) {
  const outcome = await bindOne(source, { ...row, ...entered })
  if (outcome?.deviceId) update(row, entered, { lockId: outcome.deviceId })
  return outcome
}

export const canSync = (source: Source): boolean => !!vendorSyncs[vendorOf(source).code]

/** Has the account's devices fetched from the vendor. */
export function syncDevices(source: Source): Promise<boolean> {
  const request = vendorSyncs[vendorOf(source).code]!({ id: source.account.id })
  const failed = source.account.brand === Brand.hitachi ? '日立同步本地数据失败！' : undefined
  return withProgress(okReply(request).then(Boolean), { running: '正在同步设备...', done: '同步成功', failed })
}
