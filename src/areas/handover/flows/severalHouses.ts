import { isOk, type Envelope } from '@/core/request'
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
  const replies = await Promise.all(
    houseIdList.map(houseId => listMultiHouseDelivery({ contractId, scene, houseIdList: [houseId] })),
  )
  // Without one of them, the others would look like all there are.
  const refused = replies.find(one => !isOk(one))
  if (refused) return refused
  const ofEach = replies.map(({ data = [] }, index) =>
    data.map(record => ({ ...record, houseId: houseIdList[index]! })),
  )
  return { ...reply, data: ofEach.flat() }
}
