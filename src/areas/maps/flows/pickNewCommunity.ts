import { open } from '@/core/navigation'
import type { AddedCommunity } from '../screens'

/** Lets the user find a community on the map, by the name typed so far, and add it. Undefined when they went back. */
export const pickNewCommunity = (cityId: string, name?: string): Promise<AddedCommunity | undefined> =>
  open('pages/houseSubcontract/communityMap', { cityId, name })
