import { lazy } from '@/components/common/lazy'
import { ask, notice, openPopup, type MessageOptions } from '@/components/overlay/dialogs'
import { getSystemSwitchState } from '@/platform/radio'

let prompt: Promise<void> | undefined

/** Asks the user to turn Bluetooth on and to allow it; once, however many steps fail of it. */
export const showBluetoothPrompt = (): Promise<void> =>
  (prompt ??= notice('请打开手机蓝牙，并开启微信的蓝牙访问权限后操作').finally(() => (prompt = undefined)))

/** False while Bluetooth is off; the user has been asked to turn it on then. */
export async function requireBluetooth(): Promise<boolean> {
  const { bluetoothEnabled } = await getSystemSwitchState()
  if (!bluetoothEnabled) void showBluetoothPrompt()
  return bluetoothEnabled
}

const ProgressPopup = lazy(() => import('../components/ProgressPopup.vue'))

export interface ProgressTexts {
  running: string
  /** Under it: what the user can do meanwhile. */
  hint?: string
  /** Each is shown for a second; without its text the box just closes. */
  done?: string
  failed?: string
}

/**
 * Shows that a device is at work, and then how it ended. Answers the work's result once the box has closed. With
 * `cancel`, which has to end the work, the user needn't wait.
 */
export async function withProgress(
  work: Promise<boolean>,
  texts: ProgressTexts,
  cancel?: () => void,
): Promise<boolean> {
  let hasEnded = false
  const outcome = work.catch(() => false).finally(() => (hasEnded = true))
  await openPopup(ProgressPopup, { work: outcome, texts, mayCancel: !!cancel })
  if (!hasEnded) cancel?.()
  return outcome
}

export interface RemarkOptions extends Pick<MessageOptions, 'submit'> {
  title?: string
  /** Lines above the field. */
  subTitle?: string
  infoTitle?: string
  reasonLabel?: string
  maxlength?: number
}

/** The remark of a device or a row as the user left it, which may be empty; undefined when they cancelled. */
export function askRemark(text = '', options: RemarkOptions = {}): Promise<string | undefined> {
  const { title = '备注', subTitle, infoTitle, reasonLabel, maxlength = 50, submit } = options
  return ask({
    title,
    tips: [subTitle, infoTitle, reasonLabel].filter(Boolean).join('\n') || undefined,
    position: 'bottom',
    confirmText: '确定',
    input: { type: 'textarea', value: text, placeholder: '请输入', maxlength },
    submit,
  })
}
