import { ref, shallowRef, watch } from 'vue'
import { useSubmit } from '@/components/form/useSubmit'
import { openPopup } from '@/components/overlay/dialogs'
import { emitEvent, useEvent } from '@/core/events'
import { toast, withLoading } from '@/core/feedback'
import { okReply, outcomeOf } from '@/core/request'
import { session } from '@/core/session'
import { getDevice } from '@/platform/device'
import { loadEmployee } from '@/areas/accounts/flows/employee'
import { scanEndpoints, type ScanConfirmInfo } from '@/areas/wallet/api/scan'
import { ScanResult } from '@/areas/wallet/codes'
import { isUnanswered } from '@/areas/wallet/flows/unsettled'
import { scanKindOf } from '@/areas/wallet/rules/payment'
import DeviceCheck from './DeviceCheck.vue'

export const PASSWORD_LENGTH = 6

export function useScanConfirmation(traceId: string) {
  const kind = scanKindOf(traceId)
  const endpoints = scanEndpoints[kind]
  const state = ref<ScanResult | 'loading' | 'unreachable' | 'doubtful' | 'done'>('loading')
  /** No reply came to a confirmation, and no check since has found the transaction still open. */
  let isInDoubt = false
  const info = shallowRef<ScanConfirmInfo>()
  const password = ref('')

  const scan = async () => ({
    traceId,
    empId: (session.employee.value ?? (await loadEmployee()))?.empId ?? '',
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

  async function check() {
    if (state.value === 'done') return
    const reply = await endpoints.check(await scan()).catch(() => undefined)
    const result = Object.values(ScanResult).find(known => known === Number(reply?.data)) ?? ScanResult.lapsed
    isInDoubt &&= result === ScanResult.lapsed
    if (!reply) state.value = 'unreachable'
    else if (result === ScanResult.ok) await loadInfo()
    else if (result === ScanResult.newDevice) await verifyDevice()
    // A code that is used up may have been used up by this very confirmation.
    else state.value = isInDoubt ? 'doubtful' : result
  }

  /** A gateway may turn a password away without a word: then the transaction is as open as before. */
  const tellRefusal = () => state.value === ScanResult.ok && toast('确认未成功，请重新输入安全密码')

  const { submit } = useSubmit(async () => {
    const affirmation = { ...(await scan()), securePassword: password.value }
    const wasOnline = navigator.onLine
    // A code confirms once, so a second try does no harm.
    const outcome = await withLoading(outcomeOf(endpoints.affirm(affirmation, { repeatable: true })), '正在验证中')
    password.value = ''
    const result = outcome.kind === 'done' ? Number(outcome.data) : undefined
    isInDoubt = isUnanswered(outcome, wasOnline)
    if (result === ScanResult.ok) state.value = 'done'
    else if (result === ScanResult.newDevice) void verifyDevice()
    else void check().then(() => outcome.kind === 'done' && tellRefusal())
    // The payment's own record follows a moment later.
    setTimeout(() => emitEvent('refreshPaymentDetail'), 2500)
  })

  watch(password, ({ length }) => length === PASSWORD_LENGTH && submit())
  useEvent('updatePwd', () => {
    // Digits of the former one would go out before the new one.
    password.value = ''
    void check()
  })
  void check()

  const mayHavePaid = () => state.value === 'done' || isInDoubt

  return { kind, state, info, password, check, verifyDevice, mayHavePaid }
}
