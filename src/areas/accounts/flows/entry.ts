import { loadEmployee } from './employee'
import { HOME, LOGIN, open, relaunch } from '@/core/navigation'
import { resumePush } from '@/areas/messages/flows/task'
import { session, type LoginResult } from '@/core/session'
import { storage } from '@/core/storage'
import { emptyCache } from '@/platform/files'

const REPORT_KEY = 'reportingInstallationId'

/** Remembers an installation report that a link asked for, until somebody is signed in. */
export function keepInstallationReport(id: string): void {
  storage.set(REPORT_KEY, id)
}

/** Home, and on top of it what the user was on the way to: an installation report, or a tapped notification. */
export function enterApp(): void {
  const reportId = storage.get<string>(REPORT_KEY)
  storage.remove(REPORT_KEY)
  relaunch(HOME)
  if (reportId) void open('pages/reportingInstallation/add', { bizId: reportId })
  else void resumePush()
}

/** Every successful sign-in ends here. */
export function enterWith(result: LoginResult): void {
  if (!session.adopt(result)) return relaunch('pages/register/enterpriseList')
  enterApp()
  // Home asks for it too, but the user may stand on another screen by now.
  void loadEmployee()
}

/** The one way out: nothing of the session stays, and nothing leads back. */
export function signOut(): void {
  session.end()
  void emptyCache()
  relaunch(LOGIN)
}
