import { isOk, okReply, type Envelope } from '@/core/request'
import { listDeviceAuthAccounts, listEnabledDeviceBrands } from '../api/accounts'
import { splitBrands, type BrandKind } from '../rules/brands'

/** The brands that binding screens offer: all of them where it isn't known which the company has switched on. */
export async function loadBrands(kind: BrandKind): Promise<Envelope<ReturnType<typeof splitBrands>>> {
  const { data: accounts = [], ...reply } = await listDeviceAuthAccounts()
  if (!isOk(reply)) return reply
  const enabled = (await okReply(listEnabledDeviceBrands()))?.data?.map(({ value }) => Number(value))
  return { ...reply, data: splitBrands(kind, accounts, enabled) }
}
