import { reactive } from 'vue'

const env = import.meta.env as Record<string, string | undefined>
/** A setting that is left empty is as good as none. */
const text = (name: string, otherwise = '') => env[name] || otherwise
const isOn = (name: string) => env[name] === '1'
const list = (name: string, otherwise?: string) => text(name, otherwise).split(',').filter(Boolean)

/** Fixed for a build; `.env` files and the environment set them. */
export const buildSettings = {
  /** The one address that every request goes to. */
  gatewayBaseUrl: text('VITE_GATEWAY_URL', '/gateway'),
  webSite: text('VITE_WEB_SITE'),
  /** The host that streams the assistant's answers; the gateway where none is set. */
  assistantUrl: text('VITE_ASSISTANT_URL', text('VITE_GATEWAY_URL', '/gateway')),
  consoleUrl: text('VITE_CONSOLE_URL'),
  operatorName: text('VITE_OPERATOR_NAME'),
  /** Resetting a password asks for consent to the use of personal information. */
  asksConsent: isOn('VITE_ASK_CONSENT'),
  /** The platform's own numbers, for companies that need help. */
  servicePhones: list('VITE_SERVICE_PHONES'),
  /** One edition lets staff report problems from the mine page. */
  offersFeedback: isOn('VITE_OFFER_FEEDBACK'),
  /** Boards of projects also tell how many square metres are let. */
  countsLetArea: isOn('VITE_COUNT_LET_AREA'),
  /** Room types and rooms of projects can be priced by the square metre. */
  offersPriceMode: isOn('VITE_OFFER_PRICE_MODE'),
  /** One edition notes whether a would-be tenant has called or come by. */
  tracksFollowStatus: isOn('VITE_TRACK_FOLLOW_STATUS'),
  /** The picture behind the code on a coupon's poster. */
  couponBackground: text('VITE_COUPON_BACKGROUND_URL'),
  /** One edition gives houses a preferential price. */
  offersPreferentialPrice: isOn('VITE_OFFER_PREFERENTIAL_PRICE'),
  /** The picture of the code by which the auditors of communities are reached. */
  auditorCodeUrl: text('VITE_AUDITOR_CODE_URL'),
  /** Phone numbers of the platform's accounts that keep its library of pictures. */
  libraryKeepers: list('VITE_LIBRARY_KEEPERS'),
  /** The tenants' mini program, into which shared houses lead, and the pictures that go with them. */
  sharing: {
    appId: text('VITE_TENANT_APP_ID'),
    originId: text('VITE_TENANT_ORIGIN_ID'),
    background: text('VITE_SHARE_BACKGROUND_URL'),
    logo: text('VITE_SHARE_LOGO_URL'),
  },
  /** One edition takes people, accounts and bank branches only from its own books: they can't be typed. */
  isforbidInput: isOn('VITE_FORBID_INPUT'),
  /** There, a person's name may be typed all the same. */
  isOnlyInput: isOn('VITE_ONLY_INPUT'),
  /** The edition for affordable housing: houses have a preferential rent, and contracts may be open. */
  isAffordableHousing: isOn('VITE_AFFORDABLE_HOUSING'),
  /** Tenants verify their face before they sign. */
  checksFaces: isOn('VITE_CHECK_FACES'),
  /** One edition notes of a quit who handled it, and whether the deposit's receipt came back. */
  breakRentMoreFlag: isOn('VITE_QUIT_DETAILS'),
  /** In one edition a normal quit falls on the day on which the tenant was expected to leave. */
  isHavePredictEndTime: isOn('VITE_QUIT_ON_PREDICTED_END'),
  /** One edition offers no renewal on a contract's detail. */
  hidesRenewal: isOn('VITE_HIDE_RENEWAL'),
  /** Contracts can be filtered by the day on which they take effect. */
  filtersByEffectiveDay: isOn('VITE_FILTER_EFFECTIVE_DAY'),
  /** The company and the phone numbers of those who also see sales orders in the wallet. */
  salesOrders: {
    tenantId: env.VITE_SALES_ORDER_TENANT,
    phones: list('VITE_SALES_ORDER_PHONES'),
  },
  /** Phone numbers of accounts that have nothing to scan. */
  phonesWithoutScan: list('VITE_PHONES_WITHOUT_SCAN'),
  /** Phone numbers of accounts that don't see the company's library of pictures. */
  phonesWithoutLibrary: list('VITE_PHONES_WITHOUT_LIBRARY'),
  /** One edition's list of bills opens on the present month. */
  billsOpenOnMonth: isOn('VITE_BILLS_OPEN_ON_MONTH'),
  /** One edition bills only the fee subjects that have a tax rate. */
  showTaxBillFlag: isOn('VITE_TAX_BILLS'),
  /** One edition cancels applications for payment that were handed to the agent payment already. */
  cancelsInPayment: isOn('VITE_CANCEL_IN_PAYMENT'),
  /** The gateways that suggest what a payee's bank is to show. */
  bankRemarkGateways: list('VITE_BANK_REMARK_GATEWAYS', '/gateway'),
  /** One edition never begins a new bill as a house's or as "其他". */
  addBillFilterFlag: isOn('VITE_FILTER_BILL_KINDS'),
  /** The tenants' mini programs, where the back end names none: "name:app id" each. */
  tenantMiniPrograms: list('VITE_TENANT_MINI_PROGRAMS', 'Pellora租房:,Sunvale:').map(entry => {
    const [appName = '', appId = ''] = entry.split(':')
    return { appName, appId }
  }),
  tenantMiniProgramOriginId: text('VITE_TENANT_MINI_PROGRAM_ORIGIN_ID'),
  /** 0 released, 2 the preview, for the gateways of development and tests. */
  tenantMiniProgramEnvironment: Number(text('VITE_TENANT_MINI_PROGRAM_ENVIRONMENT')),
  tenantBillsPage: text('VITE_TENANT_BILLS_PAGE', 'pages/mine/bill/index'),
  /** The company's own page; without one the app shows its usual text. */
  privacyPolicyUrl: text('VITE_PRIVACY_POLICY_URL'),
  /** Under which the ministry keeps the app. In China an app has to show it, and to lead to the ministry's books. */
  filingNumber: text('VITE_FILING_NUMBER'),
  wechatAppId: text('VITE_WECHAT_APP_ID'),
  miniProgramOriginId: text('VITE_MINI_PROGRAM_ORIGIN_ID'),
  wechatUniversalLink: env.VITE_WECHAT_UNIVERSAL_LINK,
  /** Where a browser pays in place of WeChat: the address that a prepared order's id is appended to. */
  wechatCashier: text('VITE_WECHAT_CASHIER'),
  /** The mini program in which the payment provider asks for trade passwords and signatures. */
  payProviderMpAppId: text('VITE_PAY_PROVIDER_MP_APP_ID'),
  /** Where the app's configuration names this mini program, WeChat payments go through it. */
  tripartitePayAppId: text('VITE_TRIPARTITE_PAY_APP_ID'),
  /** Presented when an SMS code is asked for; it identifies the build and proves nothing. */
  apiKey: text('VITE_API_KEY'),
  /** Where the gateway enciphers: tag, key and initialisation vector, joined by ":". */
  bodyCipher: text('VITE_BODY_CIPHER'),
  /** With {z}, {x} and {y}, in GCJ-02. Without it the maps are drawn as a sketch. */
  mapTilesUrl: text('VITE_MAP_TILES_URL'),
  mapServiceUrl: text('VITE_MAP_SERVICE_URL', 'https://apis.map.qq.com'),
  gaodeServiceUrl: text('VITE_GAODE_SERVICE_URL', 'https://restapi.amap.com'),
  versionCode: Number(text('VITE_VERSION_CODE')),
  /** Gateways of the shared service, whose links need no rewriting. */
  sharedGateways: list('VITE_SHARED_GATEWAYS'),
  pdfViewer: text('VITE_PDF_VIEWER'),
  /** The host of the online viewer for text documents, spreadsheets and slides. */
  officeViewer: text('VITE_OFFICE_VIEWER'),
  /** What the vendors of devices know the platform by. */
  devicePlatformId: text('VITE_DEVICE_PLATFORM_ID'),
  /** Where a device contract is signed with a ticket: the address that the ticket is appended to. */
  signPlugin: text('VITE_SIGN_PLUGIN', 'plugin://qyssdk-plugin/doc?env=com&hasCb=true&ticket='),
  pilotGateways: list('VITE_PILOT_GATEWAYS'),
  /** Editions by their app id and the device brands that they offer, as JSON. */
  editionBrands: JSON.parse(text('VITE_EDITION_BRANDS', '{}')) as Record<string, number[]>,
}

/** What all screens read: names, switches, and what the configuration brings at launch. */
export const settings = reactive({
  systemName: text('VITE_APP_NAME'),
  version: text('VITE_VERSION'),
  isOpenRegister: isOn('VITE_OPEN_REGISTER'),
  isOpenCreateCompany: true,
  isOpenApproveSmsRemind: true,
  isOpenOcr: true,
  mapType: (env.VITE_MAP_TYPE === 'GAODE' ? 'GAODE' : 'TENCENT') as 'TENCENT' | 'GAODE',
  mapKey: text('VITE_MAP_KEY'),
  mapServiceKey: text('VITE_MAP_SERVICE_KEY'),
  paymentEnvironment: 2,
  originId: '',
})
