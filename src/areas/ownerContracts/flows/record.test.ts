import { expect, it } from 'vitest'
import { getRoomOwnerList } from '@/areas/houses/api/records'
import { connectEndpoints } from '@/core/endpoint'
import { loadOperableContract } from './record'

it('learns from the owners of its house what may be done with a contract, where its own record does not tell', async () => {
  const asked: string[] = []
  const load = async (state: object) => {
    const view = { ownerContractViewDTO: { id: 'c1', houseId: 'h1', ...state }, contractSigner: {} }
    connectEndpoints(async ({ url }) => {
      asked.push(url)
      const owners = [{ id: 'c0' }, { id: 'c1', auditingAllowBreak: 1, isSyncTenant: 2 }]
      return { code: 200, data: url === getRoomOwnerList.path ? owners : view }
    })
    return (await loadOperableContract('c1')).data
  }
  expect(await load({ auditStatus: 1 })).toMatchObject({ id: 'c1', houseId: 'h1', auditingAllowBreak: 1 })
  expect(await load({ auditStatus: 9 })).not.toHaveProperty('auditingAllowBreak')
  expect(await load({ contractMedium: 1 })).toHaveProperty('isSyncTenant', 2)
  expect(await load({ contractMedium: 1, isSyncTenant: 1 })).toHaveProperty('isSyncTenant', 1)
  expect(asked).toHaveLength(6)
})
