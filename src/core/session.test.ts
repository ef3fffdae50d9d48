/*
 * Runs sign-ins and restores against one shared session and storage that nothing resets between
 * the cases, so the first case has to run before anything is adopted.
 */
import { expect, it } from 'vitest'
import { session } from './session'
import { storage } from './storage'

it('takes a token without its rights for no session', () => {
  storage.set('token', 'left in the keychain')
  session.restore()
  expect(session.isSignedIn.value).toBe(false)
  // Even without a menu tree this stores an empty markArr, which lets the next restore keep the
  // token.
  session.adopt({ token: 'new' })
  session.restore()
  expect(session.isSignedIn.value).toBe(true)
})

it('takes nobody for the administrator of the next enterprise', () => {
  session.adopt({ token: 'first', isAdmin: 1 })
  expect(session.isAdmin.value).toBe(true)
  session.adopt({ token: 'second' })
  session.restore()
  expect(session.isAdmin.value).toBe(false)
})

it("keeps nobody's name for the next account", () => {
  session.adopt({ token: '', accountId: 'a1', accountName: '柳青', jump: 2 })
  // The absent name removes a1's before jump 2 ends the call.
  session.adopt({ token: '', accountId: 'a2', jump: 2 })
  expect(storage.get('accountName')).toBeUndefined()
})
