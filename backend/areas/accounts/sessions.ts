import { randomUUID } from 'node:crypto'
import type { LoginResult } from '../../../src/core/session'
import { fail } from '../../context'
import type { Store } from '../../store'
import type { Account, Employee, Person } from './model'
import { menuTreeOf, roles, type Role } from './roles'

const DAY = 86_400_000
const LIFETIME = 7 * DAY
/** Requests that were sent before the new token arrived still carry the old one. */
const AFTER_RENEWAL = 60_000
const SIGNED_OUT = 113

export interface Session {
  accountId: string
  tenantId: string
  started: number
  expires: number
  /** Why the back end ended it: the phone hears of it when it asks next. */
  ended?: string
}

/** The enterprises that the account may work in now. */
function openEmployments(store: Store, accountId: string): Employee[] {
  const { employees, enterprises } = store.accounts
  return employees.filter(
    employee =>
      employee.accountId === accountId &&
      !employee.isLocked &&
      !enterprises.find(enterprise => enterprise.tenantId === employee.tenantId)!.isDisabled,
  )
}

/** Signs the account in to the enterprise, or to the one that it worked in last. */
export function startSession(store: Store, account: Account, tenantId = account.tenantId): LoginResult {
  const { accounts } = store
  if (account.isDisabled) fail('账号已被禁用', 503)
  const person = { accountId: account.id, accountName: account.name }
  const open = openEmployments(store, account.id)
  const employee = open.find(candidate => candidate.tenantId === tenantId) ?? open[0]
  if (!employee) {
    if (accounts.employees.some(candidate => candidate.accountId === account.id)) fail('企业已被禁用', 503)
    accounts.withoutEnterprise.issue(true, account.id)
    return { ...person, token: '', isAdmin: 0, jump: 2 }
  }
  account.tenantId = employee.tenantId
  const started = store.now()
  const token = randomUUID()
  accounts.sessions.set(token, {
    accountId: account.id,
    tenantId: employee.tenantId,
    started,
    expires: started + LIFETIME,
  })
  return { ...person, token, isAdmin: Number(employee.isAdmin), menuTree: menuTreeOf(roles[employee.roleId]) }
}

/** Who holds the token; undefined when it is unknown or has expired. */
export function findPerson(store: Store, token: string): Person | undefined {
  const { sessions, accounts, employees, enterprises } = store.accounts
  const session = sessions.get(token)
  if (!session || session.expires <= store.now()) return undefined
  if (session.ended) fail(session.ended, SIGNED_OUT)
  const account = accounts.find(({ id }) => id === session.accountId)!
  const employee = employees.find(
    ({ accountId, tenantId }) => accountId === account.id && tenantId === session.tenantId,
  )!
  const enterprise = enterprises.find(({ tenantId }) => tenantId === session.tenantId)!
  const role: Role = roles[employee.roleId]
  return { account, employee, enterprise, marks: role.marks }
}

/** A new token for a session past its half, or at once; nothing for the others. */
export function renewToken(store: Store, token: string, atOnce = false): string | undefined {
  const { sessions } = store.accounts
  const session = sessions.get(token)
  const now = store.now()
  if (!session || session.ended || session.expires <= now) return undefined
  if (!atOnce && now < session.started + LIFETIME / 2) return undefined
  const next = randomUUID()
  sessions.set(next, { ...session, started: now, expires: now + LIFETIME })
  Object.assign(session, { started: now, expires: now + AFTER_RENEWAL })
  return next
}

export function endSessions(store: Store, account: Account, reason: string): void {
  for (const session of store.accounts.sessions.values()) if (session.accountId === account.id) session.ended = reason
}
