import { expect, it } from 'vitest'
import { getRoomOwnerList } from '@/areas/houses/api/records'
import { connectEndpoints } from '@/core/endpoint'
import { loadOperableContract } from './record'

it('learns from the owners of its house what may be done with a contract under approval', async () => {
  const asked: string[] = []
  const load = async (auditStatus: number) => {
    const view = { ownerContractViewDTO: { id: 'c1', houseId: 'h1', auditStatus }, contractSigner: {} }
    connectEndpoints(async ({ url }) => {
      asked.push(url)
      const owners = [{ id: 'c0' }, { id: 'c1', auditingAllowBreak: 1 }]
      return { code: 200, data: url === getRoomOwnerList.path ? owners : view }
    })
    return (await loadOperableContract('c1')).data
  }
  expect(await load(1)).toMatchObject({ id: 'c1', houseId: 'h1', auditingAllowBreak: 1 })
  expect(await load(9)).not.toHaveProperty('auditingAllowBreak')
  expect(asked).toHaveLength(3)
})
