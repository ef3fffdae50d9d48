import type { Handlers } from '../../context'
import { billListHandlers } from '../bills/billLists'
import { customerHandlers } from '../people/customers'
import { deviceHandlers } from './devices'
import { flowListHandlers } from '../bills/flowLists'
import { globalSearchHandlers } from '../search/globalSearch'
import { guardHandlers } from '../tenantContracts/guards'
import { houseContractHandlers } from './houseContracts'
import { occupancyHandlers } from '../houses/occupancy'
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
