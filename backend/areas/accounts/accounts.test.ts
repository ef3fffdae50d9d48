// @vitest-environment node
import { readFileSync, readdirSync } from 'node:fs'
import { expect, it } from 'vitest'
import { collectMarks } from '../../../src/core/session'
import type { LoginResult } from '../../../src/core/session'
import { getInviteAuthCode } from '@/areas/accounts/api/enterprise'
import { at } from '../../clock'
import { startBackend } from '../../testBackend'
import { startWithStaff } from '../approvals/testSetup'
import { viewOf } from '../outside/pages'

/**
 * In milliseconds, the unit in which the tests move the clock with `wait`.
 */
const DAY = 86_400_000
/**
 * Sample accounts, told apart by what they belong to: the first two are employed at the start, the
 * newcomer has an account but no enterprise yet.
 */
const admin = '13800000001'
const steward = '13800000002'
const newcomer = '13800000003'

it('signs in by password and says what stands in the way', async () => {
  const { post, signIn } = await startBackend()
  const { token } = await signIn(steward)
  expect(await post('/basic/employee/me', {}, token)).toMatchObject({
    code: '200',
    data: { phone: steward, apartmentName: '青禾公寓' },
  })
  expect(await post('/basic/employee/me')).toMatchObject({ code: '401' })
  // Signing in succeeds without an enterprise, but gives no token: `jump` 2 sends the app on to
  // founding or joining one.
  expect(await signIn(newcomer)).toMatchObject({ jump: 2, token: '' })
  const tryWith = (username: string, password: string) => post('/users/isc/uaa/emp_app_login', { username, password })
  expect(await tryWith(steward, 'abc12346')).toMatchObject({ code: '400', msg: '账号或密码错误' })
  // A phone without an account gets its own code, 503, while a wrong password for a known one gets
  // 400.
  expect(await tryWith('13800000004', 'abc12345')).toMatchObject({ code: '503' })
})

it('takes a security factor and an SMS code only once', async () => {
  const { post, smsCode, store } = await startBackend()
  const { data: factor } = await post<{ factor: string; securityKey: string }>(
    '/basic/isc/extension/generate_api_security_factor',
    { apiKey: 'test' },
  )
  // Both calls send the same factor and key, so the second one can only fail because the first has
  // used them up.
  const send = () =>
    post('/basic/isc/common/send_verify_code', {
      phoneNumber: admin,
      apiFactor: factor.factor,
      apiSecurityKey: factor.securityKey,
    })
  expect((await send()).code).toBe('200')
  expect((await send()).code).toBe('400')
  // The refused request must not have sent a message either, hence one entry after two calls.
  expect(store.outbox).toHaveLength(1)

  // The code is fetched once and used for both sign-ins. Fetching it inside `signIn` would give
  // each call a fresh code and prove nothing.
  const code = await smsCode(steward)
  const signIn = () => post<LoginResult>('/users/isc/uaa/emp_app_login', { username: steward, smsCode: code })
  expect((await signIn()).data.token).not.toBe('')
  expect((await signIn()).code).toBe('400')
})

it('gives the administrator every right that the app asks for, and the steward few', async () => {
  const { signIn } = await startBackend()
  const marksOf = async (phone: string) => collectMarks((await signIn(phone)).menuTree)
  // Reads the app's own sources, so the test has to run from the project root. The lookbehind
  // leaves out test files. The pattern wants a letter at the end, so a prefix such as `mk_fin_`,
  // to which code adds the rest, does not count as a mark.
  const asked = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter(file => /(?<!\.test)\.(ts|vue)$/.test(file))
    .flatMap(file => readFileSync(`src/${file}`, 'utf8').match(/\bmk_\w*[a-zA-Z]\b/g) ?? [])
  const all = new Set(await marksOf(admin))
  // Comparing the missing marks with an empty list makes a failure name them.
  expect(asked.filter(mark => !all.has(mark))).toEqual([])

  const few = await marksOf(steward)
  expect(few).toContain('mk_workorder_repair_ck')
  expect(few.filter(mark => /fin|wallet|payment|_set_|FINANCE/.test(mark))).toEqual([])
})

it('ends the other sessions when the password changes, for the person of the token only', async () => {
  const { post, signIn, smsCode } = await startBackend()
  // Two sessions of one person and one of somebody else: the change is made from the first, the
  // second must end and the third must survive.
  const [phone, tablet, stranger] = [await signIn(steward), await signIn(steward), await signIn(admin)]
  const { data: me } = await post<{ empId: string }>('/basic/employee/me', {}, phone.token)
  // The id is the steward's in each call, whoever's token is used. That way the first attempt
  // below asks for a change to another person's password.
  const change = async (token: string, verifyCode: string) =>
    post(
      '/basic/employee/modify_password',
      { id: me.empId, verifyCode, newPassword: 'new12345', newPasswordQR: 'new12345' },
      token,
    )

  // The administrator's own code is valid, so what is refused here is the foreign id.
  expect(await change(stranger.token, await smsCode(admin))).toMatchObject({ code: '400', msg: '只能修改本人的信息' })
  expect(await change(phone.token, '')).toMatchObject({ code: '400' })
  expect(await change(phone.token, await smsCode(steward))).toMatchObject({ code: '200' })
  // An ended session gets 113 with the reason, unlike the 401 for a missing or expired token.
  expect(await post('/basic/employee/me', {}, tablet.token)).toMatchObject({
    code: '113',
    msg: '登录密码已修改，请重新登录',
  })
  expect(await post('/basic/employee/me', {}, stranger.token)).toMatchObject({ code: '200' })
  // `signIn` uses the sample password unless given another, and yields no data when that password
  // is refused.
  expect(await signIn(steward)).toBeUndefined()
  expect((await signIn(steward, 'new12345')).token).not.toBe('')
})

it('renews a token in time and lets an unused one expire', async () => {
  const { origin, signIn, wait } = await startBackend()
  const { token } = await signIn(steward)
  // A renewed token comes in the `nt` response header, so this looks at the raw response and
  // returns the header with the code.
  const ask = async (bearer: string) => {
    const response = await fetch(`${origin}/gateway/app2b/push_message/not_read_stat`, {
      headers: { authorization: `Bearer ${bearer}` },
    })
    return { next: response.headers.get('nt'), code: ((await response.json()) as { code: string }).code }
  }
  // A fresh token is not renewed, so the header is absent.
  expect(await ask(token)).toEqual({ next: null, code: '200' })
  // The waits add up: this is day 4, the next checks are on day 9 and day 17.
  wait(4 * DAY)
  const { next } = await ask(token)
  expect(next).toBeTruthy()
  // Requests that were under way still carry the old token.
  expect(await ask(token)).toEqual({ next: null, code: '200' })
  // Day 9: the first token has run out, while its successor from day 4 is only five days old.
  wait(5 * DAY)
  expect((await ask(token)).code).toBe('401')
  expect((await ask(next!)).code).toBe('200')
  // Day 17: the successor was last used eight days ago, which is too long.
  wait(8 * DAY)
  expect((await ask(next!)).code).toBe('401')
})

it('founds an enterprise from a registration and signs in its founder, once', async () => {
  const { post, smsCode } = await startBackend()
  const phone = '13700000001'
  const { data: account } = await post<{ accountId: string }>('/isc/emp_registration', {
    account: phone,
    verifyCode: await smsCode(phone),
    password: 'abc123',
  })
  const founding = {
    apartmentName: '新居公寓',
    adminName: '柳青',
    cityList: [{ cityId: '330100', cityName: '杭州市' }],
  }
  const found = (empAccountId: string) =>
    post<{ tenantId: string }>('/cms/isc/organization/independent_create', { ...founding, empAccountId })
  // Knowing an account id is not enough. This one has not just registered or signed in without an
  // enterprise, so `findApplicant` refuses it.
  expect((await found('a13800000001')).code).toBe('400')
  const { tenantId } = (await found(account.accountId)).data
  const enter = (empAccountId: string) =>
    post<LoginResult>('/isc/emp/app_tenant_create_login', { empAccountId, tenantId })
  // A wrong account must not use up the founder's single entry: the next call still gets in.
  expect((await enter('a13800000001')).code).toBe('400')
  const { token } = (await enter(account.accountId)).data
  expect(await post('/basic/employee/me', {}, token)).toMatchObject({
    data: { name: '柳青', apartmentName: '新居公寓', isAdmin: 1 },
  })
  // Founding also creates a first warehouse, without which the new enterprise would have nowhere
  // to keep goods.
  expect((await post<object[]>('/app2b/assets/warehouse_list', {}, token)).data).toHaveLength(1)
  expect((await enter(account.accountId)).code).toBe('400')
})

it('lets people into enterprises that took them in, and into no others', async () => {
  const { post, signIn, store, origin } = await startBackend()
  const { accountId } = await signIn(newcomer)
  const join = () => post('/basic/isc/apply_join', { tenantId: '26800259', name: '赵敏', empAccountId: accountId })
  expect((await join()).code).toBe('200')
  // The second application is refused because the first is still waiting.
  expect((await join()).code).toBe('400')
  expect(await post('/basic/isc/list_join_apply', { empAccountId: accountId })).toMatchObject({
    data: [{ tenantName: '栖木公寓', applyStatus: 1 }],
  })
  // Applying alone opens nothing: until the decision the newcomer is still without an enterprise.
  expect((await signIn(newcomer)).jump).toBe(2)
  // Opens the link from the last message, as the deciding person would. Without `refuse` in the
  // query it means yes.
  await fetch(origin + store.outbox.at(-1)!.decision)
  const { token } = await signIn(newcomer)
  expect(await post('/basic/employee/me', {}, token)).toMatchObject({ data: { apartmentName: '栖木公寓' } })
  // Employment in one enterprise gives no way into another.
  expect((await post('/users/switch_tenant', { tenantId: '26800138' }, token)).code).toBe('400')

  // The same account is employed twice, and rights belong to the employment: after the switch the
  // wallet mark is gone.
  const { token: first } = await signIn(admin)
  const { data: switched } = await post<LoginResult>('/users/switch_tenant', { tenantId: '26800259' }, first)
  expect(await post('/basic/employee/me', {}, switched.token)).toMatchObject({ data: { apartmentColor: '#00A870' } })
  expect(collectMarks(switched.menuTree)).not.toContain('mk_wallet_ck')
})

it('invites colleagues by a page that names the company and its number, for three days', async () => {
  const { store, administrator } = await startWithStaff()
  const { data } = await administrator(getInviteAuthCode, undefined)
  // Opens the page as of a given time, so that one code can be tried both now and later.
  const page = (time: number) => viewOf(at(store, time), { at: `/pages/user/invitation?authCode=${data}` })
  expect(page(store.now())).toMatchObject({
    facts: [
      ['企业名称', '青禾公寓'],
      ['企业号', '26800138'],
    ],
    closed: undefined,
  })
  // The code runs for three days, so on the fourth the page still opens but is closed with a
  // reason.
  expect(page(store.now() + 4 * DAY).closed).toContain('已过期')
})

it('signs in by fingerprint on the phone that was set up, with a code for one use', async () => {
  const { post, signIn } = await startBackend()
  const { token } = await signIn(steward)
  await post('/basic/employee_account/biometric_auth/set_status', { deviceId: 'phone', type: 2, status: 1 }, token)
  // Asks without a token, since this happens before signing in. Each successful check issues a new
  // code.
  const check = (deviceId: string) =>
    post<{ result: number; secureCode: string }>('/basic/isc/employee_account/biometric_auth/check', {
      account: steward,
      deviceId,
      type: 2,
    })
  // Result 1 is the answer for a phone on which the fingerprint was never set up.
  expect((await check('other')).data.result).toBe(1)
  const { secureCode } = (await check('phone')).data
  const enter = (deviceId: string, code: string) =>
    post('/users/isc/uaa/emp_app_login', { username: steward, deviceId, secureCode: code })
  expect((await enter('phone', secureCode)).code).toBe('200')
  expect((await enter('phone', secureCode)).code).toBe('400')
  // Takes a fresh code, so the refusal comes from the other device and not from a code already
  // used.
  expect((await enter('other', (await check('phone')).data.secureCode)).code).toBe('400')
})

it('grants a console sign-in once, by the person who scanned it', async () => {
  const { post, signIn } = await startBackend()
  const { token } = await signIn(steward)
  const { data: me } = await post<{ empId: string }>('/basic/employee/me', {}, token)
  const { traceId } = (await post<{ traceId: string }>('/isc/console/start_sign_in')).data
  // The token of the steward is the default; the first call below passes an empty one to stand for
  // nobody signed in.
  const grant = (loginId: string, by = token) => post('/users/isc/uaa/emp/qr_code_login_auth', { traceId, loginId }, by)
  expect((await grant(me.empId, '')).code).toBe('401')
  expect((await grant('e138001')).code).toBe('400')
  // The refused attempts have left the sign-in open, and polling an open one does not use it up.
  expect((await post('/isc/console/poll_sign_in', { traceId })).data).toEqual({ isGrant: 0 })
  expect((await grant(me.empId)).code).toBe('200')
  // This has to come before the last poll: that poll removes the trace, and the grant would then
  // fail for that reason instead.
  expect((await grant(me.empId)).code).toBe('400')
  expect((await post('/isc/console/poll_sign_in', { traceId })).data).toMatchObject({ isGrant: 1, accountName: '陈浩' })
})
