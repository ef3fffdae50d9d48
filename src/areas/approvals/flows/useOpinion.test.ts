/*
 * Submits the opinion form against stubbed endpoints and checks when a decision counts as taken,
 * when the form is closed, and which ids a batch sends. `openForm` mounts the composable and hands
 * out its `submit`, so the tests need no fields.
 */
import { mount } from '@vue/test-utils'
import { shallowReactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { AuditResult, AuditStatus } from '../codes'
import { useOpinion, type OpinionSubject } from './useOpinion'

/** Brings the button of an open form. */
function openForm(subject: OpinionSubject, onDone = () => {}, close = () => {}) {
  let submit: ReturnType<typeof useOpinion>['submit']
  mount({ setup: () => void ({ submit } = useOpinion(subject, 'other', onDone, close)), render: () => null })
  return submit!
}

// Success takes an accepted reply whose `successFlag` isn't 0; a missing flag counts as taken.
it.each([
  [{ code: 200, data: { successFlag: 1 } }, true],
  [{ code: 200, data: {} }, true],
  [{ code: 200, data: { successFlag: 0 } }, false],
  [{ code: 400, msg: '已被他人处理' }, false],
])('after the answer %j a decision is taken: %s', async (reply, isTaken) => {
  connectEndpoints(async () => reply)
  // One approval goes through `operationAudit` and a list through `batchAudit`, yet both are
  // judged alike.
  for (const what of [{ auditInstanceId: 'a' }, { idList: ['a', 'b'] }]) {
    const onDone = vi.fn()
    await openForm({ result: AuditResult.pass, ...what }, onDone)()
    expect(onDone).toHaveBeenCalledTimes(Number(isTaken))
  }
})

it.each([
  [AuditStatus.withdrawn, 1],
  [AuditStatus.running, 0],
])('after a refusal an approval of state %i closes the form %i times', async (bizStatus, times) => {
  // The decision is refused, while the query for the approval's head, told by 'view' in its URL,
  // reports the state. A state above running means nothing is left to decide, so the form closes.
  connectEndpoints(async ({ url }) => (url.includes('view') ? { code: 200, data: { bizStatus } } : { code: 400 }))
  const close = vi.fn()
  await openForm({ result: AuditResult.pass, auditInstanceId: 'a' }, undefined, close)()
  expect(close).toHaveBeenCalledTimes(times)
})

it('goes out again without what has left the list since the refusal', async () => {
  const sent: unknown[] = []
  connectEndpoints(async ({ data }) => {
    sent.push((data as { auditInstanceIdList: string[] }).auditInstanceIdList)
    return { code: 400, msg: '已被他人处理' }
  })
  // Has to be reactive, as the form reads `idList` through a computed value that would otherwise
  // keep the first list.
  const subject = shallowReactive({ result: AuditResult.pass, idList: ['a', 'b'] })
  const submit = openForm(subject)
  await submit()
  subject.idList = ['b']
  await submit()
  subject.idList = []
  await submit()
  // Three submits but two requests: with an empty list `count` is 0, and the form stops before
  // sending.
  expect(sent).toEqual([['a', 'b'], ['b']])
})
