import { session } from './session'
import { buildSettings } from './settings'
import { storage } from './storage'

// What differs between the editions of the app and between the gateways that it is built for.

const { gatewayBaseUrl, webSite, pdfViewer, sharedGateways, pilotGateways, editionBrands } = buildSettings
const withoutSlash = (url: string) => url.replace(/\/$/, '')

/** The service that most companies share, as opposed to a customer's own. */
export const isSharedGateway = () => sharedGateways.map(withoutSlash).includes(withoutSlash(gatewayBaseUrl))

/**
 * Where the pages for tenants and owners are: at the gateway's sister address ("test-gw.…" has "test-h5.…"), or at the web
 * site where the gateway is only a path.
 */
export function webPageBase(): string {
  if (/^https?:\/\//.test(gatewayBaseUrl)) return new URL(gatewayBaseUrl).origin.replace(/gw(?=[.:]|$)/, 'h5')
  return withoutSlash(webSite || new URL(gatewayBaseUrl, location.href).href)
}

/** The web site that the build names; without one, the gateway's sister address is taken for it. */
export const companySite = () => withoutSlash(webSite) || webPageBase()

/** Where the water and electricity accounts and the allocation by area are being tried out. */
export const isPilotGateway = () => pilotGateways.some(fragment => gatewayBaseUrl.includes(fragment))

/** Whether this edition offers devices of the brand. */
export function isEditionBrandEnabled(brand: number): boolean {
  const appId = storage.get<string>('appId')
  return !appId || (editionBrands[appId]?.includes(brand) ?? false)
}

/** Some people of one company see sales orders in the wallet. */
export function is888(): boolean {
  const { tenantId, phones } = buildSettings.salesOrders
  const { authCode, phone = '' } = session.employee.value ?? {}
  return authCode !== undefined && authCode === tenantId && phones.includes(phone)
}

/** A customer's own deployment shows documents through its own web site. */
export function rewritePdfViewHost(url: string): string {
  const sharedHost = withoutSlash(pdfViewer).replace(/^https?:\/\//, '')
  if (!url || !sharedHost || !webSite || isSharedGateway()) return url
  const start = ['https://', 'http://', ''].map(scheme => scheme + sharedHost).find(address => url.startsWith(address))
  return start ? withoutSlash(webSite) + url.slice(start.length) : url
}
