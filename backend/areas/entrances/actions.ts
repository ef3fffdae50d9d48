/*
 * Keeps the passes of entrance gates in step with the gates and with the people who hold them.
 * grantPass ties a pass to a stay where there is one, and endOfPass works out its end anew at each
 * call, so that a departure counts without the pass being edited. Changes go through changePass,
 * which notes whether the gate could take them; syncPasses later makes up for those it missed. A
 * pass without a face is completed by its holder on a page whose link askForFace sends.
 */
import { GuardPlace, guardPlaceName, PassStatus } from '@/areas/entrances/codes'
import { AuthType } from '@/areas/locks/codes'
import type { Mark } from '@/core/marks'
import { requireRight } from '../../checks'
import { fail, ownRecord, type Context } from '../../context'
import type { Store } from '../../store'
import type { Room } from '../houses/model'
import { communityOf } from '../houses/rooms'
import { outsidePage } from '../outside/pages'
import { endWithStay, leavingOf, residenceOf } from '../tenantContracts/residence'
import type { Guard, StoredPass } from './model'

export const VIEW = 'mk_smartDevices_entranceGuard_ck'

/**
 * The right is checked before the lookup. The default mark is enough for viewing; callers that do
 * more pass a stricter one.
 */
export function findGuard(context: Context, id: string | undefined, mark: Mark = VIEW): Guard {
  requireRight(context, mark)
  return ownRecord(context, context.store.entranceGuards.get(id), '门禁不存在或已解绑')
}

/**
 * Building and unit must be empty texts where they don't apply, as they then add nothing. Building
 * 3 with unit 2 gives the community's name followed by 3栋2单元.
 */
export const addressOfGuard = (store: Store, guard: Guard): string =>
  `${communityOf(store, guard).name}${guard.buildingNo && `${guard.buildingNo}栋`}${guard.unit && `${guard.unit}单元`}`

/** It stands on the way to this house. */
export const leadsTo = ({ tenantId, communityId, locationType, buildingNo, unit }: Guard, { home }: Room): boolean =>
  tenantId === home.tenantId &&
  communityId === home.communityId &&
  (locationType === GuardPlace.community ||
    (buildingNo === home.buildingNo && (locationType === GuardPlace.building || unit === home.unit)))

/**
 * Worked out from the place of the gate at each call, not stored: a community gate covers all its
 * houses, a unit gate just those of its unit.
 */
const roomsBehind = (store: Store, guard: Guard): string[] =>
  store.houses.rooms
    .by('tenant', guard.tenantId)
    .filter(room => leadsTo(guard, room))
    .map(({ id }) => id)

/**
 * The omitted fields are set by grantPass itself, so a caller cannot override them through the
 * spread.
 */
type NewPass = Omit<StoredPass, 'id' | 'bizId' | 'isSynced' | 'createTime'>

export function grantPass(store: Store, pass: NewPass): StoredPass {
  const guard = store.entranceGuards.get(pass.guardId)!
  // Only a check-in authorization is tied to a residence; other passes keep an empty bizId.
  const stay =
    pass.authType === AuthType.checkIn ? residenceOf(store, roomsBehind(store, guard), pass, pass.startTime) : undefined
  const granted = store.passes.add({
    ...{ id: store.newId(), bizId: stay?.id ?? '', isSynced: guard.isOnline, createTime: store.now() },
    ...pass,
  })
  // Needs the stored pass, so it follows the add. toldEnd records the end that the gate was given,
  // which may differ later from what endOfPass yields.
  granted.toldEnd = endOfPass(store, granted)
  return granted
}

/** Whoever leaves passes no longer. */
export const endOfPass = (store: Store, pass: StoredPass): number =>
  endWithStay(pass.endTime, leavingOf(store, pass, roomsBehind(store, store.entranceGuards.get(pass.guardId)!)))!

export function passStatus(store: Store, pass: StoredPass): PassStatus {
  // The order decides when several states apply: a frozen pass that has run out is expired, and a
  // frozen one without a face is frozen. A pass is still valid at the very moment of its end.
  if (pass.isRemoving || endOfPass(store, pass) < store.now()) return PassStatus.expired
  if (pass.isFrozen) return PassStatus.frozen
  if (!pass.hasFace) return PassStatus.awaitsFace
  return pass.startTime > store.now() ? PassStatus.upcoming : PassStatus.active
}

/** A gate that is offline learns of the change when it is next synchronised. */
export function changePass(store: Store, pass: StoredPass, changes: Partial<StoredPass>): void {
  // isSynced comes last, so `changes` cannot set it.
  Object.assign(pass, changes, { isSynced: store.entranceGuards.get(pass.guardId)!.isOnline })
  // A pass to be removed stays in the store while its gate is offline, shown as expired, and goes
  // once a change reaches the gate.
  if (pass.isRemoving && pass.isSynced) store.passes.remove(pass)
}

/** The gate has taken all passes as they are now. */
export function syncPasses(store: Store, guard: Guard): void {
  // Call this only for a gate that is online: toldEnd is written either way. Passes waiting for
  // removal disappear here, through changePass.
  for (const pass of store.passes.by('guard', guard.id)) changePass(store, pass, { toldEnd: endOfPass(store, pass) })
}

const facePage = outsidePage('entranceFace', (store, { passId }: { passId: string }) => {
  const pass = store.passes.get(passId) ?? fail('授权不存在或已删除', 404)
  const guard = store.entranceGuards.get(pass.guardId)!
  return {
    title: '录入人脸',
    facts: [
      ['门禁', addressOfGuard(store, guard)],
      ['被授权人', pass.personName],
    ],
    closed: passStatus(store, pass) === PassStatus.awaitsFace ? undefined : '无需再录入人脸',
    actions: {
      enter: {
        label: '拍照录入',
        run() {
          // Going through changePass also marks whether the gate has the face yet.
          changePass(store, pass, { hasFace: true })
          return '录入成功'
        },
      },
    },
  }
})

/**
 * The pass must already be stored, because the link carries its id and the page looks it up again.
 */
export function askForFace(store: Store, pass: StoredPass): void {
  const guard = store.entranceGuards.get(pass.guardId)!
  const gate = `${addressOfGuard(store, guard)}的${guardPlaceName(guard.locationType)}门禁`
  store.send({
    to: pass.personPhone,
    text: `请录入人脸，用于通行${gate}：${facePage.link(store, { passId: pass.id })}`,
  })
}

/** Its authorizations and records go with it, and its device can be bound anew. */
export function unbindGuard(store: Store, guard: Guard): void {
  // What belongs to the gate goes first and the gate last, since endOfPass and changePass count on
  // finding the gate of every pass.
  for (const pass of store.passes.by('guard', guard.id)) store.passes.remove(pass)
  for (const passage of store.passages.by('guard', guard.id)) store.passages.remove(passage)
  for (const alarm of store.guardAlarms.by('guard', guard.id)) store.guardAlarms.remove(alarm)
  store.entranceGuards.remove(guard)
}
