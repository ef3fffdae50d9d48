import { TenantStatus } from '@/areas/tenantContracts/codes'
import type { Store } from '../../store'
import { residentWithoutContract } from '../checkIns/actions'
import { leftForNow, openContracts, tenantStatus } from './actions'

/** A contract that ends soon or has expired doesn't block a new one. */
const LEAVING: TenantStatus[] = [TenantStatus.movingOut, TenantStatus.expired]

/** The contracts and stays that hold the rooms. */
export const holdersOf = (store: Store, roomIds: string[]) => ({
  renterContractIdList: roomIds.flatMap(id =>
    [
      ...openContracts(store, id).filter(contract => !LEAVING.includes(tenantStatus(store, contract))),
      ...leftForNow(store, id),
    ].map(({ id }) => id),
  ),
  houseCheckIdList: roomIds.flatMap(id => residentWithoutContract(store, id)?.id ?? []),
})
