import { expect, it } from 'vitest'
import { connectEndpoints } from '@/core/endpoint'
import { finishScreen, HOME, open, screens, topScreen } from '@/core/navigation'
import { session } from '@/core/session'
// On a busy machine, loading it with the first notification would take too long.
import './places'
import { followNotification, resumePush } from './task'
import { refreshUnread } from './unread'

it('opens a notification in the employee’s own session, also while they look at an approval as a guest', () => {
  session.adopt({ token: 'own' })
  void open('pages/approve/partner', { q: 'link' })
  session.beginVisit('guest')
  followNotification({ pushMsgSubType: 41, extraParam: { id: 'b1', type: 3 } })
  expect([session.token.value, screens.map(({ route }) => route)]).toEqual(['own', [HOME]])
})

it('leaves notifications and unread messages to the employee while a guest comes back to the app', async () => {
  const asked: string[] = []
  connectEndpoints(async ({ url }) => ({ code: asked.push(url) }))
  session.end()
  followNotification('{"pushMsgSubType":41,"extraParam":"{\\"id\\":1789234567890123457,\\"type\\":3}"}')
  session.beginVisit('guest')
  await Promise.all([resumePush(), refreshUnread()])
  expect(asked).toEqual([])
  session.adopt({ token: 'own' })
  await resumePush()
  expect(topScreen.value).toMatchObject({ route: 'pages/house/detail', query: { houseId: '1789234567890123457' } })
})

it('opens a notification also for whoever leaves the form that they are being asked about', async () => {
  void open('pages/todoShare/addPending')
  const form = topScreen.value!
  form.leaving = new Promise(resolve => setTimeout(resolve, 50, true))
  void form.leaving.then(() => {
    Object.assign(form, { leaving: undefined, isLeft: true })
    finishScreen(form)
  })
  followNotification({ pushMsgSubType: 41, extraParam: { id: 'b2', type: 3 } })
  await expect.poll(() => topScreen.value?.query).toMatchObject({ houseId: 'b2' })
  expect(screens).not.toContain(form)
})
