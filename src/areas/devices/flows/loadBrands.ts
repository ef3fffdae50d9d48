import { okReply } from '@/core/request'
import { listDeviceAuthAccounts, listEnabledDeviceBrands } from '../api/accounts'
import { splitBrands, type BrandKind } from '../rules/brands'

/** The brands that binding screens offer. It never fails: what can't be asked narrows nothing. */
export async function loadBrands(kind: BrandKind): Promise<ReturnType<typeof splitBrands>> {
  const accounts = (await okReply(listDeviceAuthAccounts()))?.data
  if (!accounts) return splitBrands(kind, [])
  const enabled = (await okReply(listEnabledDeviceBrands()))?.data?.map(({ value }) => Number(value))
  return splitBrands(kind, accounts, enabled)
}
