import { expect, it } from 'vitest'
import { awaitsQuitSignature } from '@/areas/ownerContracts/rules/ownerQuit'
import { QuitSync } from '../codes'
import { rentTermsText } from '@/areas/billPlan/rules/payment'

it.each([
  [{ depositMonth: 2, periodMonth: 3 }, '押2付3'],
  [{ depositMonth: 90, periodMonth: 1, deposit: 150_000 }, '押1500元付1'],
  [{ depositMonth: 90, periodMonth: 1, deposit: 0 }, '押-付1'],
  [{ depositMonth: 90, periodMonth: 99, deposit: 150_000 }, '一次性付'],
  [{}, ''],
])('the terms %o read %s', (terms, text) => {
  expect(rentTermsText(terms)).toBe(text)
})

it('asks the owner to sign the end of a contract, whatever the decision on record looks like', () => {
  const sent = { breakIsSyncTenant: QuitSync.awaited, breakIsSign: 0 }
  expect(awaitsQuitSignature({ ...sent, auditStatus: 9, signDecision: '' })).toBe(true)
  expect(awaitsQuitSignature({ ...sent, auditStatus: 1, signDecision: '{"type":"2"}' })).toBe(true)
  expect(awaitsQuitSignature({ ...sent, auditStatus: 1, signDecision: 'unreadable' })).toBe(false)
  expect(awaitsQuitSignature({ ...sent, auditStatus: 9, breakIsSign: 1 })).toBe(false)
})
