import { toast } from '@/core/feedback'
import { storage } from '@/core/storage'
import { askForNotifications, openNotificationSettings } from '@/platform/push'
import { confirm, nothingAsked } from '@/components/overlay/dialogs'

const PROMPTED = 'notifyPermissionsPrompted'

/** Once per installation, invites somebody who refused notifications to allow them in the phone's settings. */
export async function checkNotifyPermission(): Promise<void> {
  const permission = await askForNotifications()
  if (!permission.ok || permission.value !== 'refused' || storage.get<boolean>(PROMPTED)) return
  await nothingAsked()
  storage.set(PROMPTED, true)
  const agreed = await confirm({
    title: '通知权限开启提醒',
    tips: '您还没有开启通知权限，无法接受到消息通知，请前往设置！',
    confirmText: '去设置',
    cancelText: '',
  })
  if (agreed && !(await openNotificationSettings()).ok) toast('无法打开系统设置，请在设置中开启通知权限')
}
