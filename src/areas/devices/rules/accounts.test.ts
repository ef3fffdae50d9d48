/*
 * Checks the account rules by two tables: what `toNewAccount` sends for a form, and whether a
 * stored secret shows in the rows for list and detail.
 */
import { expect, it } from 'vitest'
import { accountDetail, accountLines, blankAccount, toNewAccount } from './accounts'

const typed = { thirdPartyAccountId: 'id', thirdPartyAppId: 'app', callbackPort: '80' }

it.each([
  [{ brand: 1 }, { thirdPartyAccountId: 'id', thirdPartyAppId: '', ymxnType: 2 }, ['oemVersion', 'mode']],
  [{ brand: 23 }, { oemVersion: '5.0.16', thirdPartyAppId: 'app' }, ['customConfig', 'callbackPort']],
  [{ brand: 23, oemVersion: '3.1.4' }, { customConfig: { callbackPort: '80' } }, ['callbackPort']],
  [{ brand: 24, mode: 3 }, { mode: 3, ymxnType: 1, thirdPartyAccountId: '' }, ['instanceCityName']],
])('sends the account %j', (form, has, lacks) => {
  // The row's form is spread last, so its brand replaces the 0, while mode and version keep their
  // defaults unless the row sets them.
  const body = toNewAccount({ ...blankAccount(0), ...typed, ...form })
  expect(body).toMatchObject(has)
  for (const field of lacks) expect(body).not.toHaveProperty(field)
})

it.each([
  [16, false],
  [21, false],
  [14, true],
  [19, true],
])('shows the secret slots of brand %i: %s', (brand, isShown) => {
  // One word fills three slots, so a single search covers both views.
  const view = { id: '', brand, brandName: '', thirdPartyApiSecret: 'hush', sigSecret: 'hush', iv: 'hush' }
  expect(JSON.stringify([accountLines(view), accountDetail(view)]).includes('hush')).toBe(isShown)
})
