import { expect, it } from 'vitest'
import { HOME, open, screens } from '@/core/navigation'
import { session } from '@/core/session'
import { followNotification } from './task'

it('opens a notification in the employee’s own session, also while they look at an approval as a guest', () => {
  session.adopt({ token: 'own' })
  void open('pages/approve/partner', { q: 'link' })
  session.beginVisit('guest')
  followNotification({ pushMsgSubType: 41, extraParam: { id: 'b1', type: 3 } })
  expect([session.token.value, screens.map(({ route }) => route)]).toEqual(['own', [HOME]])
})
