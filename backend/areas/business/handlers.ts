import type { Handlers } from '../../context'
import { billListHandlers } from './billLists'
import { customerHandlers } from './customers'
import { deviceHandlers } from './devices'
import { flowListHandlers } from './flowLists'
import { globalSearchHandlers } from './globalSearch'
import { guardHandlers } from './guards'
import { houseContractHandlers } from './houseContracts'
import { occupancyHandlers } from './occupancy'
import { requestHandlers } from './requests'

/** Contracts, reservations, check-ins, bills, requests and devices, as the houses show them. */
export const businessHandlers: Handlers = {
  ...houseContractHandlers,
  ...occupancyHandlers,
  ...guardHandlers,
  ...billListHandlers,
  ...flowListHandlers,
  ...requestHandlers,
  ...deviceHandlers,
  ...customerHandlers,
  ...globalSearchHandlers,
}
