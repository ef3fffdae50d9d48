/*
 * Checks which session a tab opens with, where sessionStorage holds the tab's own and localStorage
 * the one last used in the browser.
 */
import { afterEach, expect, it } from 'vitest'
import { openStorage, storage } from './storage'

afterEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

const keep = (store: Storage, [token, empAccountId, authCode]: string[]) => {
  for (const [key, value] of Object.entries({ token, empAccountId, employeeObj: { authCode } }))
    store.setItem(`app.${key}`, JSON.stringify(value))
}

// Each row gives the tab's own entries, the last ones and the expected token. In the third,
// account 2 differs from 1, so B1 replaces A1.
it.each([
  ['its own company', ['A1', '1', 'A'], ['B1', '1', 'B'], 'A1'],
  ['the newest token of the same one', ['A1', '1', 'A'], ['A2', '1', 'A'], 'A2'],
  ['whoever has signed in since', ['A1', '1', 'A'], ['B1', '2', 'B'], 'B1'],
  ['nobody, where another tab has signed out', ['A1', '1', 'A'], [], undefined],
  ['the last company, as a new tab', [], ['B1', '1', 'B'], 'B1'],
])('begins a tab with %s', async (_, own, last, token) => {
  if (own.length) keep(sessionStorage, own)
  if (last.length) keep(localStorage, last)
  await openStorage()
  expect(storage.get('token')).toBe(token)
})
