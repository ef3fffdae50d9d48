import type { Envelope } from '@/core/request'
import { listMultiHouseDelivery, type HouseDelivery } from '../api'
import type { HandoverScene } from '../codes'

/** The handovers of a contract's houses, each with the house it is of. */
export async function handoversOf(
  contractId: string,
  scene: HandoverScene,
  houseIdList: string[],
): Promise<Envelope<HouseDelivery[]>> {
  const reply = await listMultiHouseDelivery({ contractId, scene, houseIdList })
  if (!reply.data?.some(({ houseId }) => !houseId)) return reply
  // Records that don't name their house can only be told apart by asking for one at a time.
  const ofEach = houseIdList.map(async houseId => {
    const { data = [] } = await listMultiHouseDelivery({ contractId, scene, houseIdList: [houseId] })
    return data.map(record => ({ ...record, houseId }))
  })
  return { ...reply, data: (await Promise.all(ofEach)).flat() }
}
