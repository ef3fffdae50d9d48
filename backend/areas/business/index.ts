/*
 * Registers the business area: `records` makes its tables, `seed` fills them, and three handler
 * groups answer its requests. Declaration merging makes the tables reachable as `store.business`.
 */
import type { Area } from '../../area'
import { deviceHandlers } from './devices'
import { houseContractHandlers } from './houseContracts'
import { createBusinessData, type BusinessData } from './model'
import { requestHandlers } from './requests'
import { seedBusiness } from './seed/seed'

declare module '../../store' {
  interface Records {
    business: BusinessData
  }
}

export const business: Area = {
  records: () => ({ business: createBusinessData() }),
  seed: seedBusiness,
  handlers: [deviceHandlers, houseContractHandlers, requestHandlers],
}
