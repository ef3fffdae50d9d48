/*
 * Signs an employee in by password, SMS code, or a finger or face recognised on the phone. The
 * ways differ in how they get their proof and meet in `signIn`, which sends it with the device and
 * push ids and passes a good reply to `enterWith`. Both submits get the user's agreement before
 * they call the back end. The biometric one passes over the form's rules and needs only a valid
 * phone number, because its proof is a code that the back end hands out.
 */
import { reactive, ref, watch } from 'vue'
import { BiometricResult, BiometricType, LoginType } from '@/areas/accounts/codes'
import { checkBiometricAuth, empAppLogin, type SignInBody } from '@/areas/accounts/api/account'
import { useForm, type FormRules } from '@/components/form/useForm'
import { useSubmit } from '@/components/form/useSubmit'
import { notice } from '@/components/overlay/dialogs'
import { startAuthentication } from '@/core/biometrics'
import { enterWith } from '@/areas/accounts/flows/entry'
import { update } from '@/core/copy'
import { toast } from '@/core/feedback'
import { isValidPhone } from '@/core/phone'
import { isOk } from '@/core/request'
import { storage } from '@/core/storage'
import { isPassword, passwordMessage } from '@/core/validate'
import type { BiometricMode } from '@/platform/biometrics'
import { getDevice } from '@/platform/device'
import { getPushClientId } from '@/platform/push'

const DISABLED = 503
const biometrics: Record<
  BiometricMode,
  { loginType: LoginType; checkType: BiometricType; needsPhone: string; notSetUp: string }
> = {
  fingerPrint: {
    loginType: LoginType.fingerprint,
    checkType: BiometricType.fingerprint,
    needsPhone: '需先输入手机号，才可使用指纹登录',
    notSetUp: '该账号未在本机开启指纹登录，请用其他方式登录后，在“我的-账户安全”中开启',
  },
  facial: {
    loginType: LoginType.face,
    checkType: BiometricType.face,
    needsPhone: '需先输入手机号，才可使用面容登录',
    notSetUp: '该账号未在本机开启面容登录，请用其他方式登录后，在“我的-账户安全”中开启',
  },
}

/** `askAgreement` brings true once the user has accepted the agreement. */
export function useLogin(askAgreement: () => Promise<boolean>) {
  const last = storage.get<{ username?: string; loginType?: LoginType }>('loginInfo')
  const form = reactive({ username: last?.username ?? '', password: '', smsCode: '' })
  // Only the SMS way is taken up again. A last sign-in by finger or face opens the form on the
  // password, since the form's rules know just these two ways.
  const loginType = ref<LoginType>(last?.loginType === LoginType.smsCode ? LoginType.smsCode : LoginType.password)
  // A password or code typed for one way doesn't outlast a switch to the other; the phone number
  // does.
  watch(loginType, () => update(form, { password: '', smsCode: '' }))
  const isAgree = ref(false)

  const rules: FormRules<typeof form> = [
    { field: 'username', message: '请输入手机号' },
    { field: 'username', message: '请输入正确的手机号', test: ({ username }) => isValidPhone(username) },
    { field: 'password', message: '请输入密码', when: () => loginType.value === LoginType.password },
    {
      field: 'password',
      message: passwordMessage,
      // Without `when`, the empty password would block a sign-in by SMS code, just as an empty
      // code would block one by password.
      when: () => loginType.value === LoginType.password,
      test: ({ password }) => isPassword(password),
    },
    { field: 'smsCode', message: '请输入验证码', when: () => loginType.value === LoginType.smsCode },
  ]
  const { check } = useForm(form, rules, { leavesSilently: true })

  // Its answer takes a while, and push messages reach only a phone whose id came with the sign-in.
  watch(isAgree, () => void getPushClientId())

  async function agreed(): Promise<boolean> {
    // The user is asked only while `isAgree` is false. A refusal leaves it false, so the next
    // attempt asks again.
    isAgree.value ||= await askAgreement()
    return isAgree.value
  }

  async function signIn(
    proof: Pick<SignInBody, 'password' | 'smsCode' | 'secureCode'>,
    type: LoginType,
  ): Promise<boolean> {
    const { deviceId } = await getDevice()
    const username = form.username
    // Stored before the reply is known, so the phone number and the way are remembered after a
    // failed attempt too. The proof itself isn't stored.
    storage.set('loginInfo', { deviceId, username, loginType: type })
    const reply = await empAppLogin({ username, deviceId, pushClientId: await getPushClientId(), ...proof })
    if (isOk(reply) && reply.data) {
      enterWith(reply.data)
      return true
    }
    // A disabled account gets a dialog that explains it, and other failures a passing toast. For
    // 500 the server's own text is replaced by a general one.
    const code = Number(reply.code)
    if (code === DISABLED) void notice({ title: '账号已停用', tips: reply.msg || '该账号已被停用，请联系管理员' })
    else toast(code === 500 ? '网络错误，请稍后再试' : reply.msg || '登录失败，请稍后再试')
    return false
  }

  const { busy, submit } = useSubmit(async () => {
    if (!check() || !(await agreed())) return false
    const isSms = loginType.value === LoginType.smsCode
    return signIn(isSms ? { smsCode: form.smsCode } : { password: form.password }, loginType.value)
  })

  /** Whoever hasn't set it up on this phone hears so before a finger or a face is asked for. The code is kept nowhere. */
  const { submit: submitBiometric } = useSubmit(async (mode: BiometricMode) => {
    const { loginType: type, checkType, needsPhone, notSetUp } = biometrics[mode]
    if (!isValidPhone(form.username)) return toast(needsPhone)
    if (!(await agreed())) return false
    const { deviceId } = await getDevice()
    const reply = await checkBiometricAuth({ deviceId, account: form.username, type: checkType })
    if (!isOk(reply)) return false
    // A good reply without a result is treated as an unknown account, so it ends here with a
    // message and the prompt doesn't open.
    const { result = BiometricResult.unknownAccount, secureCode = '' } = reply.data ?? {}
    if (result === BiometricResult.unknownAccount) return toast('手机号未在系统注册，请联系管理员')
    if (result === BiometricResult.notSetUp) return notice(notSetUp)
    // The code leaves the phone only after the finger or face was recognised; otherwise `signIn`
    // isn't called.
    return (await startAuthentication(mode)) && signIn({ secureCode }, type)
  })

  return { form, loginType, isAgree, check, busy, submit, submitBiometric }
}
