import { isOk } from '@/core/request'
import { getFishPromotionNum, type ListingJob } from '../api/promotion'

/** For a poll of the company's running batch. Once none runs, the gateway may have nothing to tell. */
export async function askJob(): Promise<ListingJob | undefined> {
  const reply = await getFishPromotionNum(undefined, { silent: 'wholly' })
  return isOk(reply) ? (reply.data ?? { totalNum: 0, lastNum: 0 }) : undefined
}
