import type { SignedPeriod } from '@/areas/clues/api'
import { ClueStatus, clueStates, EnquiryStatus, Pool, type ClueKind } from '@/areas/clues/codes'
import { addDays } from '../../clock'
import { fail, type Context } from '../../context'
import type { Store } from '../../store'
import type { Employee } from '../accounts/model'
import { addFollowUp } from '../followUps/actions'
import { notify } from '../messages/messages'
import type { Reservation } from '../reservations/model'
import type { Clue, Reminder, StoredFields } from './model'

export const familyOf = { renter: 'sourceTenant', owner: 'sourceOwner' } as const
export const subTypes = { renter: 51, owner: 52, online: 53 }

export const logOn = (
  store: Store,
  { id, tenantId, kind }: Clue,
  empId: string,
  content: string,
  extras: SignedPeriod = {},
) => addFollowUp(store, { tenantId, family: familyOf[kind], bizId: id, empId, content, extras })

/** What a lead has once it is this employee's. */
export const heldBy = (store: Store, { empId, deptId }: Employee) => ({
  assigneeId: empId,
  deptId,
  assignedAt: store.now(),
})

/** One person is followed in one lead at a time. */
export function refuseTwin(store: Store, lead: Pick<Clue, 'tenantId' | 'kind' | 'phone'> & { id?: string }): void {
  const isTwin = ({ id, kind, phone, status }: Clue) =>
    id !== lead.id && kind === lead.kind && phone === lead.phone && status === ClueStatus.open
  if (store.clues.by('tenant', lead.tenantId).some(isTwin)) fail('该手机号已有跟进中的线索')
}

export function addClue(store: Store, kind: ClueKind, by: Employee, fields: StoredFields & Partial<Clue>): Clue {
  const clue = store.clues.add({
    id: store.newId(),
    tenantId: by.tenantId,
    deptId: by.deptId,
    kind,
    status: ClueStatus.open,
    createTime: store.now(),
    demandHouseTypeIds: [],
    shares: [],
    ...(fields.clueType === Pool.private && heldBy(store, by)),
    ...fields,
  })
  logOn(store, clue, by.empId, '录入线索')
  return clue
}

export const remindOf = (store: Store, clue: Clue, reminder: Omit<Reminder, 'clueId' | 'isHolders'>) =>
  store.clueReminders.add({ ...reminder, clueId: clue.id, isHolders: reminder.empId === clue.assigneeId })

export function closeClue(
  store: Store,
  clue: Clue,
  empId: string,
  status: ClueStatus,
  reason: string,
  period: SignedPeriod = {},
): void {
  Object.assign(clue, { status, closingReason: reason })
  const { id } = logOn(store, clue, empId, [clueStates[status].text, reason].filter(Boolean).join('：'), period)
  if (period.signedBeginTime && period.signedEndTime)
    remindOf(store, clue, {
      id,
      empId,
      time: addDays(period.signedEndTime, -30),
      content: '签约周期即将结束，请及时跟进',
    })
}

/** A contract or a reservation was made from a lead or from a booked viewing, which ends it. */
export function winLead(
  { store, me }: Context,
  kind: ClueKind,
  id: string | undefined,
  outcome: string,
  contractId?: string,
): void {
  const { tenantId, empId } = me.employee
  const [clue, enquiry] = [store.clues.get(id), store.enquiries.get(id)]
  if (clue?.tenantId === tenantId && clue.kind === kind && clue.status === ClueStatus.open) {
    closeClue(store, clue, empId, ClueStatus.won, outcome)
    clue.contractId = contractId
  }
  if (enquiry?.tenantId === tenantId && enquiry.status === EnquiryStatus.pending) enquiry.status = EnquiryStatus.handled
}

function reopen(store: Store, clue: Clue | undefined, empId: string, why: string): void {
  if (clue?.status !== ClueStatus.won) return
  Object.assign(clue, { status: ClueStatus.open, closingReason: undefined })
  logOn(store, clue, empId, `${why}，继续跟进`)
}

/** Whoever has signed nothing after all is followed again, unless their reservation stands once more. */
export function reopenLead(
  store: Store,
  { id, tenantId, reservationId }: { id: string; tenantId: string; reservationId?: string },
  empId: string,
  why = '合同已作废',
): void {
  const booked = store.reservations.get(reservationId)?.lead?.id
  const clue = store.clues.by('tenant', tenantId).find(one => one.contractId === id || one.id === booked)
  reopen(store, clue, empId, why)
}

/** A lead that a reservation had won is open again once that has come to nothing, until it is restored. */
export function followReservation(store: Store, { lead, ended }: Pick<Reservation, 'lead' | 'ended'>, empId: string) {
  const clue = store.clues.get(lead?.id)
  if (ended) reopen(store, clue, empId, '预定已取消')
  else if (clue?.status === ClueStatus.open) closeClue(store, clue, empId, ClueStatus.won, '已预定')
}

export function sendDueReminders(store: Store): void {
  for (const reminder of store.clueReminders.all().filter(({ time }) => time <= store.now())) {
    store.clueReminders.remove(reminder)
    const clue = store.clues.get(reminder.clueId)
    if (!clue || !store.followUps.get(reminder.id)) continue
    const content = `${clue.name}：${reminder.content || '到了您设置的跟进时间'}`
    notify(store, [(reminder.isHolders && clue.assigneeId) || reminder.empId], {
      type: 'clue',
      subType: subTypes[clue.kind],
      title: '线索跟进提醒',
      content,
      about: { id: clue.id },
    })
  }
}
