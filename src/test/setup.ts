/*
 * Empties the page body after each test, so leftover markup can't reach the next.
 */
import { afterEach } from 'vitest'

afterEach(() => {
  document.body.innerHTML = ''
})
