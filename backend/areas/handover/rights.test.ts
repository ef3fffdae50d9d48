// @vitest-environment node
import { expect, it } from 'vitest'
import { addCheckInDelivery, editCheckInDelivery, getCheckInDelivery } from '@/areas/handover/api'
import { HandoverScene } from '@/areas/handover/codes'
import { NO_RIGHT } from '../../checks'
import { startWithStaff } from '../approvals/testSetup'

// Looking and changing are separate rights: the steward is refused both adding and editing, yet
// reads in full what the administrator wrote.
it('shows the handover of a check-in to those who may not change it', async () => {
  const { store, administrator, steward } = await startWithStaff()
  const place = { houseCheckInId: store.checkIns.all().find(({ ended }) => !ended)!.id, scene: HandoverScene.moveOut }
  expect((await steward(addCheckInDelivery, place)).msg).toBe(NO_RIGHT)
  await administrator(addCheckInDelivery, { ...place, comment: '钥匙两把' })
  const { data } = await steward(getCheckInDelivery, { bizId: place.houseCheckInId, scene: place.scene })
  expect(data!.comment).toBe('钥匙两把')
  // The id is that of an existing handover, so the refusal is about the right and not about a
  // record that can't be found.
  expect((await steward(editCheckInDelivery, { id: data!.id! })).msg).toBe(NO_RIGHT)
})
