import { expect, test } from 'vitest'
import { getTenantContractPermissions, type TenantContractState } from './menu'
import { allMarks, typesOf } from '@/core/menu.fixtures'

const signed = { houseId: 'h', auditStatus: 0, modelType: 1 }
test.each<[string, TenantContractState, ReadonlySet<string>, string]>([
  [
    'to be signed',
    { ...signed, status: 1 },
    allMarks,
    'signature addAgreement billInfo userInfo property reset voided',
  ],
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
    'retreat billInfo userInfo property',
  ],
  [
    'quit, to be confirmed and settled',
    { ...signed, status: 6, breakIsSyncTenant: 1, isSettlement: 0 },
    allMarks,
    'checkout retreatInvited retreatUpdate addAgreement billInfo userInfo property withdraw returnLease voided',
  ],
  [
    'under approval, seen by its submitter',
    { ...signed, status: 2, auditStatus: 1, auditInstanceId: 'a', auditRelationType: 1 },
    allMarks,
    'undo urge addAgreement billInfo userInfo property',
  ],
  ['void', { ...signed, status: 8 }, allMarks, 'billInfo userInfo property delete'],
])('%s', (_, contract, marks, expected) => {
  expect(typesOf(getTenantContractPermissions(contract, marks))).toBe(expected)
})
