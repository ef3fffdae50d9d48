/*
 * Pins down which operations an owner's contract offers, and in which order, in the house's menu
 * and in the contract's detail. Each row of the tables gives a contract's state and the types
 * expected from it as one string, so that a change of rule, mark or sort number shows up as a
 * different string.
 */
import { expect, test } from 'vitest'
import { detailOperations, getOwnerContractPermissions, type OwnerContractState } from './menu'
import { allMarks, noMarks, typesOf } from '@/core/menu.fixtures'

/**
 * A small made-up day: the end at 2000 lies ahead of it, and the row with 999 is just over.
 */
const today = 1_000
/**
 * The usual contract of the rows: it has a house, no approval holds it, and its end is still to
 * come.
 */
const signed = { houseId: 'h', auditStatus: 0, ownerEndTime: 2_000 }
// Types are expected by rising sort number. At a tie the order of `entries` decides: `invited` and
// `voided` both have 98, and `invited` is declared first.
test.each<[string, OwnerContractState, ReadonlySet<string>, string]>([
  [
    'to be signed',
    { ...signed, status: 1, isSyncTenant: 0, contractMedium: 1 },
    allMarks,
    'renew retreat signature addAgreement billInfo userInfo property reset invited voided',
  ],
  ['without marks', { ...signed, status: 1 }, noMarks, 'billInfo userInfo property'],
  [
    'marks decide one by one',
    { ...signed, status: 2 },
    new Set(['mk_contract_owner_tz', 'mk_contract_tenant_xq']),
    'retreat billInfo userInfo property',
  ],
  [
    'running, paper',
    { ...signed, status: 3, contractMedium: 1 },
    allMarks,
    'renew retreat addAgreement billInfo userInfo property reset invited voided change',
  ],
  ['renewed, not over', { ...signed, status: 8 }, allMarks, 'billInfo userInfo property'],
  [
    'renewed, over',
    { ...signed, status: 8, ownerEndTime: 999 },
    allMarks,
    'retreat addAgreement billInfo userInfo property',
  ],
  [
    'quit, its approval passed',
    { ...signed, status: 5, auditStatus: 9, auditBizScene: 23 },
    allMarks,
    'addAgreement billInfo userInfo property returnLease voided',
  ],
  [
    'quit that waits for a signature',
    { ...signed, status: 6, breakIsSyncTenant: 2, breakIsSign: 0, contractStatus: 3 },
    allMarks,
    'retreatSignature retreatUpdate addAgreement billInfo userInfo property returnLease voided retreatInvited',
  ],
  [
    'seen by its approver',
    { ...signed, status: 1, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 2 },
    allMarks,
    'passedOk turnDown addAgreement billInfo userInfo property',
  ],
  [
    'seen by its submitter, may be quit',
    { ...signed, status: 2, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 1, auditingAllowBreak: 1 },
    allMarks,
    'retreat undo urge addAgreement billInfo userInfo property',
  ],
  [
    'void, rejected, of the submitter',
    { ...signed, status: 7, auditStatus: 5, auditRelationType: 1 },
    allMarks,
    'addAgreement billInfo userInfo property delete',
  ],
  [
    'void, rejected, of somebody else',
    { ...signed, status: 7, auditStatus: 5, auditRelationType: 2 },
    allMarks,
    'addAgreement billInfo userInfo property',
  ],
  [
    'without a house',
    { auditStatus: 6, status: 2, houseScopeType: 1 },
    allMarks,
    'associated retreat addAgreement billInfo userInfo property voided',
  ],
])('%s', (_, contract, marks, expected) => {
  // The day is passed in, so that the clock can't change the result.
  expect(typesOf(getOwnerContractPermissions(contract, marks, today))).toBe(expected)
})

// The same refusal is seen from both sides: only the submitter may still end the contract.
test.each([
  ['its submitter', 1, 3, 'retreat voided'],
  ['its approver', 2, 3, ''],
  ['its submitter, void', 1, 7, 'delete'],
])('the detail of a refused contract, seen by %s', (_, auditRelationType, status, expected) => {
  // This runs on the real day, by which the end at 2000 has passed. That matters to renewed
  // contracts alone, and no row has one.
  expect(typesOf(detailOperations({ ...signed, auditStatus: 5, auditRelationType, status }, allMarks))).toBe(expected)
})
