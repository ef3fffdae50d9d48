import { computed, ref, shallowRef } from 'vue'
import type { Mark } from './marks'
import { companyStorage, storage } from './storage'

export interface MenuNode {
  mark?: string
  children?: MenuNode[]
}

/** What every way of signing in answers; a switch of the enterprise only the token and the menu tree. */
export interface LoginResult {
  token: string
  accountId?: string
  accountName?: string
  isAdmin?: number
  /** 2: the account belongs to no enterprise yet. */
  jump?: number
  menuTree?: MenuNode
}

/** The signed-in person in the enterprise they work in now. */
export interface Employee {
  empId: string
  name: string
  phone: string
  apartmentName: string
  deptId: string
  deptName: string
  deptIsEnable: number
  isPasswordSet: 0 | 1
  /** The enterprise's number. */
  authCode: string
  isAdmin: 0 | 1
  apartmentColor?: string
  /** 0 not certified, 1 under review, 2 certified, 3 rejected. */
  organizationAuditStatus?: number
  organizationName?: string
  /** 1 enterprise, 2 individual landlord. */
  type?: number
  logoPic?: { middle?: string }
  idCardNo?: string
  empNo?: string
  roleName?: string
  inviteCode?: string
  fingerprintSwitchStatus?: number
  faceIdSwitchStatus?: number
  resetBiometricAuth?: number
  /** Signing in by finger or face is on for this phone. */
  fingerprintStatus?: number
  faceIdStatus?: number
  /** It has been suggested already. */
  fingerprintRecommendPromptStatus?: number
  faceIdRecommendPromptStatus?: number
  tenantBizMode?: string
  tenantCities?: string
}

const token = ref('')
const marks = shallowRef<ReadonlySet<string>>(new Set())
const employee = shallowRef<Employee>()
/** Known before the employee is: what they may see doesn't wait for their record. */
const isAdmin = ref(false)
let number = 0
/** The token is a guest's; what is stored still belongs to whoever has signed in on this phone. */
let isVisited = false

/** Reads a stored list that may also be kept as its JSON text. */
function readList(value: unknown): string[] {
  if (typeof value === 'string') {
    try {
      return readList(JSON.parse(value))
    } catch {
      return []
    }
  }
  return Array.isArray(value) ? value.map(String) : []
}

/** Every mark of the tree, a node's own before those of its children. */
export function collectMarks(node: MenuNode | undefined): string[] {
  return (node?.children ?? []).flatMap(child => [...(child.mark ? [child.mark] : []), ...collectMarks(child)])
}

/** Whoever administers one enterprise may be anybody in the next: where a reply doesn't say, they don't. */
function keepAdmin(person: { isAdmin?: number }): void {
  isAdmin.value = person.isAdmin === 1
  storage.set('isAdmin', isAdmin.value)
}

export const session = {
  token,
  employee,
  marks,
  isSignedIn: computed(() => token.value !== ''),
  isAdmin,
  /** Changes with every sign-in and sign-out; replies to an older session change nothing in the present one. */
  number: () => number,
  /**
   * Who is at work and for which enterprise, whichever session it is: the owner of all that is kept for later. One
   * person can work for several enterprises, and nothing of one may turn up in another.
   */
  owner: () => (isVisited ? 'guest' : `${storage.get<string>('empAccountId') ?? ''}/${employee.value?.authCode ?? ''}`),

  /** Takes up the stored session at start. */
  restore(): void {
    // An iPhone keeps the token when the app is deleted, and nothing else: nobody has signed in then.
    if (storage.get('markArr') === undefined) storage.remove('token')
    token.value = storage.get<string>('token') ?? ''
    marks.value = new Set(readList(storage.get('markArr')))
    employee.value = storage.get<Employee>('employeeObj')
    isAdmin.value = storage.get<boolean>('isAdmin') === true
  },

  /**
   * Every way of signing in and every switch of the enterprise ends here. False
   * when the account has no enterprise yet: then there is no session either.
   */
  adopt(result: LoginResult): boolean {
    if (result.accountId !== undefined) {
      storage.set('empAccountId', result.accountId)
      // An account may have no name yet: the last one's isn't theirs.
      storage.set('accountName', result.accountName)
    }
    if (result.jump === 2 || !result.token) return false
    number++
    isVisited = false
    const all = collectMarks(result.menuTree)
    marks.value = new Set(all)
    token.value = result.token
    employee.value = undefined
    storage.set('markArr', all)
    keepAdmin(result)
    storage.set('token', result.token)
    storage.remove('employeeObj')
    companyStorage.clear()
    return true
  },

  /** Lets a guest in who came by a link: without marks, and in memory only. */
  beginVisit(guestToken: string): void {
    number++
    isVisited = true
    token.value = guestToken
    marks.value = new Set()
    employee.value = undefined
    isAdmin.value = false
  },

  isGuest: () => isVisited,

  /** The employee's own session is back, if there was one. */
  endVisit(): void {
    if (!isVisited) return
    number++
    isVisited = false
    session.restore()
  },

  renew(next: string): void {
    token.value = next
    if (!isVisited) storage.set('token', next)
  },

  setEmployee(next: Employee): void {
    if (isVisited) return
    employee.value = next
    // The identity number stays in memory; whoever shows it asks the back end.
    storage.set('employeeObj', { ...next, idCardNo: undefined })
    storage.set('accountName', next.name)
    keepAdmin(next)
  },

  /** For what the user has just changed of themselves. */
  patchEmployee(changes: Partial<Employee>): void {
    if (employee.value) this.setEmployee({ ...employee.value, ...changes })
  },

  /**
   * Forgets the session and what belongs to the user; who signed in last, their searches, the colour and a notification
   * that waits for a sign-in stay.
   */
  end(): void {
    if (isVisited) return session.endVisit()
    number++
    token.value = ''
    marks.value = new Set()
    employee.value = undefined
    isAdmin.value = false
    storage.remove('token')
    storage.remove('markArr')
    const loginInfo = storage.get<{ username?: string }>('loginInfo')
    const kept = ['loginInfo', `${loginInfo?.username ?? ''}_allSearchRecord`, 'themeColor', 'pushMessageRedirectUrl']
    const values = kept.map(key => [key, storage.get(key)] as const)
    storage.clear()
    companyStorage.clear()
    for (const [key, value] of values) if (value !== undefined) storage.set(key, value)
    storage.set('notifyPermissionsPrompted', true)
  },
}

/** True when any of the marks is held; no marks asked for means no right needed. Reactive. */
export function hasMark(wanted: Mark | readonly Mark[]): boolean {
  const list = typeof wanted === 'string' ? [wanted] : wanted
  return list.length === 0 || list.some(mark => marks.value.has(mark))
}
