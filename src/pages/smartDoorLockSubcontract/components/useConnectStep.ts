import { requireBluetooth, withProgress } from '@/areas/devices/flows/prompts'
import { useLockLink } from '@/areas/locks/bluetooth/useLockLink'
import { nearLockHint } from '@/areas/locks/flows/sync'
import { useScreen } from '@/core/navigation'
import { radio } from '@/platform/radio'

/** Makes sure that the lock can be reached before the user looks for a network and types its password. */
export function useConnectStep() {
  const { input, redirect } = useScreen<'pages/smartDoorLockSubcontract/equipmentTipZero'>({ needsInput: true })
  const linkTo = useLockLink()
  const setup = { lock: input.lock }

  async function connect(): Promise<void> {
    if (!(await requireBluetooth())) return
    const link = linkTo(input.lock)
    const work = link.waitConnected().then(() => link.isConnected)
    let isCancelled = false
    const isConnected = await withProgress(work, { running: '正在连接门锁...', hint: nearLockHint() }, () => {
      isCancelled = true
      link.release()
    })
    if (isCancelled) return
    if (!isConnected) redirect('pages/smartDoorLockSubcontract/errorTipZero', {}, setup)
    else if (radio.platformType === 'ios') redirect('pages/smartDoorLockSubcontract/networkConfigIOS', {}, setup)
    else redirect('pages/smartDoorLockSubcontract/configWifiList', {}, setup)
  }

  return { connect, showTip: () => redirect('pages/smartDoorLockSubcontract/equipmentTipZero', {}, setup) }
}
