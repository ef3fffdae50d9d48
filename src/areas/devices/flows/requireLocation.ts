import { confirm } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { visitAppSettings } from '@/platform/app'
import { mayLocate } from '@/platform/location'

/** True once the app may look for devices nearby. Who has refused that is led to the settings, and asked again on their return. */
export async function requireLocation(): Promise<boolean> {
  const allowed = await mayLocate()
  if (allowed.ok) return true
  if (allowed.reason === 'denied') {
    if (!(await confirm({ tips: '检测到您没打开获取定位功能权限，是否去设置打开？' }))) return false
    if ((await visitAppSettings()).ok) return requireLocation()
  }
  toast('请检查定位功能是否打开')
  return false
}
