import { open } from '@/core/navigation'
import type { AddedCommunity } from '../screens'

/** Lets the user find a community on the map and add it to the platform. Undefined when they went back. */
export const pickNewCommunity = (cityId: string): Promise<AddedCommunity | undefined> =>
  open('pages/houseSubcontract/communityMap', { cityId })
