/*
 * Founds enterprises, lets accounts join them, moves a signed-in person between them and handles
 * their certification. Founding and joining both end in `employ`, which ties an account to an
 * enterprise. Founding also notes the founder, so that `appTenantCreateLogin` can open the first
 * session. Joining and certification wait for somebody else: `askForDecision` keeps a callback
 * that finishes the matter when its link is opened. Loading the module also registers the
 * invitation page, which reads the code that `getInviteAuthCode` writes.
 */
import { CertificationStatus, EnterpriseStatus, JoinStatus } from '@/areas/accounts/codes'
import { randomInt } from 'node:crypto'
import {
  appTenantCreateLogin,
  applyApprove,
  applyJoin,
  companyList,
  createEnterprise,
  getCertificationInfo,
  getCertificationStatus,
  getInviteAuthCode,
  getTenantName,
  listJoinApply,
  recordActiveTime,
  switchTenant,
} from '@/areas/accounts/api/enterprise'
import { answer, fail, type Context } from '../../context'
import { requireRight } from '../../checks'
import { addDays } from '../../clock'
import type { Store } from '../../store'
import { filesByIds } from '../../core/files'
import { notify } from '../messages/messages'
import { sitePage } from '../outside/pages'
import { askForDecision } from './console'
import type { Account, Certification, Employee, Enterprise, NamedId } from './model'
import { noCertification } from './seed'
import { startSession } from './sessions'
import { takeSmsCode } from './smsCodes'

const findEnterprise = (store: Store, tenantId: string | undefined) =>
  store.accounts.enterprises.find(enterprise => enterprise.tenantId === tenantId)

/** Who asks without a session: an account that belongs nowhere yet and has just proved itself. */
function findApplicant({ store, visitor }: Context, empAccountId: string | undefined): Account {
  // With a session its account counts, whatever id the request names.
  if (visitor) return visitor.account
  const { accounts, withoutEnterprise } = store.accounts
  // The entry is read and not taken, so one proof serves several requests, such as applying and
  // then listing the applications.
  if (!empAccountId || !withoutEnterprise.read(empAccountId)) fail('登录已过期，请重新登录')
  return accounts.find(({ id }) => id === empAccountId)!
}

/** An enterprise as the lists of teams show it. */
const toTeam = ({ tenantId, name, isDisabled, certification }: Enterprise, isWaiting = false) => ({
  tenantId,
  tenantName: name,
  logoPic: '',
  auditStatus: certification.auditStatus,
  type: certification.type,
  status: isDisabled ? EnterpriseStatus.disabled : EnterpriseStatus.active,
  applyStatus: isWaiting ? JoinStatus.waiting : JoinStatus.none,
})

/**
 * `applyJoin` accepts only an enterprise that exists, and the `!` relies on that.
 */
const applicationsOf = (store: Store, { id }: Account) =>
  store.accounts.joinApplications
    .filter(({ accountId }) => accountId === id)
    .map(({ tenantId }) => toTeam(findEnterprise(store, tenantId)!, true))

/** The next number in the enterprise's list. */
function employ(
  store: Store,
  account: Account,
  employee: Pick<Employee, 'tenantId' | 'deptId' | 'name' | 'isAdmin' | 'roleId'>,
): Employee {
  const { employees } = store.accounts
  // Counts within the enterprise, locked employees included: with 11 there, the next number is
  // QH012.
  const count = employees.filter(({ tenantId }) => tenantId === employee.tenantId).length
  const added = {
    ...employee,
    empId: store.newId(),
    accountId: account.id,
    empNo: `QH${String(count + 1).padStart(3, '0')}`,
    since: store.now(),
  }
  employees.push(added)
  // Only an account without a name takes it from the employment; joining a second enterprise under
  // another name leaves it alone.
  account.name ||= employee.name
  return added
}

export const enterpriseHandlers = [
  answer(createEnterprise, ({ apartmentName, adminName, cityList, empAccountId, inviteCode }, context) => {
    const { store } = context
    const { accounts, departments, enterprises, founders } = store.accounts
    const account = findApplicant(context, empAccountId)
    // Checked before the first record is added, so a wrong code leaves no half-founded enterprise.
    if (inviteCode && !accounts.some(known => known.inviteCode === inviteCode)) fail('邀请码不存在')
    // Always eight digits, and above the sample numbers such as 26800138.
    const tenantId = String(randomInt(30_000_000, 99_999_999))
    const deptId = store.newId()
    enterprises.push({
      tenantId,
      name: apartmentName,
      color: '',
      cities: cityList.map(({ cityId, cityName }): NamedId => ({ id: cityId, name: cityName })),
      bizMode: '1',
      certification: noCertification(account.phone),
    })
    // The root of the tree. `departmentTree` and `applyJoin` find it by its lack of a parent.
    departments.push({ id: deptId, pid: '', tenantId, name: apartmentName })
    store.goods.warehouses.add({ id: store.newId(), tenantId, name: '总部库房' })
    employ(store, account, { tenantId, deptId, name: adminName, isAdmin: true, roleId: 'administrator' })
    // Kept under the tenantId, where `appTenantCreateLogin` looks for the account that may enter.
    founders.issue(account.id, tenantId)
    return { empAccountId: account.id, tenantId }
  }),

  /** Two ids are no proof: only the founder gets in, once, right after the founding. */
  answer(appTenantCreateLogin, ({ empAccountId, tenantId }, { store }) => {
    const { accounts, founders } = store.accounts
    const account = accounts.find(({ id }) => id === empAccountId)
    if (!account || founders.read(tenantId) !== account.id) fail('登录已过期，请重新登录')
    // Taken only after the check, so an attempt with another account does not cost the founder the
    // entry.
    founders.take(tenantId)
    const { token, accountId, menuTree } = startSession(store, account, tenantId)
    return { token, accountId, menuTree }
  }),

  answer(switchTenant, ({ tenantId }, { store, me }) => {
    // A locked employment does not count here, though `companyList` still shows it.
    const employments = store.accounts.employees.filter(
      ({ accountId, isLocked }) => accountId === me.account.id && !isLocked,
    )
    if (!employments.some(employee => employee.tenantId === tenantId)) fail('您还不是该企业的员工')
    if (findEnterprise(store, tenantId)?.isDisabled) fail('该企业已被禁用')
    const { token, menuTree } = startSession(store, me.account, tenantId)
    return { token, menuTree }
  }),

  answer(companyList, (_query, { store, me }) => [
    ...store.accounts.employees
      .filter(({ accountId }) => accountId === me.account.id)
      .map(({ tenantId }) => toTeam(findEnterprise(store, tenantId)!)),
    ...applicationsOf(store, me.account),
  ]),

  answer(listJoinApply, ({ empAccountId }, context) =>
    applicationsOf(context.store, findApplicant(context, empAccountId)),
  ),

  answer(getTenantName, ({ tenantId }, { store }) => {
    // An unknown number and a disabled enterprise get the same answer.
    const enterprise = findEnterprise(store, tenantId)
    return enterprise && !enterprise.isDisabled ? enterprise.name : ''
  }),

  answer(applyJoin, ({ tenantId, name, empAccountId }, context) => {
    const { store } = context
    const { employees, joinApplications } = store.accounts
    const account = findApplicant(context, empAccountId)
    const enterprise = findEnterprise(store, tenantId)
    if (!enterprise || enterprise.isDisabled) fail('未找到相关企业,请检查输入是否正确')
    // Fits both lists, as employees and applications each carry the two ids. The employees are not
    // filtered, so somebody who is locked counts as employed and cannot apply again.
    const isThere = (record: { accountId: string; tenantId: string }) =>
      record.accountId === account.id && record.tenantId === tenantId
    if (employees.some(isThere)) fail('您已是该企业的员工')
    if (joinApplications.some(isThere)) fail('您已提交申请，请等待管理员审核')
    const application = { accountId: account.id, tenantId, name }
    joinApplications.push(application)
    // Runs later, when the link is opened, and once, because opening takes the key.
    askForDecision(store, `${name}（${account.phone}）申请加入${enterprise.name}`, isAccepted => {
      // The application goes in either case: after a refusal the person may apply again, and after
      // a yes `companyList` would otherwise show the enterprise twice.
      joinApplications.splice(joinApplications.indexOf(application), 1)
      if (!isAccepted) return
      // Newcomers start in the root department, with the role of a steward and no administrator's
      // rights.
      const deptId = store.accounts.departments.find(
        department => department.tenantId === tenantId && !department.pid,
      )!.id
      const { empId } = employ(store, account, { tenantId, deptId, name, isAdmin: false, roleId: 'steward' })
      notify(store, [empId], {
        type: 'systemBulletin',
        title: `您已加入${enterprise.name}`,
        content: '管理员已通过您的申请。',
      })
    })
  }),

  answer(getCertificationInfo, (_query, { store, me }) => {
    // `picList` has to follow the spread of the certification, so that the files replace their
    // ids.
    const { certification, name, bizMode, cities } = me.enterprise
    return {
      id: me.enterprise.tenantId,
      name,
      bizMode,
      cityList: cities,
      ...certification,
      picList: filesByIds(store, certification.picList),
    }
  }),

  answer(applyApprove, ({ verifyCode, ...application }, context) => {
    const { store, me } = context
    requireRight(context, 'mk_set_company_rzqy', '请联系管理员进行企业认证')
    if (me.enterprise.certification.auditStatus === CertificationStatus.underReview) fail('认证申请正在审核中')
    // The code belongs to the contact's phone, which need not be the applicant's. It is taken
    // after the other checks, so a refused application does not use it up.
    takeSmsCode(store, application.contactPhone, verifyCode)
    // Business mode and cities apply at once; the decision changes only the status of the
    // certification.
    me.enterprise.bizMode = application.bizMode
    me.enterprise.cities = application.cityList.map(({ id, name }) => ({ id, name }))
    // The callback below changes this very object. It is still the enterprise's current one by
    // then, as no second application gets through while the first is under review.
    const certification: Certification = { ...application, auditStatus: CertificationStatus.underReview }
    me.enterprise.certification = certification
    askForDecision(store, `${me.enterprise.name}申请企业认证`, isAccepted => {
      certification.auditStatus = isAccepted ? CertificationStatus.certified : CertificationStatus.rejected
      const [title, content] = isAccepted
        ? ['企业认证已通过', '现在可以使用全部功能。']
        : ['企业认证被驳回', '请检查资料后重新提交。']
      notify(store, [me.employee.empId], { type: 'systemBulletin', title, content })
    })
  }),

  answer(getCertificationStatus, (_query, { me }) => ({
    status: me.enterprise.certification.auditStatus,
  })),
  answer(recordActiveTime, () => undefined),

  answer(getInviteAuthCode, (_query, { store, me }) => `${me.enterprise.tenantId}-${addDays(store.now(), 3)}`),
]

sitePage<{ authCode: string }>('/pages/user/invitation', (store, { authCode = '' }) => {
  // The code is the enterprise's number and the time of expiry, joined by a hyphen; both are plain
  // digits, so the split is unambiguous. Made on day 0 it holds the time of day 3, and from then
  // on the page is closed. Without a readable time the comparison fails, which also closes the
  // page.
  const [tenantId, expires] = authCode.split('-')
  const { name } = findEnterprise(store, tenantId) ?? fail('邀请不存在', 404)
  return {
    title: `${name}邀请您加入`,
    facts: [
      ['企业名称', name],
      ['企业号', tenantId!],
    ],
    paragraphs: ['注册后会先进入“创建企业”，请点左上角返回，再选择“加入企业”，输入以上企业号提交申请。'],
    closed: Number(expires) > store.now() ? undefined : '邀请已过期，请联系同事重新发送',
  }
})
