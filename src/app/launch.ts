/*
 * Starts the app in a fixed order: storage, theme, session and the login route come before
 * navigation, which asks for the first screen; phone events, typing and the loads follow.
 */
import { loadEmployee } from '@/areas/accounts/flows/employee'
import { loadConfiguration } from '@/areas/home/flows/configuration'
import { startTyping } from '@/components/form/typing'
import { toast } from '@/core/feedback'
import { HOME, LOGIN, registerScreens, startNavigation } from '@/core/navigation'
import { startPhoneEvents } from './phoneEvents'
import { session } from '@/core/session'
import { openStorage } from '@/core/storage'
import { startTheme } from '@/core/theme'
import LoginScreen from '@/pages/login/index.vue'
import { exitApp } from '@/platform/app'

export async function startApp(): Promise<void> {
  // The only step awaited: if it fails, nothing below runs.
  await openStorage()
  startTheme()
  session.restore()
  registerScreens({ [LOGIN]: LoginScreen })
  startNavigation({
    // The visit ends before `isSignedIn` is read, so the choice rests on the session that remains.
    first() {
      session.endVisit()
      return { route: session.isSignedIn.value ? HOME : LOGIN }
    },
    unknownRoute: () => toast('该功能暂未开放'),
    exit: () => exitApp(),
  })
  startPhoneEvents()
  startTyping()
  void loadConfiguration()
  // An app that was closed right after the sign-in may start on a screen that never asks who works here.
  if (session.isSignedIn.value && !session.employee.value) void loadEmployee()
}
