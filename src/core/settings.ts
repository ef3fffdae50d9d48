import { reactive } from 'vue'

const env = import.meta.env
const list = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .filter(Boolean)

/** Fixed for a build; `.env` files and the environment set them. */
export const buildSettings = {
  /** The one address that every request goes to. */
  gatewayBaseUrl: (env.VITE_GATEWAY_URL ?? '/gateway') as string,
  webSite: (env.VITE_WEB_SITE ?? '') as string,
  /** The host that streams the assistant's answers; the gateway where none is set. */
  assistantUrl: (env.VITE_ASSISTANT_URL || env.VITE_GATEWAY_URL || '/gateway') as string,
  consoleUrl: (env.VITE_CONSOLE_URL ?? '') as string,
  operatorName: (env.VITE_OPERATOR_NAME ?? '') as string,
  /** Resetting a password asks for consent to the use of personal information. */
  asksConsent: env.VITE_ASK_CONSENT === '1',
  /** The platform's own numbers, for companies that need help. */
  servicePhones: list(env.VITE_SERVICE_PHONES),
  /** One edition lets staff report problems from the mine page. */
  offersFeedback: env.VITE_OFFER_FEEDBACK === '1',
  /** Boards of projects also tell how many square metres are let. */
  countsLetArea: env.VITE_COUNT_LET_AREA === '1',
  /** Room types and rooms of projects can be priced by the square metre. */
  offersPriceMode: env.VITE_OFFER_PRICE_MODE === '1',
  /** One edition notes whether a would-be tenant has called or come by. */
  tracksFollowStatus: env.VITE_TRACK_FOLLOW_STATUS === '1',
  /** The picture behind the code on a coupon's poster. */
  couponBackground: (env.VITE_COUPON_BACKGROUND_URL ?? '') as string,
  /** One edition gives houses a preferential price. */
  offersPreferentialPrice: env.VITE_OFFER_PREFERENTIAL_PRICE === '1',
  /** The picture of the code by which the auditors of communities are reached. */
  auditorCodeUrl: (env.VITE_AUDITOR_CODE_URL ?? '') as string,
  /** Phone numbers of the platform's accounts that keep its library of pictures. */
  libraryKeepers: list(env.VITE_LIBRARY_KEEPERS),
  /** The tenants' mini program, into which shared houses lead, and the pictures that go with them. */
  sharing: {
    appId: (env.VITE_TENANT_APP_ID ?? '') as string,
    originId: (env.VITE_TENANT_ORIGIN_ID ?? '') as string,
    background: (env.VITE_SHARE_BACKGROUND_URL ?? '') as string,
    logo: (env.VITE_SHARE_LOGO_URL ?? '') as string,
  },
  /** One edition takes people, accounts and bank branches only from its own books: they can't be typed. */
  isforbidInput: env.VITE_FORBID_INPUT === '1',
  /** There, a person's name may be typed all the same. */
  isOnlyInput: env.VITE_ONLY_INPUT === '1',
  /** The edition for affordable housing: houses have a preferential rent, and contracts may be open. */
  isAffordableHousing: env.VITE_AFFORDABLE_HOUSING === '1',
  /** Tenants verify their face before they sign. */
  checksFaces: env.VITE_CHECK_FACES === '1',
  /** One edition notes of a quit who handled it, and whether the deposit's receipt came back. */
  breakRentMoreFlag: env.VITE_QUIT_DETAILS === '1',
  /** In one edition a normal quit falls on the day on which the tenant was expected to leave. */
  isHavePredictEndTime: env.VITE_QUIT_ON_PREDICTED_END === '1',
  /** One edition offers no renewal on a contract's detail. */
  hidesRenewal: env.VITE_HIDE_RENEWAL === '1',
  /** Contracts can be filtered by the day on which they take effect. */
  filtersByEffectiveDay: env.VITE_FILTER_EFFECTIVE_DAY === '1',
  /** The company and the phone numbers of those who also see sales orders in the wallet. */
  salesOrders: {
    tenantId: env.VITE_SALES_ORDER_TENANT as string | undefined,
    phones: list(env.VITE_SALES_ORDER_PHONES),
  },
  /** Phone numbers of accounts that have nothing to scan. */
  phonesWithoutScan: list(env.VITE_PHONES_WITHOUT_SCAN),
  /** Phone numbers of accounts that don't see the company's library of pictures. */
  phonesWithoutLibrary: list(env.VITE_PHONES_WITHOUT_LIBRARY),
  /** One edition's list of bills opens on the present month. */
  billsOpenOnMonth: env.VITE_BILLS_OPEN_ON_MONTH === '1',
  /** One edition bills only the fee subjects that have a tax rate. */
  showTaxBillFlag: env.VITE_TAX_BILLS === '1',
  /** One edition cancels applications for payment that were handed to the agent payment already. */
  cancelsInPayment: env.VITE_CANCEL_IN_PAYMENT === '1',
  /** The gateways that suggest what a payee's bank is to show. */
  bankRemarkGateways: list(env.VITE_BANK_REMARK_GATEWAYS || '/gateway'),
  /** One edition never begins a new bill as a house's or as "其他". */
  addBillFilterFlag: env.VITE_FILTER_BILL_KINDS === '1',
  /** The tenants' mini programs, where the back end names none: "name:app id" each. */
  tenantMiniPrograms: list(env.VITE_TENANT_MINI_PROGRAMS || 'Pellora租房:,Sunvale:').map(entry => {
    const [appName = '', appId = ''] = entry.split(':')
    return { appName, appId }
  }),
  tenantMiniProgramOriginId: (env.VITE_TENANT_MINI_PROGRAM_ORIGIN_ID ?? '') as string,
  /** 0 released, 2 the preview, for the gateways of development and tests. */
  tenantMiniProgramEnvironment: Number(env.VITE_TENANT_MINI_PROGRAM_ENVIRONMENT || 0),
  tenantBillsPage: (env.VITE_TENANT_BILLS_PAGE || 'pages/mine/bill/index') as string,
  /** The company's own page; without one the app shows its usual text. */
  privacyPolicyUrl: (env.VITE_PRIVACY_POLICY_URL ?? '') as string,
  /** Under which the ministry keeps the app. In China an app has to show it, and to lead to the ministry's books. */
  filingNumber: (env.VITE_FILING_NUMBER ?? '') as string,
  wechatAppId: (env.VITE_WECHAT_APP_ID ?? '') as string,
  miniProgramOriginId: (env.VITE_MINI_PROGRAM_ORIGIN_ID ?? '') as string,
  wechatUniversalLink: env.VITE_WECHAT_UNIVERSAL_LINK as string | undefined,
  /** Where a browser pays in place of WeChat: the address that a prepared order's id is appended to. */
  wechatCashier: (env.VITE_WECHAT_CASHIER ?? '') as string,
  /** The mini program in which the payment provider asks for trade passwords and signatures. */
  payProviderMpAppId: (env.VITE_PAY_PROVIDER_MP_APP_ID ?? '') as string,
  /** Where the app's configuration names this mini program, WeChat payments go through it. */
  tripartitePayAppId: (env.VITE_TRIPARTITE_PAY_APP_ID ?? '') as string,
  /** Presented when an SMS code is asked for; it identifies the build and proves nothing. */
  apiKey: (env.VITE_API_KEY ?? '') as string,
  /** Where the gateway enciphers: tag, key and initialisation vector, joined by ":". */
  bodyCipher: (env.VITE_BODY_CIPHER ?? '') as string,
  /** With {z}, {x} and {y}, in GCJ-02. Without it the maps are drawn as a sketch. */
  mapTilesUrl: (env.VITE_MAP_TILES_URL ?? '') as string,
  mapServiceUrl: (env.VITE_MAP_SERVICE_URL ?? 'https://apis.map.qq.com') as string,
  gaodeServiceUrl: (env.VITE_GAODE_SERVICE_URL ?? 'https://restapi.amap.com') as string,
  versionCode: Number(env.VITE_VERSION_CODE),
  /** Gateways of the shared service, whose links need no rewriting. */
  sharedGateways: list(env.VITE_SHARED_GATEWAYS),
  pdfViewer: (env.VITE_PDF_VIEWER ?? '') as string,
  /** The host of the online viewer for text documents, spreadsheets and slides. */
  officeViewer: (env.VITE_OFFICE_VIEWER ?? '') as string,
  /** What the vendors of devices know the platform by. */
  devicePlatformId: (env.VITE_DEVICE_PLATFORM_ID ?? '') as string,
  /** Where a device contract is signed with a ticket: the address that the ticket is appended to. */
  signPlugin: (env.VITE_SIGN_PLUGIN || 'plugin://qyssdk-plugin/doc?env=com&hasCb=true&ticket=') as string,
  pilotGateways: list(env.VITE_PILOT_GATEWAYS),
  /** Editions by their app id and the device brands that they offer, as JSON. */
  editionBrands: JSON.parse((env.VITE_EDITION_BRANDS as string | undefined) || '{}') as Record<string, number[]>,
}

/** What all screens read: names, switches, and what the configuration brings at launch. */
export const settings = reactive({
  systemName: env.VITE_APP_NAME as string,
  version: env.VITE_VERSION as string,
  isOpenRegister: env.VITE_OPEN_REGISTER === '1',
  isOpenCreateCompany: true,
  isOpenApproveSmsRemind: true,
  isOpenOcr: true,
  mapType: (env.VITE_MAP_TYPE === 'GAODE' ? 'GAODE' : 'TENCENT') as 'TENCENT' | 'GAODE',
  mapKey: (env.VITE_MAP_KEY ?? '') as string,
  mapServiceKey: (env.VITE_MAP_SERVICE_KEY ?? '') as string,
  paymentEnvironment: 2,
  originId: '',
})
