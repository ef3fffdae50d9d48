/*
 * Answers requests about the passes that let people through a gate, from listing and granting to
 * freezing and removal. A pass's status is worked out by passStatus when it is needed; it is both
 * shown to the caller and used to decide which operations the caller may carry out. Requests that
 * name a pass go through findPass, and bulk ones through concerned, before changePass alters
 * anything.
 */
import {
  addPass,
  countPasses,
  freezeEntranceGuardAuth,
  inviteEntranceGuardFace,
  listPasses,
  removeEntranceGuardAuth,
  saveEntranceFace,
  unfreezeEntranceGuardAuth,
  viewPass,
  type Pass,
  type PassChange,
} from '@/areas/entrances/api'
import { passOperations, type PassOperation } from '@/areas/entrances/rules/operations'
import { answer, fail, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag, is, newestFirst, page } from '../../queries'
import type { Store } from '../../store'
import { isInStep } from '../devices/grants'
import { staffOf } from '../houses/staff'
import { addressOfGuard, askForFace, changePass, endOfPass, findGuard, grantPass, passStatus } from './actions'
import type { StoredPass } from './model'

const SEE = 'mk_smartDevices_entranceGuard_cksqjl'

/**
 * The pass's gate must still be in the store, since the address and the sync flag are read from
 * it. The end time shown comes from endOfPass, not straight from the stored field.
 */
function toView(store: Store, pass: StoredPass): Pass {
  const guard = store.entranceGuards.get(pass.guardId)!
  const { id, authType, personName, personPhone, startTime, comment, createTime } = pass
  return {
    ...{ id, authType, personName, personPhone, startTime, comment, createTime },
    endTime: endOfPass(store, pass),
    authStatus: passStatus(store, pass),
    syncStatus: flag(isInStep(store, guard, pass, endOfPass(store, pass))),
    personImage: filesByIds(store, [pass.fileId ?? ''])[0]?.origin,
    fullAddress: addressOfGuard(store, guard),
    createrName: staffOf(store, pass.empId).name,
  }
}

const passesOf = (context: Context, guardId: string) =>
  newestFirst(context.store.passes.by('guard', findGuard(context, guardId, SEE).id)).map(pass =>
    toView(context.store, pass),
  )

/**
 * Both the pass's status and the caller's marks count, so the right alone is not enough once the
 * status has moved on.
 */
const allows = ({ store, me }: Context, pass: StoredPass, operation: PassOperation) =>
  passOperations({ authStatus: passStatus(store, pass) }, me.marks).some(({ type }) => type === operation)

function findPass(context: Context, id: string, operation?: PassOperation): StoredPass {
  const pass = context.store.passes.get(id) ?? fail('授权不存在或已删除', 404)
  // Called for its check alone; the gate that it returns is not needed here.
  findGuard(context, pass.guardId, SEE)
  return !operation || allows(context, pass, operation) ? pass : fail('暂无权限，或授权状态已变化')
}

/** The authorization, and with `isAll` the person's others that the operation suits. */
function concerned(context: Context, { id, isAll }: PassChange, operation: PassOperation): StoredPass[] {
  const { store, me } = context
  const pass = findPass(context, id, operation)
  if (!isAll) return [pass]
  // People are matched by phone number across the gates of the caller's tenant. The named pass
  // must suit the operation or the request fails, while others that don't suit it are just left
  // out. A pass whose gate is gone has no tenant to compare and drops out too.
  return store.passes
    .all()
    .filter(other => other.personPhone === pass.personPhone && allows(context, other, operation))
    .filter(other => store.entranceGuards.get(other.guardId)?.tenantId === me.enterprise.tenantId)
}

export const passHandlers = [
  answer(listPasses, ({ entranceGuardId, status, ...query }, context) =>
    page(
      passesOf(context, entranceGuardId).filter(({ authStatus }) => is(status, authStatus)),
      query,
    ),
  ),
  answer(countPasses, ({ entranceGuardId }, context) => {
    const passes = passesOf(context, entranceGuardId)
    return { total: passes.length }
  }),
  answer(viewPass, ({ id }, context) => toView(context.store, findPass(context, id))),

  answer(
    addPass,
    ({ entranceGuardIdList, authType, personName, personPhone, startTime, endTime, comment = '' }, context) => {
      const { store, me } = context
      // Written as a negation so that an end time that is missing or not a number is refused as
      // well as one equal to the start.
      if (!(endTime > startTime)) fail('授权结束时间须晚于开始时间')
      if (endTime <= store.now()) fail('授权结束时间须晚于当前时间')
      for (const guardId of entranceGuardIdList) {
        findGuard(context, guardId, 'mk_smartDevices_entranceGuard_mjsq')
        // Each gate gets a pass of its own, so one person granted two gates has two records that
        // are later frozen or removed one by one, or together with isAll.
        const pass = grantPass(store, {
          ...{ guardId, authType, personName, personPhone, startTime, endTime, comment },
          ...{ hasFace: false, isFrozen: false, empId: me.employee.empId },
        })
        askForFace(store, pass)
      }
    },
  ),
  answer(inviteEntranceGuardFace, ({ id, forceCover }, context) => {
    // Asking again when a face may already be there is an operation of its own, with its own
    // conditions.
    const pass = findPass(context, id, forceCover ? 'enterAgain' : 'invite')
    // The old face is dropped before the new request, so that the pass counts as having none until
    // another arrives.
    if (forceCover) changePass(context.store, pass, { hasFace: false, fileId: undefined })
    askForFace(context.store, pass)
  }),
  answer(saveEntranceFace, ({ authId, fileId }, context) => {
    changePass(context.store, findPass(context, authId, 'upload'), { hasFace: true, fileId })
  }),
  answer(freezeEntranceGuardAuth, (query, context) => {
    // The list is complete before the first change, so freezing one pass can't affect which others
    // are chosen.
    for (const pass of concerned(context, query, 'freeze')) changePass(context.store, pass, { isFrozen: true })
  }),
  answer(unfreezeEntranceGuardAuth, (query, context) => {
    for (const pass of concerned(context, query, 'unfreeze')) changePass(context.store, pass, { isFrozen: false })
  }),
  answer(removeEntranceGuardAuth, (query, context) => {
    const { store } = context
    // The record stays in the table, marked as being removed and ending now, because the gate may
    // still let the person in.
    for (const pass of concerned(context, query, 'delete'))
      changePass(store, pass, { isRemoving: true, endTime: store.now() })
  }),
]
