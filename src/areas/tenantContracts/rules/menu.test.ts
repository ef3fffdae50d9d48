/*
 * Pins down which operations a tenant contract offers, and in what order, for the list menu and
 * for the footer of the detail. Each row lays a few fields over a common signed contract and
 * compares the resulting types with one string, so a missing, surplus or misplaced operation fails
 * alike.
 */
import { expect, test } from 'vitest'
import { detailOperations, getTenantContractPermissions, type TenantContractState } from './menu'
import { allMarks, typesOf } from '@/core/menu.fixtures'

/**
 * The house keeps `associated` out of the results, and model 1 keeps the limits on framework
 * contracts out of them, unless a row overrides it.
 */
const signed = { houseId: 'h', auditStatus: 0, modelType: 1 }
// The order comes from the sort numbers: in the quit row checkout has 1, retreatInvited 3,
// retreatUpdate 4, the tabs 7 to 9, withdraw 17, returnLease 18 and voided 98. The framework row
// holds the mark for changing rooms to show that the model still rules it out, and just one of the
// two marks of `retreat`, which is enough.
test.each<[string, TenantContractState, ReadonlySet<string>, string]>([
  ['to be signed', { ...signed, status: 1 }, allMarks, 'signature billInfo userInfo property reset voided'],
  [
    'let',
    { ...signed, status: 2 },
    allMarks,
    'renew retreat addAgreement changeHouse sublease billInfo userInfo property reset voided change',
  ],
  [
    'framework',
    { ...signed, status: 2, modelType: 3 },
    new Set(['mk_contract_tenant_hf', 'mk_contract_tenant_xtzhxjz']),
    'retreat',
  ],
  [
    'quit, to be confirmed and settled',
    { ...signed, status: 6, breakIsSyncTenant: 1, isSettlement: 0 },
    allMarks,
    'checkout retreatInvited retreatUpdate billInfo userInfo property withdraw returnLease voided',
  ],
  [
    'under approval, seen by its submitter',
    { ...signed, status: 2, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 1 },
    allMarks,
    'undo urge billInfo userInfo property',
  ],
  [
    'refused, seen by its submitter',
    { ...signed, status: 2, auditStatus: 5, auditBizScene: 10, auditRelationType: 1 },
    allMarks,
    'resubmit retreat billInfo userInfo property voided',
  ],
  ['void', { ...signed, status: 8 }, allMarks, 'billInfo userInfo property delete'],
])('%s', (_, contract, marks, expected) => {
  expect(typesOf(getTenantContractPermissions(contract, marks))).toBe(expected)
})

// Here addAgreement follows extend, since the footer moves it from 4 to 9. A quit without
// `breakIsSyncTenant` can still be confirmed by invitation, but not withdrawn.
test.each<[string, TenantContractState, string]>([
  ['let', { status: 2 }, 'renew retreat changeHouse sublease extend addAgreement reset voided change'],
  ['expired', { status: 5 }, 'renew retreat extend addAgreement voided'],
  ['framework', { status: 2, modelType: 3 }, 'renew retreat addAgreement reset voided change'],
  ['a framework that was quit', { status: 6, modelType: 3, isSettlement: 0 }, 'checkout retreatInvited voided'],
  ['under approval', { status: 2, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 2 }, ''],
  [
    'quit, its confirmation withdrawn',
    { status: 6, breakIsSyncTenant: 5 },
    'retreatInvited retreatUpdate returnLease voided',
  ],
  [
    'quit, by a record that says nothing of its confirmation',
    { status: 6 },
    'retreatInvited retreatUpdate returnLease voided',
  ],
  ['given way to another room', { status: 10 }, ''],
  ['deleted', { status: 8, isDelete: 1 }, ''],
  [
    'refused, which its approval bar mends',
    { status: 2, auditStatus: 5, auditBizScene: 10, auditRelationType: 1 },
    'retreat voided',
  ],
])('the detail of one that is %s', (_, contract, expected) => {
  expect(typesOf(detailOperations({ ...signed, ...contract }, allMarks))).toBe(expected)
})

test.each([
  [0, 'faceReminder'],
  [1, 'signature'],
])('where faces are verified, authFlag %i offers %s', (authFlag, expected) => {
  const marks = new Set(['mk_contract_tenant_zkht_txrlyz'])
  const contract = { ...signed, status: 1, authFlag }
  expect(typesOf(detailOperations(contract, marks, { checksFaces: true }))).toBe(expected)
  // Without the edition flag the entries for faces aren't added, and the plain signature asks for
  // another mark than the one held here.
  expect(detailOperations(contract, marks)).toEqual([])
})
