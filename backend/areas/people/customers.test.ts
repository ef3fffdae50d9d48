// @vitest-environment node
import { expect, it } from 'vitest'
import { getMemberAccountByPhone } from '@/areas/people/api/customers'
import { CustomerType } from '@/areas/people/codes'
import { startLetting, tenantId } from '../tenantContracts/testSetup'
import { addCustomer } from './customers'

it('proposes no enterprise’s account to whoever signs for it', async () => {
  const { store, ask } = await startLetting()
  const known = { tenantId, phone: '13700001234' }
  addCustomer(store, { ...known, name: '周立夏', profile: { paymentNo: '3303' } })
  const enterprise = { type: CustomerType.enterprise, managerName: '周立夏', managerPhone: known.phone }
  addCustomer(store, { ...known, ...enterprise, name: '立夏茶行', profile: { paymentNo: '1616' } })
  expect(await ask(getMemberAccountByPhone.path, { str: known.phone })).toMatchObject({ paymentNo: '3303' })
})
