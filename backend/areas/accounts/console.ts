import { qrCodeLoginAuth } from '@/areas/accounts/api/account'
import { answer, answerLink, fail } from '../../context'
import type { Store } from '../../store'
import { startSession } from './sessions'

/** What the scanned text holds before the id. */
const MARKER = '/loginqrcode/emp/'

/**
 * Decisions that nobody takes on the phone: the company's administrator takes them in the
 * web console, or the platform does. Here whoever opens the link does.
 */
export function askForDecision(store: Store, question: string, decide: (isAccepted: boolean) => void): void {
  store.send({ text: question, decision: `/gateway/isc/console/decide/${store.accounts.decisions.issue(decide)}` })
}

export const consoleHandlers = [
  answerLink('/isc/console/decide/:key', ({ key, refuse }: { key: string; refuse?: string }, { store }) => {
    const decide = store.accounts.decisions.take(key) ?? fail('该申请已处理')
    decide(!refuse)
  }),

  /** The console shows the text as a QR code and then asks for the outcome until the phone has agreed. */
  answerLink('/isc/console/start_sign_in', (_query: object, { store }) => {
    const traceId = store.accounts.consoleTraces.issue({})
    return { traceId, text: `${MARKER}${traceId}` }
  }),
  answerLink('/isc/console/poll_sign_in', ({ traceId }: { traceId: string }, { store }) => {
    const { accounts, consoleTraces, employees } = store.accounts
    const trace = consoleTraces.read(traceId) ?? fail('二维码已失效，请刷新')
    if (!trace.empId) return { isGrant: 0 }
    consoleTraces.take(traceId)
    const { accountId, tenantId } = employees.find(({ empId }) => empId === trace.empId)!
    return {
      isGrant: 1,
      ...startSession(
        store,
        accounts.find(({ id }) => id === accountId)!,
        tenantId,
      ),
    }
  }),

  answer(qrCodeLoginAuth, ({ traceId, loginId }, { store, me }) => {
    if (loginId !== me.employee.empId) fail('只能确认本人的登录')
    const trace = store.accounts.consoleTraces.read(traceId)
    if (!trace || trace.empId) fail('二维码已失效，请刷新后重新扫描')
    trace.empId = me.employee.empId
  }),
]
