import { computed, onScopeDispose, ref } from 'vue'
import { getSecurityFactor, sendVerifyCode } from '@/core/api/smsCode'
import { toast } from '@/core/feedback'
import { isOk } from '@/core/request'
import { buildSettings } from '@/core/settings'

const WAIT = 60

/** What a request that has a code sent must carry. */
export async function securityFactor() {
  const { data } = await getSecurityFactor({ apiKey: buildSettings.apiKey, ts: Date.now() })
  return { apiFactor: data?.factor, apiSecurityKey: data?.securityKey }
}

/** The common way to have a code sent. */
export const requestSmsCode = async (phoneNumber: string) =>
  sendVerifyCode({ phoneNumber, ...(await securityFactor()) })

interface SmsCodeOptions {
  /** Follows the seconds while the control counts down. */
  waitingText?: string
  /** For codes that come by another way than the common one. It answers nothing where none was sent. */
  request?: (phone: string) => Promise<unknown>
  /** Where none was sent, the next may be asked for at once. */
  retriesAtOnce?: boolean
  sentText?: string
  /** The control's text once a code has been sent. */
  againText?: string
}

/**
 * Has a verification code sent and counts down until the next may be asked for,
 * most often whatever came of the first. The caller checks the number before.
 */
export function useSmsCode(phone: () => string, options: SmsCodeOptions = {}) {
  const { waitingText = 's后重新获取', request, sentText = '短信发送成功，请注意接收！' } = options
  const idleText = ref('获取验证码')
  const seconds = ref(0)
  /** A number that was mistyped doesn't keep the right one waiting. */
  const asked = ref('')
  let timer: ReturnType<typeof setInterval> | undefined

  function stop() {
    clearInterval(timer)
    seconds.value = 0
  }

  // By the clock: timers stand still while the app is in the back, and that is where the code is read.
  function countDown() {
    stop()
    asked.value = phone()
    const end = Date.now() + WAIT * 1000
    seconds.value = WAIT
    timer = setInterval(() => {
      seconds.value = Math.ceil((end - Date.now()) / 1000)
      if (seconds.value <= 0) stop()
    }, 250)
  }

  async function send(): Promise<void> {
    if (isWaiting.value) return
    countDown()
    const isSent = request ? await request(phone()).catch(() => false) : isOk(await requestSmsCode(phone()))
    if (isSent) {
      toast(sentText)
      idleText.value = options.againText ?? idleText.value
    } else if (options.retriesAtOnce) stop()
  }

  onScopeDispose(stop)
  const isWaiting = computed(() => seconds.value > 0 && phone() === asked.value)
  const text = computed(() => (isWaiting.value ? seconds.value + waitingText : idleText.value))
  return { send, stop, isWaiting, text }
}
