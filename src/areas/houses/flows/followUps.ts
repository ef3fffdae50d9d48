/*
 * Ties follow-up notes and their uploads to one house, whose id serves both as `houseId` and
 * `recordId`.
 */
import type { FollowUpWriting } from '@/areas/followUps/components/writing'
import { houseRoomFollowUpAdd } from '../api/records'

export const houseWriting = (houseId: string): FollowUpWriting => ({
  add: note => houseRoomFollowUpAdd({ houseId, ...note }),
  recordId: houseId,
  upload: { bizType: 1, subBizType: 24, orderIndex: 1 },
})
