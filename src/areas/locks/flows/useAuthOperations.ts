/*
 * Runs the operations on one lock authorization: freezing, unfreezing, removing, extending it, or
 * getting a face photo for it. `operate` sends the face operations to a page or a reminder and
 * hands the others to `change`, which confirms, lets `send` get the change made, and then brings
 * the lock up to date by Bluetooth where that is needed. `send` answers with a boolean, so
 * `change` stops at anything short of success. They share the `auth` and `lock` given at set-up,
 * and a change or extension that went through closes the screen.
 */
import { OnlineStatus } from '@/areas/devices/codes'
import { Brand } from '@/areas/devices/rules/brands'
import { confirm, notice } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { pickTime } from '@/components/pickers/pick'
import { formatDate, parseDate } from '@/core/date'
import { toast, withLoading } from '@/core/feedback'
import { open, useScreen } from '@/core/navigation'
import { okReply, outcomeOf } from '@/core/request'
import {
  extendDoorLockAuth,
  freezeDoorLockAuth,
  inviteToEnterFace,
  removeDoorLockAuth,
  unfreezeDoorLockAuth,
  type LockAuth,
} from '../api/authorizations'
import type { DoorLockView } from '../api/locks'
import { deleteAtTheDoor } from '../bluetooth/deletion'
import { useLockLink } from '../bluetooth/useLockLink'
import { PwdType } from '../codes'
import { deletionChannelOf, lockCan } from '../rules/abilities'
import { isExtension, isPassword, type AuthOperation } from '../rules/authorizations'
import { isGen2, isSleepingLock } from '../rules/locks'
import { syncKeys } from './sync'

/**
 * The keys double as the operations that `operate` passes straight to `change`. `syncFreeze` sends
 * the same request as `freeze`; it differs in its wording and in the Bluetooth step that `change`
 * then makes compulsory.
 */
const changes = {
  freeze: { verb: '冻结', send: freezeDoorLockAuth, tips: '冻结后，此密码将不可再开门' },
  syncFreeze: { verb: '蓝牙同步冻结', send: freezeDoorLockAuth, tips: '蓝牙同步冻结后，此密码将不可再开门' },
  unfreeze: { verb: '解冻', send: unfreezeDoorLockAuth, tips: '解冻后，此密码将恢复开门' },
  remove: { verb: '删除', send: removeDoorLockAuth, tips: '删除后，此密码将不可再开门，且无法恢复' },
}
type Change = keyof typeof changes

const SERVER_ERROR = 500
const GONE = 404
const DAY = 86_400_000

/** Some locks can also be changed from beside them, with their vendor's mini program. */
async function choosesOnline(verb: string): Promise<boolean> {
  const isOnline = await chooseRecord({
    title: `选择${verb}方式`,
    choices: [
      { value: true, title: `在线${verb}`, lines: ['通过网关下发，无需到门口'] },
      { value: false, title: `蓝牙${verb}`, lines: ['需在门锁旁使用Halvik小程序'] },
    ],
  })
  // Compared strictly, as a picker closed without a choice is neither `true` nor `false`: it
  // counts as not online, but gets no hint.
  if (isOnline === false) toast('请前往Halvik小程序进行蓝牙操作！')
  return isOnline === true
}

/** Carries out what can be done with an authorization; whatever changes it ends its screen. */
export function useAuthOperations(auth: LockAuth, lock: DoorLockView, mac: string) {
  const { finish } = useScreen()
  const linkTo = useLockLink()
  const { id, brand, personName, personPhone, pwdTypeName } = auth
  const holder = `「${[personName, personPhone].filter(Boolean).join('/')}」`

  async function send(change: Change): Promise<boolean> {
    const verb = change === 'syncFreeze' ? '冻结' : changes[change].verb
    // `false` for anything but a removal, so only removals can leave by the next line, which skips
    // the vendor question and the request below.
    const channel = change === 'remove' && deletionChannelOf(brand)
    if (channel) return deleteAtTheDoor(auth, mac, channel)
    if (lockCan(brand, 'needsMiniProgram') && isPassword(auth) && !(await choosesOnline(verb))) return false
    const outcome = await withLoading(outcomeOf<unknown>(changes[change].send({ id }, { silent: true })), `${verb}中`)
    if (outcome.kind === 'refused') {
      // A code of 500 gets the general text unless the brand words its failures for users. Other
      // codes show their own message, if there is one.
      const isTechnical = Number(outcome.code) === SERVER_ERROR && !lockCan(brand, 'tellsWhatFailed')
      toast(isTechnical || !outcome.msg ? '网络错误，请稍后再试' : outcome.msg)
      // The authorization no longer exists, so its screen closes here. The result is still
      // `false`, which keeps `change` from going on to a sync.
      if (Number(outcome.code) === GONE) finish()
    }
    return outcome.kind === 'done'
  }

  async function change(change: Change): Promise<void> {
    const { verb, tips: usual } = changes[change]
    // That password is the lock's own.
    const tips = change === 'remove' && brand === Brand.plain ? '删除后请修改门锁密码，否则此密码仍可开门' : usual
    const title = `确定要${verb}${holder}的门锁${pwdTypeName}吗？`
    if (!(await confirm({ title, tips, danger: change === 'remove' && verb })) || !(await send(change))) return
    // The door obeys only once the lock knows: where the network doesn't reach it, that takes the phone.
    const needsPhone = isGen2(lock) && (change === 'syncFreeze' || lock.gwOnlineStatus !== OnlineStatus.online)
    // `syncFreeze` skips the question, since choosing that operation already asked for Bluetooth.
    const syncsNow =
      needsPhone &&
      (change === 'syncFreeze' ||
        (await confirm({
          title: `已提交${verb}`,
          // A lock with a link of its own has no gateway that could be online, and fetches the change itself.
          tips: isSleepingLock(lock)
            ? '门锁下次联网时生效。如需立即生效，可在门锁旁通过蓝牙同步'
            : '门锁未联网，在门锁旁通过蓝牙同步后才会生效',
          confirmText: '立即同步',
          cancelText: '稍后同步',
        })))
    // A sync that was put off or failed gets no success notice, but the screen closes all the
    // same, because the change itself has been made by then.
    if (!needsPhone || (syncsNow && (await syncKeys(lock, linkTo(lock), 'bluetooth'))))
      await notice({ title: `${verb}成功` })
    finish()
  }

  async function remindFace(): Promise<void> {
    const submit = async () => !!(await okReply(inviteToEnterFace({ id })))
    if (await confirm({ title: `确定要提醒${holder}录入人脸吗？`, tips: '将向被授权人发送短信提醒', submit }))
      toast('操作成功')
  }

  async function extend(): Promise<void> {
    // Without a readable end, the present moment stands in for it.
    const end = parseDate(auth.endTime)?.getTime() ?? Date.now()
    // An authorization that ends in 5 days can be extended from the 6th day on. One that ended 10
    // days ago would give a day in the past, so today is taken instead.
    const first = Math.max(end + DAY, Date.now())
    const picked = await pickTime({
      title: '延长至',
      showType: 'yearToMinute',
      time: Math.max(end, Date.now()) + DAY,
      beginDate: formatDate(first),
      async submit({ time: newEndTime }) {
        // The picker goes down to the minute but the rule counts days, so a time that passes the
        // picker can still be turned down here.
        if (isExtension(end, newEndTime))
          return !!(await okReply(extendDoorLockAuth({ doorLockId: lock.id, doorLockPwdAuthId: id, newEndTime })))
        toast('新结束日期必须晚于当前失效日期')
        return false
      },
    })
    if (!picked) return
    toast(auth.pwdType === PwdType.card ? '门卡延长成功' : '密码延长成功')
    finish()
  }

  function operate(operation: AuthOperation): Promise<unknown> {
    if (operation === 'uploadFace') return open('pages/smartDoorLockSubcontract/uploadPhoto', { authId: id })
    return operation === 'remindFace' ? remindFace() : change(operation)
  }

  return { operate, extend }
}
