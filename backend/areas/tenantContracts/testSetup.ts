/*
 * Prepares what the lease tests share. `startLetting` adds a customer but signs nothing, so a test
 * completes `terms` with its own `roomIds` before signing.
 */
import type { HouseView } from '@/areas/houses/api/view'
import { addDays, addMonths, today } from '../../clock'
import { startBackend } from '../../testBackend'
import { addCustomer } from '../people/customers'

export const tenantId = '26800138'
export const empId = 'e138001'

/** A back end with the administrator signed in, and the terms of a lease for a new customer. */
export async function startLetting() {
  const backend = await startBackend()
  const { store, post, signIn } = backend
  const { token } = await signIn('13800000001')
  // Sends the administrator's token along and unwraps `data`; tests that need the whole answer or
  // another token use `post`.
  const ask = async <Data>(path: string, body: object = {}) => (await post<Data>(path, body, token)).data
  const customerId = addCustomer(store, { tenantId, name: '沈佳宜', phone: '13612345678' }).id
  const begin = today(store)
  // Twelve months with both ends included, hence the day taken off.
  const terms = {
    tenantId,
    customerId,
    begin,
    end: addDays(addMonths(begin, 12), -1),
    price: 300_000,
    signEmpId: empId,
  }
  return {
    ...backend,
    token,
    ask,
    terms,
    view: (houseId: string) => ask<HouseView>('/app2b/house_whole/view', { houseId }),
  }
}
