import { computed, ref, shallowRef } from 'vue'
import { requireBluetooth, withProgress } from '@/areas/devices/flows/prompts'
import {
  addDirectPwdAuth,
  addDoorLockAuth,
  getLockFaceFeature,
  type DirectAuth,
  type LockAuthResult,
  type NewLockAuth,
} from '@/areas/locks/api/authorizations'
import { syncDoorLockInfo, type DoorLockView } from '@/areas/locks/api/locks'
import { useLockLink } from '@/areas/locks/bluetooth/useLockLink'
import { bluetoothProgress, chooseWay, syncKeysByBle, wayTo, type Way } from '@/areas/locks/flows/sync'
import { openMethods, type OpenMethod } from '@/areas/locks/rules/grant'
import { isNetworked, isRealtimeLock } from '@/areas/locks/rules/locks'
import { lazy } from '@/components/common/lazy'
import { settleDrafts } from '@/components/form/useDraft'
import { useSubmit } from '@/components/form/useSubmit'
import { confirm, openPopup } from '@/components/overlay/dialogs'
import { toast, withLoading } from '@/core/feedback'
import { useScreen } from '@/core/navigation'
import { isOk, okReply, outcomeOf, type Outcome } from '@/core/request'
import type { GrantForm } from './useGrantForm'

const GrantResults = lazy(() => import('./GrantResults.vue'))
const WaitPopup = lazy(() => import('@/areas/locks/components/WaitPopup.vue'))

const ENROLMENT_SECONDS = 60
const KEY_SYNC_SECONDS = 15

/** After the form, the steps of collecting a card, fingerprint or face at the lock. */
export type Stage = 'form' | 'waiting' | 'running' | 'done' | 'failed'

/** Gets a new authorization out: to the back end and, where the app talks to the lock itself, into the lock. */
export function useIssuing({ form, gen2Lock, chosenDoors, collected, usesPhoto, check, grant }: GrantForm) {
  const { query, finish, onBack, onHide } = useScreen<'pages/smartDoorLock/addAuthorization'>()
  const linkTo = useLockLink()
  const stage = ref<Stage>('form')
  /** A lock that enrols through the network needs no phone beside it. */
  const needsPhone = ref(false)

  const request = (more: Partial<NewLockAuth>): NewLockAuth => ({
    ...grant(),
    usageLimit: form.usageLimit,
    isSendNotify: form.isSendNotify,
    doorLockIdList: form.doorLockIdList,
    pwdTypeList: form.methods.map(method => String(openMethods[method].pwdType)),
    ...more,
  })

  // Passwords, keys, and faces from a photo

  /** Empty without a photo; undefined when the photo is of no use. */
  async function faceFeature(lock: DoorLockView): Promise<string | undefined> {
    const { personName, personPhone, photos } = form
    if (!photos[0]) return ''
    const asked = { deviceId: lock.id, personName, personPhone, faceUrl: photos[0].origin }
    const reply = await getLockFaceFeature(asked).catch(() => undefined)
    if (isOk(reply)) return reply?.data?.id ?? ''
    toast(reply?.msg || '网络错误，请稍后再试')
    return undefined
  }

  async function trySync(lock: DoorLockView, way: Way): Promise<boolean> {
    if (way === 'network') {
      const work = okReply(syncDoorLockInfo({ id: lock.id }, { silent: true })).then(Boolean)
      return withProgress(work, { running: '正在同步中...' })
    }
    const link = linkTo(lock)
    const work = syncKeysByBle(link, KEY_SYNC_SECONDS)
    return stage.value === 'running' ? work : withProgress(work, bluetoothProgress(), () => link.release())
  }

  /** The authorization exists by now, so a failure leads to another try at this step alone, or on without it. */
  async function bringKeys(lock: DoorLockView): Promise<boolean> {
    for (let way: Way | undefined = 'bluetooth'; way;) {
      if (await trySync(lock, way)) return true
      way = await chooseWay(lock, {
        title: '同步失败',
        tips: '授权已生成，同步到门锁后才能开门',
        otherwise: '稍后同步',
      })
    }
    return false
  }

  async function issue(lock: DoorLockView | undefined, way: Way | undefined): Promise<LockAuthResult[] | undefined> {
    const fileId = lock && usesPhoto.value ? await faceFeature(lock) : ''
    if (fileId === undefined) return undefined
    const body = request({
      ...(lock && isNetworked(lock) && { isSendByNetwork: Number(way === 'network') }),
      ...(usesPhoto.value && { isLocalAddFace: 0, fileId }),
    })
    const results = (await okReply(addDoorLockAuth(body)))?.data?.authResultList
    if (!lock || !results?.some(({ isNeedSync }) => isNeedSync === 1) || !(await bringKeys(lock))) return results
    return results.map(result => ({ ...result, isNeedSync: 0 }))
  }

  const { busy, submit: save } = useSubmit(async () => {
    if (!check()) return false
    const lock = gen2Lock.value
    if (collected.value && !usesPhoto.value) return void (stage.value = 'waiting')
    const way = lock && (await wayTo(lock))
    if (lock && !way) return false
    if (lock && isNetworked(lock) && way === 'bluetooth' && !(await requireBluetooth())) return false
    if (usesPhoto.value && way === 'bluetooth') stage.value = 'running'
    const results = await issue(lock, way).finally(() => (stage.value = 'form'))
    if (!results) return false
    const names = Object.fromEntries(chosenDoors.value.map(door => [door.doorLockId, door.roomName]))
    const isGranted = results.some(({ isSucceed }) => isSucceed)
    // The password is copied from here to WeChat.
    if (isGranted) settleDrafts()
    // The save is over: a step back closes the results.
    const read = openPopup(GrantResults, { results, names, address: query.fullAddress })
    if (isGranted) void read.then(() => leave())
    return isGranted
  })

  // Cards, fingerprints and faces that the lock learns from the person

  /** A key that the lock has learnt and the back end doesn't know yet: another try records it, and makes no second one. */
  const unrecorded = shallowRef<DirectAuth>()

  async function record(): Promise<Outcome<void>> {
    const outcome = await outcomeOf(addDirectPwdAuth(unrecorded.value!))
    if (outcome.kind === 'done') unrecorded.value = undefined
    return outcome
  }

  /** What still lacks its record gets it now, or stays in the lock with the user's knowledge. */
  const { submit: leave } = useSubmit(async () => {
    for (let isKnown = false; unrecorded.value && !isKnown;)
      isKnown =
        (await withLoading(record())).kind !== 'done' &&
        (await confirm({
          title: '授权未能保存',
          tips: '门锁已录入的内容仍可开门，但系统中没有记录',
          cancelText: '再试一次',
          danger: '仍要离开',
        }))
    finish()
  })

  onBack(() => {
    if (stage.value === 'done' || unrecorded.value) void leave()
    // Before and after a failed enrolment the form comes back, with all that was typed.
    else if (stage.value === 'waiting' || stage.value === 'failed') stage.value = 'form'
    else return false
    return true
  })

  async function enrolOverBluetooth(lock: DoorLockView, method: OpenMethod): Promise<boolean> {
    const { scene, pwdType } = openMethods[method]
    const { personName: ownerName, personPhone: ownerPhone, startTime, endTime, comment: remarks } = grant()
    const { usageLimit, isSendNotify } = form
    const extraParam = { usageLimit, ownerName, ownerPhone, startTime, endTime, remarks, isSendNotify }
    if (!unrecorded.value) {
      const link = linkTo(lock)
      const task = { sceneKey: scene!, exclusive: true, timeOut: ENROLMENT_SECONDS, extraParam }
      const enrolled = (await link.waitConnected()) && (await link.run(task))
      if (!enrolled || !enrolled.ok) {
        toast('操作失败，请稍后再试')
        return false
      }
      unrecorded.value = { ...grant(), lockId: lock.id, thirdId: enrolled.extra.keyId, pwdType }
    }
    const outcome = await record()
    if (outcome.kind === 'refused') toast(outcome.msg || '网络错误，请稍后再试')
    return outcome.kind === 'done'
  }

  async function enrolOverNetwork(method: OpenMethod): Promise<boolean> {
    const body = request(method === 'lumioFace' ? { isLocalAddFace: 1 } : {})
    const outcome = await outcomeOf(addDoorLockAuth(body, { silent: true }))
    if (outcome.kind === 'refused') toast(['唤醒门锁失败', outcome.msg].filter(Boolean).join('：'))
    if (outcome.kind !== 'done') return false
    // What the lock has yet to learn hasn't succeeded either, so only a reason tells of a refusal.
    const refusal = outcome.data?.authResultList.find(({ isSucceed, failMsg }) => !isSucceed && failMsg)
    if (refusal) toast(`唤醒门锁失败：${refusal.failMsg}`)
    return !refusal
  }

  async function wakeAndWait(method: OpenMethod): Promise<void> {
    if (!(await withLoading(enrolOverNetwork(method), '正在唤醒门锁，请稍后···'))) return void (stage.value = 'failed')
    const hint = `请在倒计时内唤醒门锁，并按语音提示录入${openMethods[method].name}`
    await openPopup(WaitPopup, { title: '指令已下发', hint, deadline: Date.now() + ENROLMENT_SECONDS * 1000 })
    void leave()
  }

  // Whoever leaves the lock gives up the finger or card that it waits for.
  onHide(() => stage.value === 'running' && gen2Lock.value && linkTo(gen2Lock.value).release())

  const { submit: enrol } = useSubmit(async () => {
    const [lock, method] = [gen2Lock.value!, collected.value!]
    const way = unrecorded.value ? 'bluetooth' : await wayTo(lock)
    if (!way || (way === 'bluetooth' && !(await requireBluetooth()))) return
    if (way === 'network' && !isRealtimeLock(lock)) return wakeAndWait(method)
    needsPhone.value = way === 'bluetooth'
    stage.value = 'running'
    const isEnrolled = await (way === 'network' ? enrolOverNetwork(method) : enrolOverBluetooth(lock, method))
    stage.value = isEnrolled ? 'done' : 'failed'
  })

  return { stage, needsPhone, lacksRecord: computed(() => !!unrecorded.value), busy, save, enrol, leave }
}
