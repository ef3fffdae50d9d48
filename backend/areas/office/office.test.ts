/*
 * Runs the office area through a started backend, with requests of three signed-in employees and a
 * clock that the tests move forward. The first test follows one bulletin from its schedule to its
 * withdrawal, the second a to-do up to its reminder. Each step builds on the state left by the one
 * before, so the order of the requests matters.
 */
import { expect, it } from 'vitest'
import { HOUR } from '../../clock'
import { startBackend } from '../../testBackend'

type Messages = { records: { title: string; extraParam: string }[] }

async function startOffice() {
  const backend = await startBackend()
  const [admin, steward, bookkeeper] = await Promise.all(
    ['13800000001', '13800000002', '13800000006'].map(async phone => (await backend.signIn(phone)).token),
  )
  const messages = async (token: string | undefined, fuzzyKeyword: string) =>
    (await backend.post<Messages>('/app2b/push_message/list', { fuzzyKeyword }, token)).data.records
  return { ...backend, admin, steward, bookkeeper, messages }
}

it('releases a timed bulletin once, to its departments only, and hides it when withdrawn', async () => {
  const { post, store, wait, messages, admin, steward, bookkeeper } = await startOffice()
  const form = { userType: 'EMP', type: 1, title: '门店会议', targetIdList: ['d110'], operateType: 2 }
  const timed = { ...form, isScheduled: 1, releaseTime: store.now() + HOUR }
  // The steward may receive the bulletin but not add it; only the administrator's identical
  // request below succeeds in storing one.
  expect((await post('/app2b/bulletin/add', timed, steward)).code).not.toBe('200')
  await post('/app2b/bulletin/add', timed, admin)
  expect(await messages(steward, form.title)).toEqual([])
  wait(HOUR)
  // The bookkeeper is outside the department d110, so even after the release nothing arrives.
  expect(await messages(bookkeeper, form.title)).toEqual([])
  const received = await messages(steward, form.title)
  expect(received).toHaveLength(1)

  // The message carries the bulletin's id as JSON, and the parsed object serves as the body of the
  // requests that follow.
  const about = JSON.parse(received[0]!.extraParam) as object
  const codeFor = async (token?: string) => (await post('/app2b/bulletin/view_msg', about, token)).code
  expect([await codeFor(steward), await codeFor(bookkeeper)]).toEqual(['200', '404'])
  // A released bulletin can't be removed; it has to be withdrawn first.
  expect((await post('/app2b/bulletin/remove', about, admin)).code).not.toBe('200')
  await post('/app2b/bulletin/update_and_release', { ...form, ...about }, admin)
  // The count stays at one because republishing takes back the earlier message before sending the
  // new one. This form has no schedule, so it goes out at once.
  expect(await messages(steward, form.title)).toHaveLength(1)
  await post('/app2b/bulletin/withdraw', about, admin)
  expect(await codeFor(steward)).toBe('404')
  expect(await messages(steward, form.title)).toEqual([])
})

it('reminds of a to-do once, in both ways, and keeps it from colleagues', async () => {
  const { post, store, wait, messages, admin, steward } = await startOffice()
  const todo = { content: '抄水表', remindDate: store.now() + HOUR, remindWayList: [1, 2] }
  await post('/users/employee_todo_share/insert', todo, admin)
  wait(HOUR)
  // An extra request after the reminder is due: if each request reminded again, the next one would
  // find more than one message.
  await messages(admin, '')
  const received = await messages(admin, todo.content)
  // One message in the list and one SMS in the outbox, for the two ways chosen above.
  expect([received.length, store.outbox.filter(({ text }) => text.includes(todo.content)).length]).toEqual([1, 1])
  const about = JSON.parse(received[0]!.extraParam) as object
  expect((await post('/users/employee_todo_share/del', about, steward)).code).toBe('404')
})
