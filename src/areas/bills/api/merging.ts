import { post, type Stamp } from '@/core/endpoint'
import type { BillParty } from '../codes'

export interface MergeableBill {
  id: string
  billName: string
  beginTime: Stamp
  endTime: Stamp
  predictTime: Stamp
  comment?: string
}

/** The bills of a house or a contract that new lines may join. */
export const listMergeableBills = post<{ bizType: BillParty; bizId: string }, MergeableBill[]>(
  '/app2b/bill/list_mergeable_bills',
)
