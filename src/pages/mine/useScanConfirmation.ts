/*
 * Drives the confirmation of a scanned payment by password, with one state for the screen to
 * follow. A check runs at once and loads the details, opens the device check or settles the state.
 * A password of full length is then sent, and an outcome other than success leads to the device
 * check or to another check. The requests to the scan endpoints share the data that scan gathers
 * anew for each of them.
 */
import { ref, shallowRef, watch } from 'vue'
import { useSubmit } from '@/components/form/useSubmit'
import { openPopup } from '@/components/overlay/dialogs'
import { emitEvent, useEvent } from '@/core/events'
import { withLoading } from '@/core/feedback'
import { okReply, outcomeOf } from '@/core/request'
import { session } from '@/core/session'
import { getDevice } from '@/platform/device'
import { scanEndpoints, type ScanConfirmInfo } from '@/areas/wallet/api/scan'
import { ScanResult, TransactionStatus } from '@/areas/wallet/codes'
import { askStatus } from '@/areas/wallet/flows/unsettled'
import { scanKindOf } from '@/areas/wallet/rules/payment'
import DeviceCheck from './components/DeviceCheck.vue'

export const PASSWORD_LENGTH = 6

export function useScanConfirmation(traceId: string) {
  const kind = scanKindOf(traceId)
  const endpoints = scanEndpoints[kind]
  const state = ref<ScanResult | 'loading' | 'unreachable' | 'done'>('loading')
  const info = shallowRef<ScanConfirmInfo>()
  const password = ref('')

  const scan = async () => ({
    traceId,
    empId: session.employee.value?.empId ?? '',
    deviceId: (await getDevice()).deviceId,
  })

  async function loadInfo() {
    info.value = (await okReply(endpoints.info(await scan())))?.data
    state.value = info.value ? ScanResult.ok : 'unreachable'
  }

  async function verifyDevice() {
    state.value = ScanResult.newDevice
    const { deviceId } = await scan()
    if (await openPopup(DeviceCheck, { deviceId, phoneNumber: session.employee.value?.phone ?? '' })) await loadInfo()
  }

  /** A code that is used up may have been used up by this very confirmation, whose reply was lost. */
  async function isPaid() {
    // Without loaded details there is no id, and the answer is no without a request.
    const id = info.value?.transactionFlowId
    return !!id && (await askStatus(id)) === TransactionStatus.succeeded
  }

  async function check() {
    // The updatePwd event may still ask for a check after success; a payment that is done must not
    // fall back to a used-up code.
    if (state.value === 'done') return
    const reply = await endpoints.check(await scan()).catch(() => undefined)
    // A reply whose data is undefined gives NaN, which equals no known result, so it ends as
    // lapsed unless the payment turns out to be paid.
    const result = Number(reply?.data)
    if (!reply) state.value = 'unreachable'
    else if (result === ScanResult.ok) await loadInfo()
    else if (result === ScanResult.newDevice) await verifyDevice()
    else if (await isPaid()) state.value = 'done'
    else state.value = Object.values(ScanResult).find(known => known === result) ?? ScanResult.lapsed
  }

  const { submit } = useSubmit(async () => {
    const affirmation = { ...(await scan()), securePassword: password.value }
    // A code confirms once, so a second try does no harm.
    const outcome = await withLoading(outcomeOf(endpoints.affirm(affirmation, { repeatable: true })), '正在验证中')
    // Emptied whatever the outcome, so that the same six digits typed again count as a change and
    // are sent. The watch runs on the emptying too, but a length of 0 sends nothing.
    password.value = ''
    // An outcome of another kind leaves this undefined and so goes on to check, which can still
    // find the payment succeeded by its status.
    const result = outcome.kind === 'done' ? Number(outcome.data) : undefined
    if (result === ScanResult.ok) state.value = 'done'
    else void (result === ScanResult.newDevice ? verifyDevice() : check())
    // The payment's own record follows a moment later.
    setTimeout(() => emitEvent('refreshPaymentDetail'), 2500)
  })

  watch(password, ({ length }) => length === PASSWORD_LENGTH && submit())
  useEvent('updatePwd', check)
  void check()

  return { kind, state, info, password, check, verifyDevice }
}
