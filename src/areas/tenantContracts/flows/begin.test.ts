/*
 * Checks that partyOf masks the middle of a phone number until the session holds the mark for it,
 * for a person and for a company's manager alike.
 */
import { expect, it } from 'vitest'
import { session } from '@/core/session'
import { partyOf, type TenantContract } from './begin'

it('names a tenant with the whole number only to those who may see it', () => {
  const person = { customerType: 1, name: '林鹏飞', phone: '17710031676' } as TenantContract
  const company = { customerType: 2, managerName: '周立夏', managerPhone: '13900000002' } as TenantContract
  // Called anew after each change of the marks.
  const shown = () => [person, company].map(partyOf)
  session.marks.value = new Set()
  expect(shown()).toEqual(['林鹏飞-177****1676', '周立夏-139****0002'])
  session.marks.value = new Set(['mk_contract_tenant_zkdh'])
  expect(shown()).toEqual(['林鹏飞-17710031676', '周立夏-13900000002'])
})
