import { loadConfiguration } from './configuration'
import { toast } from './feedback'
import { HOME, LOGIN, startNavigation } from './navigation'
import { startPhoneEvents } from './phoneEvents'
import { session } from './session'
import { openStorage } from './storage'
import { startTheme } from './theme'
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
