// @vitest-environment node
import { expect, it } from 'vitest'
import { addContractDelivery, getContractDelivery } from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { startWithStaff } from '../approvals/testSetup'
import { addGoods } from '../goods/actions'
import { currentContract } from '../tenantContracts/actions'

it('hands over what the house got after the signing, and shows what was handed over as it was', async () => {
  const { store, administrator } = await startWithStaff()
  const { tenantId, details } = store.goods.records.all()[0]!
  for (const goods of store.goods.records.all()) store.goods.records.remove(goods)
  const bizId = currentContract(store, 'h6')!.id
  for (const handover of [...store.handovers.by('record', bizId)]) store.handovers.remove(handover)
  await administrator(addContractDelivery, { bizId, scene: HandoverScene.moveIn, comment: '钥匙两把' })
  addGoods(store, { tenantId, details, quantity: 2, place: { roomId: 'h6' } }, { empId: '' })

  const goodsAt = async (query: object) =>
    (await administrator(getContractDelivery, { bizId, ...query })).data!.roomGoodsDeliveryList?.map(
      ({ value }) => value,
    )
  const { moveIn: scene, moveOut } = HandoverScene
  expect([await goodsAt({ scene, isView: 1 }), await goodsAt({ scene }), await goodsAt({ scene: moveOut })]).toEqual([
    undefined,
    [2],
    [2],
  ])
})
