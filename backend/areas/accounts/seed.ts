/*
 * Builds the accounts data that a store starts with: sample enterprises, departments, people and
 * the empty collections that sign-in fills later. The tables at the top are joined by enterprise
 * number, and seedAccounts turns their rows into records. Walking the people creates the employees
 * and, on the way, one account for each phone, so a phone listed under two enterprises gives one
 * account with two employees. Phones without an enterprise are added last. Times are reckoned from
 * the store's own clock, not from the system's.
 */
import { CertificationStatus, CertificationType, type BiometricType } from '@/areas/accounts/codes'
import type { Store } from '../../store'
import { toCity } from '../../core/regions'
import type { Account, Certification, Department, Employee, Enterprise, JoinApplication } from './model'
import { hashPassword } from './passwords'
import type { RoleId } from './roles'
import type { Session } from './sessions'
import { Tickets } from './tickets'

/**
 * Durations are in milliseconds, the unit of an employee's `since`; DAY comes to 86,400,000.
 */
const SECOND = 1000
const MINUTE = 60 * SECOND
const DAY = 24 * 60 * MINUTE

/**
 * Eight characters with letters and digits, so it also meets the rule of checkNewPassword.
 */
export const samplePassword = 'abc12345'

/** Shown at the start of the server. */
export const sampleAccounts = [
  { phone: '13800000001', about: '管理员，属于两家企业' },
  { phone: '13800000002', about: '管家，权限较少' },
  { phone: '13800000003', about: '尚未加入企业' },
  { phone: '13800000004', about: '已被禁用' },
  { phone: '13800000005', about: '租赁顾问，可预定、签约、办理入住和收款，需管理员审批' },
  { phone: '13800000006', about: '财务' },
]

/**
 * Drawn from the returned object, so a key added there is typed in the store at once.
 */
export type AccountData = ReturnType<typeof seedAccounts>

/**
 * Builds a new object with its own `picList` on each call, so enterprises do not share one.
 */
export const noCertification = (contactPhone: string): Certification => ({
  auditStatus: CertificationStatus.none,
  type: CertificationType.notChosen,
  contactPhone,
  picList: [],
})

/**
 * The `tenantId` ties these rows to the keys of `departments` and `people`. Sign-in looks up the
 * enterprise of each employment and expects to find it, so a key in `people` without an entry here
 * makes sign-in throw for those people.
 */
const enterprises: Enterprise[] = [
  {
    tenantId: '26800138',
    name: '青禾公寓',
    color: '',
    cities: ['杭州市', '上海市', '成都市'].map(toCity),
    bizMode: '1,2',
    certification: {
      auditStatus: CertificationStatus.certified,
      type: CertificationType.enterprise,
      name: '杭州青禾公寓管理有限公司',
      legalPersonName: '林晓',
      legalPersonIdCard: '330106198803152312',
      businessLicenseNo: '91330106MA2B0K7T3X',
      isTriple: 1,
      businessRegisterdAddress: '浙江省杭州市西湖区文三路478号华星时代广场A座',
      contactPhone: '13800000001',
      picList: [],
    },
  },
  {
    tenantId: '26800259',
    name: '栖木公寓',
    color: '#00A870',
    cities: ['南京市', '杭州市'].map(toCity),
    bizMode: '1',
    certification: noCertification('13800000001'),
  },
  {
    tenantId: '26800377',
    name: '旧城寓所',
    color: '#D54941',
    isDisabled: true,
    cities: [toCity('杭州市')],
    bizMode: '1',
    certification: noCertification('13800000002'),
  },
]

/** Id, parent, name; by enterprise. */
const departments: Record<string, [id: string, pid: string, name: string, more?: Partial<Department>][]> = {
  26800138: [
    ['d100', '', '青禾公寓'],
    ['d110', 'd100', '运营中心'],
    ['d111', 'd110', '城西门店', { isStore: true }],
    ['d112', 'd110', '滨江门店', { isStore: true }],
    ['d113', 'd110', '上海门店', { isStore: true }],
    ['d114', 'd110', '城北门店', { isStore: true, isDisabled: true }],
    ['d120', 'd100', '工程维修部'],
    ['d130', 'd100', '财务部'],
    ['d140', 'd100', '客户服务部'],
  ],
  26800259: [
    ['d200', '', '栖木公寓'],
    ['d210', 'd200', '鼓楼门店', { isStore: true }],
  ],
  26800377: [['d300', '', '旧城寓所']],
}

type Row = [phone: string, name: string, deptId: string, roleId: RoleId, more?: Partial<Employee>]

/**
 * Keys that look like integers are walked in ascending order, however they are written here. The
 * steward listed under the disabled 26800377 still gets in through 26800138, because sign-in
 * passes over disabled enterprises.
 */
const people: Record<string, Row[]> = {
  26800138: [
    ['13800000001', '林晓', 'd100', 'administrator', { isAdmin: true, idCardNo: '330106198803152312' }],
    ['13800000002', '陈浩', 'd111', 'steward', { idCardNo: '330105199407210419', partTimeDeptIds: ['d140'] }],
    ['13900010001', '周敏', 'd110', 'administrator'],
    ['13900010002', '吴倩', 'd111', 'steward'],
    ['13900010003', '郑凯', 'd111', 'steward'],
    ['13900010004', '孙悦', 'd112', 'steward'],
    ['13900010005', '何俊杰', 'd112', 'steward'],
    ['13900010006', '许静', 'd113', 'steward'],
    ['13900010007', '欧阳明月', 'd113', 'steward'],
    ['13900010008', '马强', 'd120', 'steward'],
    ['13900010009', '朱师傅', 'd120', 'steward'],
    ['13900010010', '高雅', 'd130', 'accountant'],
    ['13900010011', '罗丹', 'd130', 'accountant'],
    ['13900010012', '梁思雨', 'd140', 'steward'],
    ['13900010013', '宋伟', 'd114', 'steward', { isLocked: true }],
    ['13800000005', '方圆', 'd111', 'lettingAgent', { idCardNo: '330102199205083045' }],
    ['13800000006', '唐宁', 'd130', 'accountant'],
  ],
  26800259: [
    ['13800000001', '林晓', 'd200', 'basicAdministrator', { isAdmin: true }],
    ['13900020001', '谢婷', 'd210', 'steward'],
    ['13900020002', '韩磊', 'd210', 'steward'],
  ],
  26800377: [['13800000002', '陈浩', 'd300', 'steward']],
}

/**
 * Accounts without an employee: startSession gives the first an empty token and `jump: 2`, and
 * refuses the second as disabled. The tickets of the same name further down are something else.
 */
const withoutEnterprise: [phone: string, name: string, more?: Partial<Account>][] = [
  ['13800000003', '赵敏'],
  ['13800000004', '钱进', { isDisabled: true }],
]

export function seedAccounts({ now }: Pick<Store, 'now'>) {
  // Hashed once, so the seeded accounts share one salt and digest.
  const password = hashPassword(samplePassword)
  const accounts: Account[] = []
  const accountOf = (phone: string, name: string): Account => {
    // The first row with a phone decides the account's name; a later row gets the same account
    // back.
    const known = accounts.find(account => account.phone === phone)
    if (known) return known
    // Rises by 17 with each account: 620311, 620328 and so on. Registration continues with the
    // same formula, so codes stay distinct as long as accounts are added and not removed.
    const inviteCode = String(620_311 + accounts.length * 17)
    const account = {
      id: `a${phone}`,
      phone,
      password,
      name,
      inviteCode,
      biometricDevices: [],
      resetBiometricAuth: false,
    }
    accounts.push(account)
    return account
  }

  const employees = Object.entries(people).flatMap(([tenantId, rows]) =>
    rows.map(([phone, name, deptId, roleId, more], index): Employee => {
      // Row 0 of 26800138 gets "001", empId "e138001" and empNo "QH001", and started 200 days ago;
      // row 1 started 297 days ago. Numbering begins anew in each enterprise, so empNo repeats
      // between them, while empId stays distinct through the last three digits of the tenantId.
      // `more` is spread last, which lets a row override defaults such as `isAdmin: false`.
      const number = String(index + 1).padStart(3, '0')
      return {
        empId: `e${tenantId.slice(-3)}${number}`,
        accountId: accountOf(phone, name).id,
        tenantId,
        deptId,
        name,
        isAdmin: false,
        roleId,
        empNo: `QH${number}`,
        bankCardNo: `622202${phone}${number.slice(1)}`,
        email: `staff${number}@example.com`,
        since: now() - (200 + index * 97) * DAY,
        ...more,
      }
    }),
  )
  // Runs after the employees, so these two become accounts 20 and 21 of the list.
  for (const [phone, name, more] of withoutEnterprise) Object.assign(accountOf(phone, name), more)

  // Enterprises are cloned because the constant lives as long as the module: a change made in one
  // store would otherwise show up in the next one seeded.
  return {
    accounts,
    enterprises: structuredClone(enterprises),
    departments: Object.entries(departments).flatMap(([tenantId, rows]) =>
      rows.map(([id, pid, name, more]): Department => ({ id, pid, tenantId, name, ...more })),
    ),
    employees,
    /** People who asked to be called about the product. */
    trialRequests: [] as object[],
    joinApplications: [] as JoinApplication[],

    sessions: new Map<string, Session>(),
    /** Factor → its security key. */
    securityFactors: new Tickets<string>(now, 5 * MINUTE),
    /** By phone. */
    smsCodes: new Tickets<string>(now, 10 * MINUTE),
    /** What a phone signs in with once its owner has shown finger or face. */
    secureCodes: new Tickets<{ accountId: string; deviceId: string; type: BiometricType }>(now, MINUTE),
    /** Accounts that may create or join an enterprise without a session, because they have just signed in or registered. */
    withoutEnterprise: new Tickets<true>(now, 30 * MINUTE),
    /** Enterprises that their founder may be signed in to, by enterprise. */
    founders: new Tickets<string>(now, 5 * MINUTE),
    /** Sign-ins that the web console waits for; the employee's id once it is granted. */
    consoleTraces: new Tickets<{ empId?: string }>(now, 5 * MINUTE),
    /** A request that waits for somebody's approval. */
    decisions: new Tickets<(isAccepted: boolean) => void>(now, 30 * DAY),
  }
}
