// What each vendor asks of an account, and what it calls it.
import { formatMoment } from '@/core/date'
import type { AccountView, Credentials, DeviceAuthAccount, NewAccount } from '../api/accounts'
import { Edition, RuntimeMode } from '../codes'
import { Brand } from './brands'

/**
 * The form holds these flat beside the other slots, but in an account and in the request they sit
 * inside `customConfig`.
 */
const ports = ['cardSolutionPort', 'parkingLotPort', 'callbackPort'] as const
/**
 * `customConfig` is left out because it is an object; its ports are named one by one instead, so
 * that each slot stands for a single value.
 */
type Slot = Exclude<keyof Credentials, 'customConfig'> | (typeof ports)[number] | 'instanceCityName' | 'deviceTypeName'
export type AccountField = readonly [label: string, slot: Slot]

/**
 * `fields` is a function where the rows depend on what has been chosen so far, as with a version
 * or an edition. Read it through `accountFields`, which settles both forms.
 */
interface AccountVendor {
  name: string
  /** Of the form and the detail. */
  fields: readonly AccountField[] | ((account: Credentials) => readonly AccountField[])
  /** Of the list, where they differ. */
  listed?: readonly AccountField[]
  guidance?: string
}

/**
 * As constants these keep their literal types, so a tuple built from them is checked against
 * `Slot`.
 */
const ID = 'thirdPartyAccountId'
const SECRET = 'thirdPartyAccountSecret'
const APP_ID = 'thirdPartyAppId'
const APP_SECRET = 'thirdPartyAppSecret'
const API_SECRET = 'thirdPartyApiSecret'

/**
 * `oemVersion` is compared with these exact strings and sent as one of them, so they are data as
 * well as display text.
 */
export const DahuaVersion = { current: '5.0.16', old: '3.1.4' } as const

const runtime: AccountField = ['设备运行模式', 'runtimeMode']
const account: AccountField = ['授权账号', ID]
const server: AccountField = ['服务器地址', 'endPoint']
/**
 * Vendors differ in what they call the pair, not in where it is stored: only the labels are
 * parameters. `app` does the same for the other pair of slots.
 */
const login = (id: string, secret: string): AccountField[] => [
  [id, ID],
  [secret, SECRET],
]
const app = (id: string, secret: string): AccountField[] => [
  [id, APP_ID],
  [secret, APP_SECRET],
]
const user = login('用户名', '密码')
const client = app('client_id', 'client_secret')
const version: AccountField = ['版本号', 'oemVersion']
const regional: AccountField[] = [...login('账号', '密码'), ['区域编码', 'instanceCityId']]

/**
 * Meant to be spread first into a vendor's entry, which then adds its fields; a `guidance` written
 * after it would win.
 */
const obtained = (name: string) => ({ name, guidance: `请联系${name}商务获取账号信息` })
const appliedFor = (name: string) => ({ name, guidance: `请联系${name}商务人员申请账号信息` })

/** In the order in which they are offered. */
export const accountVendors = new Map<number, AccountVendor>([
  [
    Brand.lumio,
    {
      ...obtained('Lumio'),
      fields: [runtime, ...app('clientID', 'clientSecret')],
      listed: [runtime, ['clientID', APP_ID]],
    },
  ],
  [
    Brand.yunding,
    { name: '云丁', fields: [runtime, ...login('账号(client_id)', '密钥(client_secret)')], listed: [runtime, account] },
  ],
  [Brand.guojia, { name: '果加', fields: [...login('账号', '密码'), ['密钥', API_SECRET]], listed: [account] }],
  [
    Brand.fengdian,
    { ...obtained('蜂电'), fields: [runtime, ...login('用户账号uid', '用户账号secret')], listed: [runtime, account] },
  ],
  [Brand.chaoyi, { name: '超仪', fields: app('应用ID', '应用秘钥'), listed: [['账号应用ID', APP_ID]] }],
  [Brand.tuya, { name: '涂鸦', fields: app('Client ID', 'Client Secret'), listed: [['Client ID', APP_ID]] }],
  [
    Brand.leqi,
    {
      name: '乐奇',
      fields: [
        ['账号ID', ID],
        ...app('AccessKey ID(阿里云开发者账号ID)', 'AccessKey Secret(开发者密钥)'),
        ['阿里云开发者账号所属城市', 'instanceCityName'],
      ],
      listed: [['账号ID', ID]],
    },
  ],
  [
    Brand.dianwate,
    {
      name: '电瓦特',
      fields: app('client_id', 'secret'),
      listed: [['client_id', APP_ID]],
      guidance: '账号信息，请联系电瓦特管理员授权开户',
    },
  ],
  [Brand.sciener, { name: '科技侠', fields: login('科技侠账号', '科技侠密码'), listed: [['登录账号', ID]] }],
  [
    Brand.zhifang,
    {
      name: '智房',
      fields: login('账号/注册手机号', '登录密码'),
      listed: [['类型', 'deviceTypeName'], ...app('账号', '密码')],
      guidance: '请填写智房的登录账号和密码',
    },
  ],
  [
    Brand.marstech,
    {
      name: '玛泰',
      fields: [...login('账号/username', '密码/password'), ...app('srcSystemID', 'accessToken')],
      listed: login('账号/username', '密码/password'),
      guidance: '请填写玛泰的登录账号和密码',
    },
  ],
  [Brand.tkaio, { name: '亿顿', fields: [account], listed: [['用户名', APP_ID]] }],
  [Brand.vooct, { ...appliedFor('中泰智丰'), fields: login('账号', '密码'), listed: [account] }],
  [Brand.shibei, { name: '视贝', fields: [['accessId', API_SECRET]], listed: [['授权账号', API_SECRET]] }],
  [
    Brand.weiies,
    { ...obtained('威司'), fields: login('client_id（用户ID）', 'client_secret（用户密钥）'), listed: [account] },
  ],
  [
    Brand.nayu,
    {
      name: '纳宇',
      fields: [
        ...login('企业标识', '企业密钥'),
        ['消息密钥', API_SECRET],
        ['消息密钥初始化向量', 'iv'],
        ['签名密钥', 'sigSecret'],
      ],
      listed: [['商户号', API_SECRET]],
    },
  ],
  [Brand.xingmiao, { name: '星杪', fields: login('AppID', 'AppSecret') }],
  [Brand.nanshuo, { ...obtained('南硕'), fields: [...app('userName', 'userPwd'), ['phone', ID]], listed: [account] }],
  [
    Brand.painuo,
    {
      name: '派诺',
      fields: [
        ['appid', ID],
        ['publicKey', 'sigSecret'],
      ],
      guidance: '请联系派诺人员申请账号信息',
    },
  ],
  [
    Brand.tuoqiang,
    { name: '拓强', fields: [runtime, ...login('授权码', '字符串'), server], listed: login('授权码', '字符串') },
  ],
  [
    Brand.hbs,
    {
      ...obtained('海贝斯'),
      fields: [
        ['账号', APP_ID],
        ['密码', API_SECRET],
        ['tenantId', ID],
      ],
    },
  ],
  [Brand.adel, { ...appliedFor('ADEL'), fields: user }],
  [
    Brand.dahua,
    {
      ...appliedFor('大华'),
      // Only the current version gets the client pair and server address. Anything else, a missing
      // version included, gets the address with three ports. `accountFields` runs this anew on
      // each call, so the rows follow a change of version.
      fields: ({ oemVersion }) =>
        oemVersion === DahuaVersion.current
          ? [version, ...user, ...client, server]
          : [
              version,
              ...user,
              ['IP地址', 'endPoint'],
              ['门禁端口号', 'cardSolutionPort'],
              ['车场端口号', 'parkingLotPort'],
              ['回调端口号', 'callbackPort'],
            ],
      listed: [...user, version, ...client],
    },
  ],
  [
    Brand.yimaxinnuo,
    {
      ...appliedFor('亿玛信诺'),
      // The edition itself is asked for in both cases, since the user needs that row to switch
      // back. The login, region and address rows appear for the customised one alone.
      fields: ({ mode }) =>
        mode === Edition.customised
          ? [['账号授权类型', 'mode'], ...regional, ['接口地址', 'endPoint']]
          : [['账号授权类型', 'mode']],
      listed: [['账号绑定类型', 'mode'], ...regional, server],
    },
  ],
  [Brand.lifang, { name: '立方', fields: [...app('用户名', '密钥'), server] }],
  [Brand.sakura, { ...appliedFor('樱花'), fields: user }],
  [Brand.nation, { ...appliedFor('国民'), fields: app('账号', '秘钥') }],
  [Brand.hitachi, { name: '日立空调', fields: [['端口地址', 'endPoint']] }],
  [
    Brand.chidu,
    {
      ...appliedFor('尺度'),
      fields: [
        ['证书', ID],
        ['地址', 'endPoint'],
        ['公钥', 'sigSecret'],
      ],
    },
  ],
  [Brand.lilin, { ...appliedFor('立林'), fields: [...user, ...client] }],
  [Brand.weiliu, { ...appliedFor('威流'), fields: [...app('AppID', '密钥'), ['设备标识', ID]] }],
  [Brand.ruiwei, { ...appliedFor('瑞为'), fields: login('密钥ID', '密钥') }],
  [Brand.chenyu, { ...appliedFor('辰域'), fields: [runtime, ...login('账号', '密码'), ...app('api', '密钥')] }],
  [Brand.linghu, { ...appliedFor('领虎'), fields: app('密钥ID', '密钥') }],
])

/**
 * Taken from the map, so a vendor added there is offered here too, in the same place.
 */
export const accountBrands = Array.from(accountVendors, ([value, { name }]) => ({ value, name }))

/**
 * A brand without an entry falls back to the single account row, so callers needn't check for
 * unknown codes.
 */
export function accountFields(credentials: Credentials & { brand: number }): readonly AccountField[] {
  const { fields = [account] } = accountVendors.get(credentials.brand) ?? {}
  return typeof fields === 'function' ? fields(credentials) : fields
}

/**
 * This list does three jobs: `isSecret` masks these slots, `blankAccount` starts them empty and
 * `toNewAccount` sends them. A new secret slot belongs here to get all three.
 */
export const secretSlots = [SECRET, APP_SECRET, API_SECRET, 'iv', 'sigSecret'] as const
/**
 * Its length is fixed, so it tells nothing of the secret's length.
 */
export const MASK = '******'

/** Some vendors keep an identifier or a public key where the others keep a secret. */
export function isSecret(brand: number, slot: Slot): boolean {
  // The brand excepted here labels this slot as an access id and is known by it in `accountName`,
  // so it has to stay readable.
  if (slot === API_SECRET) return brand !== Brand.shibei
  if (slot === 'sigSecret') return brand !== Brand.painuo && brand !== Brand.chidu
  return secretSlots.some(secret => secret === slot)
}

/**
 * Serves as a list of choices and as the lookup by which `shown` turns a stored id into its name.
 */
export const runtimeModes = [
  { id: RuntimeMode.device, name: '原始设备模式' },
  { id: RuntimeMode.platform, name: '系统标准模式' },
]
export const editions = [
  { id: Edition.standard, name: '标准版' },
  { id: Edition.customised, name: '定制版' },
]

/**
 * Top-level slots are spread last and win over a port of the same name. With `customConfig: {
 * callbackPort: '80' }` and no such key outside it, the answer is '80'; a missing `customConfig`
 * spreads to nothing.
 */
export const slotValue = (credentials: Credentials, slot: Slot): string | number | undefined =>
  (({ ...credentials.customConfig, ...credentials }) as Partial<Record<Slot, string | number>>)[slot]

function shown(view: AccountView, slot: Slot): string | number | undefined {
  const value = slotValue(view, slot)
  if (slot === 'runtimeMode') return runtimeModes.find(({ id }) => id === value)?.name
  if (slot === 'mode') return editions.find(({ id }) => id === value)?.name
  // An empty or missing secret is passed on as it is, so stars appear only where something is
  // stored.
  return value && isSecret(view.brand, slot) ? MASK : value
}

type Line = readonly [label: string, value: string | number | undefined]

/**
 * Uses the form's fields rather than `listed`, so the detail has the same labels as the form, with
 * secrets masked.
 */
export const accountDetail = (view: AccountView): Line[] => [
  ['设备品牌', view.brandName],
  ...accountFields(view).map(([label, slot]): Line => [label, shown(view, slot)]),
  ['授权绑定人', view.creater],
  ['授权绑定时间', formatMoment(view.createTime)],
  ['账号说明', view.comment],
]

/** Of an account in the list. How it runs stands first, where its vendor knows several ways. */
export function accountLines(view: AccountView): Line[] {
  // Vendors without `listed` show their form fields here. The fallback text below applies only to
  // `mode`, when its id matches no edition; other slots stay undefined.
  const fields = accountVendors.get(view.brand)?.listed ?? accountFields(view)
  return [
    ...fields.map(([label, slot]): Line => [label, shown(view, slot) ?? (slot === 'mode' ? '定制版' : undefined)]),
    ...(view.brand === Brand.xingmiao ? [] : [['授权绑定时间', formatMoment(view.bindTime)] as const]),
    ['账号说明', view.comment],
  ]
}

/** What the user knows the account by. */
export function accountName({ brand, ...slots }: Omit<DeviceAuthAccount, 'id'>): string {
  if (brand === Brand.shibei) return slots[API_SECRET] ?? ''
  // Drops only a leading scheme; host, port and path remain.
  if (brand === Brand.hitachi) return slots.endPoint?.replace(/^https?:\/\//, '') ?? ''
  const isApp = brand === Brand.chaoyi || brand === Brand.dianwate || brand === Brand.lumio
  // `||` is deliberate: an empty account id must also give way to the app id, which `??` would not
  // do. Brands counted as `isApp` never look at the account id.
  return (isApp ? slots[APP_ID] : slots[ID] || slots[APP_ID]) ?? ''
}

/**
 * The slots that hold typed text. `pick` accepts only these, so a slot to be sent must be listed
 * here first.
 */
const texts = [
  ID,
  APP_ID,
  ...secretSlots,
  'endPoint',
  'instanceCityId',
  'instanceCityName',
  'deviceTypeName',
  ...ports,
] as const

/**
 * Every text slot starts as '' rather than missing, so `pick` finds a string for each. The casts
 * widen the defaults, letting a form hold the other choices later.
 */
export const blankAccount = (brand: number) => ({
  ...(Object.fromEntries(texts.map(slot => [slot, ''])) as Record<(typeof texts)[number], string>),
  brand,
  runtimeMode: RuntimeMode.device as number,
  mode: Edition.customised as number,
  oemVersion: DahuaVersion.current as string,
  comment: '',
})

/** What was typed for another version or edition stays behind. */
export function toNewAccount(form: ReturnType<typeof blankAccount>): NewAccount {
  const { brand, runtimeMode, mode, oemVersion, comment } = form
  // The city is shown by name but sent by id, so a row asking for the name counts as asking for
  // the id.
  const asked = accountFields(form).map(([, slot]) => (slot === 'instanceCityName' ? 'instanceCityId' : slot))
  // Slots that weren't asked for are sent as '' instead of being left out. Brand 1 asks for the
  // account id and secret, so an app id 'app' typed earlier goes out as ''.
  const pick = (slots: readonly (typeof texts)[number][]) =>
    Object.fromEntries(slots.map(slot => [slot, asked.includes(slot as never) ? form[slot] : '']))
  // `ymxnType` goes out for every brand: 1 for the standard edition, otherwise 2. The conditional
  // spreads add no key when false, so `customConfig` exists only for the old version.
  return {
    ...pick([ID, APP_ID, ...secretSlots, 'endPoint', 'instanceCityId']),
    ...{ brand, runtimeMode, comment, ymxnType: mode === Edition.standard ? 1 : 2 },
    ...(brand === Brand.yimaxinnuo && { mode, oemVersion }),
    ...(brand === Brand.dahua && { oemVersion, ...(oemVersion === DahuaVersion.old && { customConfig: pick(ports) }) }),
  }
}
