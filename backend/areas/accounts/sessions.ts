import { randomUUID } from 'node:crypto'
import type { LoginResult } from '../../../src/core/session'
import { fail, type Answer } from '../../context'
import type { Store } from '../../store'
import type { Account, Employee, Person } from './model'
import { menuTreeOf, roles, type Role } from './roles'

const DAY = 86_400_000
const LIFETIME = 7 * DAY
/** Requests that were sent before the new token arrived still carry the old one. */
const AFTER_RENEWAL = 60_000
const VISIT = DAY / 24
const SIGNED_OUT = 113

export interface Session {
  accountId: string
  tenantId: string
  started: number
  expires: number
  /** Why the back end ended it: the phone hears of it when it asks next. */
  ended?: string
  /** Of a guest who came by a link: the ids of the only records that they may ask about. */
  visits?: string[]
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

/** A guest's token: it acts as the employee, but for a short time, without marks and only on these records. */
export function startVisit(store: Store, { accountId, tenantId }: Employee, visits: string[]): string {
  const token = randomUUID()
  store.accounts.sessions.set(token, {
    accountId,
    tenantId,
    visits,
    started: store.now(),
    expires: store.now() + VISIT,
  })
  return token
}

/** Besides files: the company's words and settings, without which no record can be drawn. */
const OPEN_TO_GUESTS =
  /partner_view_verify$|^\/oss\/(isc\/|file_upload|get_)|^\/basic\/dictionary\/|\/(module_field_config\/get|get_biz_decision)$/

const NAMES_A_RECORD = /^(id|(biz|bill|contract|coupon|instance|auditInstance|housePriceAdjustBatch)Id)$/

/** What the screens of approvals read. Each answers for the record named; a list of the company's would overlook it. */
const READ_BY_GUESTS = [
  /\/(audit_\w*view\w*|biz_view|contract_diff_view|view_break_bill|billing_record\/view)(\?|$)/,
  /\/list_(action_node|biz_audit_instance|third_audit_history|change_record|item|by_receipt_id)(\?|$)/,
  /\/bill\/(list|biz_stat|get_bill_fee_simple_stat|operation_log)(\?|$)/,
  /(_follow_up\/list|owner_contract\/list_house|get_property_delivery|list_multi_house_delivery|get_contract_bill_snapshot)(\?|$)|\/coupon_house\//,
  /_contract\/get_(preview_url|contract_custom_params)(\?|$)|\/econtract\/get_view_url(\?|$)/,
]

/** A guest reads the records that they visit, decides on them, and handles the files that go with that. */
export function refuseStrayGuest(store: Store, token: string, { path, isChange }: Answer, query: object): void {
  const visits = store.accounts.sessions.get(token)?.visits
  if (!visits || OPEN_TO_GUESTS.test(path)) return
  const asked = Object.entries(query).filter(([name]) => NAMES_A_RECORD.test(name))
  const isVisited = asked.length > 0 && asked.every(([, id]) => visits.includes(id as string))
  const decides = /\/wf\/(operation\/audit$|audit_instance_node)|\/flow_node_comments\/add/.test(path)
  const isAllowed = isChange ? decides : READ_BY_GUESTS.some(read => read.test(path))
  if (!isVisited || !isAllowed) fail('通过链接只能处理该审批，请登录后操作')
}

export function personOf({ accounts: { accounts, enterprises } }: Store, employee: Employee): Person {
  const account = accounts.find(({ id }) => id === employee.accountId)!
  const enterprise = enterprises.find(({ tenantId }) => tenantId === employee.tenantId)!
  const role: Role = roles[employee.roleId]
  return { account, employee, enterprise, marks: role.marks }
}

/** Who holds the token; undefined when it is unknown or has expired. */
export function findPerson(store: Store, token: string): Person | undefined {
  const { sessions, employees } = store.accounts
  const session = sessions.get(token)
  if (!session || session.expires <= store.now()) return undefined
  if (session.ended) fail(session.ended, SIGNED_OUT)
  const employee = employees.find(
    ({ accountId, tenantId }) => accountId === session.accountId && tenantId === session.tenantId,
  )!
  const person = personOf(store, employee)
  return session.visits ? { ...person, marks: new Set() } : person
}

/** A new token for a session past its half, or at once; nothing for the others. */
export function renewToken(store: Store, token: string, atOnce = false): string | undefined {
  const { sessions } = store.accounts
  const session = sessions.get(token)
  const now = store.now()
  if (!session || session.ended || session.visits || session.expires <= now) return undefined
  if (!atOnce && now < session.started + LIFETIME / 2) return undefined
  const next = randomUUID()
  sessions.set(next, { ...session, started: now, expires: now + LIFETIME })
  Object.assign(session, { started: now, expires: now + AFTER_RENEWAL })
  return next
}

export function endSessions(store: Store, account: Account, reason: string): void {
  for (const session of store.accounts.sessions.values()) if (session.accountId === account.id) session.ended = reason
}
