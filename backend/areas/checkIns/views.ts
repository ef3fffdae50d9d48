/*
 * Builds what a viewer gets to see of a stay. toCheckIn makes the shorter entry, toRecord extends
 * it with terms, people, files and the check-out asked for, and `view` tests access before it
 * answers with the record. Phone numbers pass through phoneFor with the viewer at hand, so two
 * viewers may get different text for the same stay. The rule for the buttons reads the same
 * record, so its fields matter beyond display.
 */
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import {
  checkInAuditView,
  viewCheckIn,
  type CheckInEntry,
  type CheckInRecord,
  type Occupant,
} from '@/areas/checkIns/api'
import { checkInStates } from '@/areas/checkIns/codes'
import { fromMember, toOccupant } from '@/areas/checkIns/rules/person'
import { QuitType } from '@/areas/endings/codes'
import { formatDate, parseDate } from '@/core/date'
import { requireRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import { flag } from '../../queries'
import type { Store } from '../../store'
import { auditOf, takesPart } from '../approvals/state'
import { askedRequest } from '../endings/state'
import { anyRoom } from '../houses/rooms'
import { staffOf } from '../houses/staff'
import { placeOf } from '../houses/whereabouts'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { toMember } from '../people/profiles'
import { findTemplate } from '../signing/templates'
import { checkInStatus, modelUnder } from './actions'
import { conventionSigning, signFlagOf } from './documents'
import { isTenantsOwn } from './guards'
import type { CheckIn } from './model'

/** How the stay's latest approval of this scene stands. */
export const auditStatusIn = (store: Store, { id }: CheckIn, scene: AuditScene): AuditStatus =>
  store.approvals.by('record', id).findLast(one => one.scene === scene && !one.isSetAside)?.status ?? AuditStatus.none

/**
 * Undefined unless the stay was left, so a voided one has no type. The check-out's own type comes
 * first; without it, a contract that ended in breach makes this a breach, and anything else is
 * normal.
 */
export const terminateTypeOf = (store: Store, { ended, quit, contractId }: CheckIn): QuitType | undefined => {
  if (ended?.how !== 'left') return undefined
  const isBreach = store.tenantContracts.get(contractId)?.ended?.how === 'breach'
  return quit?.terminateType ?? (isBreach ? QuitType.breach : QuitType.normal)
}

/**
 * The comparison is strict, so a stay whose accounts were opened at registration doesn't wait for
 * them. A room without meters has nothing to open.
 */
const awaitsDevices = (store: Store, stay: CheckIn): boolean =>
  !stay.ended && stay.devicesOpenAt > store.now() && store.meters.by('room', stay.roomId).length > 0

export function toCheckIn({ store, me }: Context, stay: CheckIn): CheckInEntry {
  const { id, tenantId, ended, quit, contractId, periodMonth, deduction, createTime, templateId } = stay
  const customer = customerOf(store, stay)
  const { name, gender, managerName } = customer
  const { phone } = contactOf(customer)
  // Relies on the room still being found for a stay that is long over.
  const { houseType, deptId } = anyRoom(store, stay.roomId)!.home
  const contract = store.tenantContracts.get(contractId)
  const lessee = contract && customerOf(store, contract)
  const isOwn = isTenantsOwn(store, stay)
  const status = checkInStatus(stay)
  // quiteIsSyncTenant is 2 once confirmed, 1 while a confirmation is awaited, and otherwise
  // undefined. toRecord depends on that undefined to fall back on the request.
  const confirmation = {
    quiteConfirmType: quit?.awaits,
    quiteIsSyncTenant: quit?.isConfirmed ? 2 : quit?.awaits && 1,
    quiteTemplateId: quit?.templateId,
  }
  // A stay under a tenant's own contract shows its phone by the rule for tenants, others by the
  // one for check-ins. A stay yet to begin gets its own status name, while `status` remains what
  // checkInStatus gives.
  return {
    ...auditOf(store, me, id),
    ...placeOf(store, stay.roomId),
    ...{
      id,
      tenantId,
      houseType,
      deptId,
      name,
      gender,
      status,
      contractId,
      periodMonth,
      deduction,
      createTime,
      templateId,
    },
    ...confirmation,
    phone: phoneFor(me, isOwn ? 'tenant' : 'checkIn', phone),
    managerName: managerName || undefined,
    statusName: !ended && stay.begin > store.now() ? '待入住' : checkInStates[status].text,
    beginTime: stay.begin,
    endTime: stay.end,
    actualEndTime: ended?.how === 'left' ? ended.time : undefined,
    modelType: contract && modelUnder(store, contract),
    renterContract: contract &&
      lessee && {
        id: contract.id,
        name: lessee.name,
        phone: phoneFor(me, 'tenant', contactOf(lessee).phone),
        beginTime: contract.begin,
        endTime: contract.end,
      },
    isEvaluated: flag(stay.evaluation),
    signFlag: signFlagOf(store, stay),
    isShowSign: flag(!isOwn),
    quiteSignFlag: flag(quit?.awaits && quit.templateId),
    quitAuditStatus: auditStatusIn(store, stay, AuditScene.checkOut),
    perfectInfo: { ...confirmation, econtractId: conventionSigning.signingOf(store, id)?.id },
  }
}

export function toRecord(context: Context, stay: CheckIn): CheckInRecord {
  const { store, me } = context
  const entry = toCheckIn(context, stay)
  const { price, deposit, settlementDay, settlementMonth, prePayDays, otherFeeList, signTime, signEmpId } = stay
  // Exchanges file ids for the files. An empty phone is kept as it is and doesn't go through
  // phoneFor.
  const shown = ({ fileIds, phone, ...person }: Occupant): Occupant => ({
    ...person,
    phone: phone && phoneFor(me, 'checkIn', phone),
    fileList: filesByIds(store, fileIds),
  })
  const known = toOccupant(fromMember(toMember(store, customerOf(store, stay))), formatDate(store.now()))
  const { name, gender, idType, idNo } = known
  // Name, gender and certificate come from the customer's record even where the stay has a
  // profile, so a later correction there shows here as well. The phone is blanked because the
  // record takes the one that toCheckIn has already prepared for this viewer.
  const occupant = shown({ ...(stay.profile ?? known), name, gender, idType, idNo, phone: '' })
  /** The one that waits or was refused last, else the one that holds. */
  const checkOut = askedRequest(store, { id: stay.id, kind: 'checkIn' }) ?? store.endings.get(stay.id)?.request
  // The check-out asked for only fills gaps, since what the stay itself has settled comes before
  // each `??`. While a request still waits, actualEndTime is therefore the day that it asks for.
  return {
    ...entry,
    ...(checkOut && {
      actualEndTime: entry.actualEndTime ?? parseDate(checkOut.quiteDate)?.getTime(),
      quiteIsSyncTenant: entry.quiteIsSyncTenant ?? checkOut.isSendConfirm,
      quiteTemplateId: entry.quiteTemplateId ?? checkOut.templateId,
    }),
    ...{ price, deposit, settlementDay, settlementMonth, prePayDays, otherFeeList, signTime, signEmpId },
    perfectInfo: { ...occupant, ...entry.perfectInfo, phone: entry.phone },
    togetherPersonList: stay.coResidents.map(shown),
    annexList: [...occupant.fileList!, ...filesByIds(store, [...stay.annexIds, ...(checkOut?.fileIds ?? [])])],
    followRentPrice: flag(stay.followsRent),
    priceBearPercent: stay.share,
    addExplanation: stay.explanation,
    signEmpName: staffOf(store, signEmpId).name,
    templateName: stay.templateId && findTemplate(stay.templateId).name,
    isAutoSettlement: flag(stay.settlesItself ?? !stay.end),
    isDelete: flag(stay.isDeleted),
    smartDeviceOpenButtonShow: awaitsDevices(store, stay),
    terminateType: terminateTypeOf(store, stay) ?? checkOut?.terminateType,
    quiteReason: checkOut?.quiteReason ?? stay.ended?.reason,
    quitComment: checkOut?.quiteComment,
  }
}

function view({ id }: { id: string }, context: Context): CheckInRecord {
  const stay = ownRecord(context, context.store.checkIns.get(id), '入住信息不存在')
  // Whoever takes part in the approval may look without these rights, though the stay still has to
  // pass ownRecord first.
  if (!takesPart(context, id)) requireRight(context, ['mk_house_chec_in_ck', 'mk_fin_bill'])
  return toRecord(context, stay)
}

/**
 * Both requests get the same record under the same access test.
 */
export const viewHandlers = [answer(viewCheckIn, view), answer(checkInAuditView, view)]
