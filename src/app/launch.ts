import { loadConfiguration } from '@/areas/home/flows/configuration'
import { toast } from '@/core/feedback'
import { HOME, LOGIN, startNavigation } from '@/core/navigation'
import { startPhoneEvents } from './phoneEvents'
import { session } from '@/core/session'
import { openStorage } from '@/core/storage'
import { startTheme } from '@/core/theme'
import { exitApp } from '@/platform/app'

export async function startApp(): Promise<void> {
  await openStorage()
  startTheme()
  session.restore()
  startNavigation({
    first: () => ({ route: session.isSignedIn.value ? HOME : LOGIN }),
    unknownRoute: () => toast('该功能暂未开放'),
    exit: exitApp,
  })
  startPhoneEvents()
  void loadConfiguration()
}
