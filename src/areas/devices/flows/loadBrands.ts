import { isOk, okReply, type Envelope } from '@/core/request'
import { listDeviceAuthAccounts, listEnabledDeviceBrands } from '../api/accounts'
import { splitBrands, type BrandKind } from '../rules/brands'

/**
 * The brands that binding screens offer: all of them where it isn't known which the company has switched on. Whoever is
 * refused the company's accounts can still bind what needs none.
 */
export async function loadBrands(kind: BrandKind): Promise<Envelope<ReturnType<typeof splitBrands>>> {
  const reply = await listDeviceAuthAccounts()
  if (!isOk(reply)) return { code: 200, data: splitBrands(kind, []) }
  const enabled = (await okReply(listEnabledDeviceBrands()))?.data?.map(({ value }) => Number(value))
  return { code: 200, data: splitBrands(kind, reply.data ?? [], enabled) }
}
