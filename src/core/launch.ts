import { toast } from './feedback'
import { HOME, LOGIN, startNavigation } from './navigation'
import { session } from './session'
import { openStorage } from './storage'
import { startTheme } from './theme'

export async function startApp(): Promise<void> {
  await openStorage()
  startTheme()
  session.restore()
  startNavigation({
    first: () => ({ route: session.isSignedIn.value ? HOME : LOGIN }),
    unknownRoute: () => toast('该功能暂未开放'),
    exit: () => {},
  })
}
