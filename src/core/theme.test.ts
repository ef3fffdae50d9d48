/*
 * Takes the shared themeColor through two session tokens and compares it after each change.
 */
import { expect, it } from 'vitest'
import { session } from './session'
import { applyCompanyColor, chooseColor, themeColor } from './theme'

it("keeps a chosen colour over the company's, until another company comes", () => {
  session.adopt({ token: 'first' })
  chooseColor('#0A7F5A', '#C2336B')
  applyCompanyColor('#C2336B')
  expect(themeColor.value).toBe('#0A7F5A')
  chooseColor(undefined, '#C2336B')
  expect(themeColor.value).toBe('#C2336B')
  chooseColor('#0A7F5A', '#C2336B')
  session.adopt({ token: 'second' })
  // An empty company colour falls back to the standard one, #165DFF.
  applyCompanyColor('')
  expect(themeColor.value).toBe('#165DFF')
})
