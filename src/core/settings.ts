import { reactive } from 'vue'

const env = import.meta.env

/** Fixed for a build; `.env` files and the environment set them. */
export const buildSettings = {
  /** The one address that every request goes to. */
  gatewayBaseUrl: (env.VITE_GATEWAY_URL ?? '/gateway') as string,
  webSite: (env.VITE_WEB_SITE ?? '') as string,
  consoleUrl: (env.VITE_CONSOLE_URL ?? '') as string,
  operatorName: (env.VITE_OPERATOR_NAME ?? '') as string,
  wechatAppId: (env.VITE_WECHAT_APP_ID ?? '') as string,
  miniProgramOriginId: (env.VITE_MINI_PROGRAM_ORIGIN_ID ?? '') as string,
  /** Presented when an SMS code is asked for; it identifies the build and proves nothing. */
  apiKey: (env.VITE_API_KEY ?? '') as string,
  /** Where the gateway enciphers: tag, key and initialisation vector, joined by ":". */
  bodyCipher: (env.VITE_BODY_CIPHER ?? '') as string,
  mapTilesUrl: (env.VITE_MAP_TILES_URL ?? '') as string,
  versionCode: Number(env.VITE_VERSION_CODE ?? 523),
  /** Gateways of the shared service, whose links need no rewriting. */
  sharedGateways: ((env.VITE_SHARED_GATEWAYS ?? '') as string).split(',').filter(Boolean),
  pdfViewer: (env.VITE_PDF_VIEWER ?? '') as string,
  pilotGateways: ((env.VITE_PILOT_GATEWAYS ?? '') as string).split(',').filter(Boolean),
  /** Editions by their app id and the device brands that they offer, as JSON. */
  editionBrands: JSON.parse((env.VITE_EDITION_BRANDS as string | undefined) || '{}') as Record<string, number[]>,
}

/** What all screens read: names, switches, and what the configuration brings at launch. */
export const settings = reactive({
  systemName: 'Halvik管家',
  tenantAppName: 'Pellora租房',
  version: '5.2.3',
  isOpenRegister: env.VITE_OPEN_REGISTER === '1',
  isOpenCreateCompany: true,
  isOpenApproveSmsRemind: true,
  isOpenOcr: true,
  mapType: 'TENCENT' as 'TENCENT' | 'GAODE',
  mapKey: (env.VITE_MAP_KEY ?? '') as string,
  mapServiceKey: (env.VITE_MAP_SERVICE_KEY ?? '') as string,
  paymentEnvironment: 2,
  originId: '',
})
