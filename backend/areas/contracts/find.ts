import type { Store } from '../../store'

/** With a tenant or with an owner: no two records share an id. */
export const anyContract = (store: Store, id: string | undefined) =>
  store.tenantContracts.get(id) ?? store.ownerContracts.get(id)
