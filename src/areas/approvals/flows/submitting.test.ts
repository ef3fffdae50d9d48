import { expect, it, vi } from 'vitest'
import { UnknownOutcome } from '@/core/request/types'
import { listBizAuditInstance } from '../api'
import { AuditRelation, AuditScene, AuditStatus } from '../codes'
import { submitting } from './submitting'

vi.mock('../api', () => ({ listBizAuditInstance: vi.fn() }))

/**
 * Meets all conditions of `isSubmitted`; the cases of the first table each change one of them, or
 * leave out the id.
 */
const own = {
  bizScene: AuditScene.checkOut,
  auditStatus: AuditStatus.running,
  auditRelationType: AuditRelation.submitter,
}
const lists = (approval: object) =>
  vi.mocked(listBizAuditInstance).mockResolvedValue({
    code: 200,
    data: { pendingAuditInstanceList: [approval], historyAuditInstanceList: [] } as never,
  })
/**
 * Rejects with `UnknownOutcome`, which sets a lost reply apart from a refusal.
 */
const lost = () => Promise.reject(new UnknownOutcome('No reply came'))

it.each([
  ['their own approval', {}, 'stay', { data: { id: 'stay', auditFlag: 1 } }],
  ['a colleague’s', { auditRelationType: AuditRelation.approver }, 'stay', undefined],
  ['the refused one', { auditStatus: AuditStatus.rejected }, 'stay', undefined],
  ['one about something else', { bizScene: AuditScene.checkIn }, 'stay', undefined],
  ['nothing of a new record', {}, undefined, undefined],
])('after a lost reply the user finds %s', async (_, differs, id, expected) => {
  lists({ ...own, ...differs })
  expect(await submitting(lost, id, AuditScene.checkOut)()).toEqual(expected)
})

it('looks again before the next try, and takes no changed form for the one that went in', async () => {
  const send = vi.fn((_day: string) => lost())
  const submit = submitting(send, 'stay', AuditScene.checkOut)
  // The lookup fails as well, so the first try ends with nothing known.
  vi.mocked(listBizAuditInstance).mockRejectedValue(new Error('offline'))
  expect(await submit('1')).toBeUndefined()
  lists(own)
  expect(await submit('1')).toBeDefined()
  // The second try has the same arguments as the one sent, so the lookup finds the approval and
  // nothing goes out twice.
  expect(send).toHaveBeenCalledTimes(1)
  send.mockResolvedValue({ code: 500, msg: '正在审批中' } as never)
  // The list still shows a running approval, but `["2"]` differs from the sent `["1"]`, so the
  // form is sent and its 500 counts as no success.
  expect(await submit('2')).toBeUndefined()
})

// A flag of 0 is an answer and is kept, although the list would say 1. With no id in the reply or
// from the caller, there is nothing to look up and the data comes back unchanged.
it.each([
  [{ id: 'lease' }, 1],
  [{ id: 'lease', auditFlag: 0 }, 0],
  [{}, undefined],
])('asks the record’s approvals where the reply %j leaves out whether it waits', async (data, auditFlag) => {
  lists({ ...own, bizScene: AuditScene.tenantContract })
  const saved = await submitting(async () => ({ code: 200, data }), undefined, AuditScene.tenantContract)()
  expect(saved).toEqual({ data: auditFlag === undefined ? data : { ...data, auditFlag } })
})
