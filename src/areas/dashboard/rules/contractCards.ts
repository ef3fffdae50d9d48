/*
 * Defines the cards about contracts, most of them through builders that take a `Side`, so that
 * tenants and owners share one shape and differ in wording, guard, links and state colours. A
 * builder returns plain data: cells whose `valueCode` names a figure in the service's reply, and
 * links made with the side's `list` or `deals`. `contractCards` calls the builders once, as the
 * module loads, and spells out the cards that fit none of them. Renaming a `valueCode` here makes
 * its figure read 0, as `figureOf` finds nothing under it.
 */
import { ListedState } from '@/areas/ownerContracts/codes'
import { listedStates } from '@/areas/ownerContracts/rules/list'
import { SignatureWait, SigningKind, TenantStatus } from '@/areas/tenantContracts/codes'
import { QUITS, UNSETTLED, stateChoices, type ContractListQuery } from '@/areas/tenantContracts/rules/list'
import type { StateTone } from '@/core/codes'
import { cell, late, periods, soon, to, type CardDefinition, type Definitions, type Skip } from './card'
import { ownerDeals, tenantDeals } from './houseCards'

/**
 * `sourceCode` is kept out because links that need one go through `deals`, which sets it itself.
 */
type Narrowing = Omit<ContractListQuery, 'sourceCode'>

/** What the cards of tenants and of owners differ in. Both lists number "to sign" and "in force" alike. */
interface Side {
  /**
   * Put into names, tips and `subName` as it stands: '租客' gives '租客退租'.
   */
  party: string
  /**
   * One mark for each side, which guards all the cards built from it.
   */
  mark: ['mk_contract_renter'] | ['mk_contract_owner']
  list(query?: Narrowing): Skip
  states: readonly { value: number; tone: StateTone }[]
  /**
   * Leads to the same page as `list`, but with a `sourceCode`. Both arguments may be left out, for
   * a link to the deals of every kind.
   */
  deals(status?: number, terminateTypeList?: number): Skip
}
const tenants: Side = {
  party: '租客',
  mark: ['mk_contract_renter'],
  // Without a query the link carries an empty one, since `to` puts `{}` in place of what is
  // missing.
  list: query => to('pages/contract/tenant/index', query),
  states: stateChoices(false),
  deals: tenantDeals,
}
const owners: Side = {
  party: '业主',
  mark: ['mk_contract_owner'],
  // The query's type comes from the tenants' list, yet it travels to the owners' page, so the
  // numbers put in it must suit both.
  list: query => to('pages/ownerContract/index', query),
  states: listedStates,
  deals: ownerDeals,
}

/** The most months that each column of a chart of terms takes; the last takes the rest. */
export const termLimits = {
  RENTER_CONTRACT_LEASE_PERIOD: [3, 6, 12, 24],
  OWNER_CONTRACT_LEASE_PERIOD: [12, 24, 36, 60],
  OWNER_CONTRACT_LEFT_LEASE_PERIOD: [3, 6, 12, 24, 36],
}

/**
 * Gives one column more than there are limits: [3, 6, 12, 24] becomes ≤3个月, ≤6个月, ≤1年, ≤2年 and
 * >2年, named `Term0` to `Term4`. The names follow position, so inserting a limit shifts the
 * figures of all columns after it. The list must not be empty, as the last label is made from its
 * last limit.
 */
function termColumns(limits: number[]) {
  // Whole years are written as years, so 36 reads 3年, while 18 would read 18个月.
  const length = (months: number) => (months % 12 ? `${months}个月` : `${months / 12}年`)
  const labels = [...limits.map(months => `≤${length(months)}`), `>${length(limits.at(-1)!)}`]
  return labels.map((label, index) => cell(label, `Term${index}`))
}

/**
 * Guard and title link for cards about contracts in force. One status serves both sides because
 * their lists number it alike.
 */
const inForce = ({ mark, list }: Side) => ({ mark, titleParams: list({ type: TenantStatus.let }) })
/**
 * `as const` keeps `type` a literal; widened to a string it would no longer fit `CardKind`. With a
 * single series, `chartOf` also switches the value labels on.
 */
const counted = {
  type: 'HorizontalScreenChartCover',
  categories: [{ label: '合同数', valueCode: 'contract' }],
  unitStr: '单位(份)',
} as const

const terms = (side: Side, limits: number[]): CardDefinition => ({
  ...inForce(side),
  ...counted,
  name: `${side.party}签约时长`,
  icon: 'chart-column',
  chartType: 'cloumn',
  option: termColumns(limits),
  tips: [`生效中的${side.party}合同按签约时长分段，每份合同只计入最短的适用分段。`],
})

/**
 * The place of a kind in `kinds` decides both its figure and its filter: '违约退' is second, so it
 * reads `quit2` and links with `terminateTypeList` 2. New kinds therefore have to follow the
 * numbering of the list, and reordering them would mislabel the figures. The buttons have no
 * `timeType`; their period goes to the list as `quiteDate`, whose numbers differ from the buttons'
 * own values.
 */
const quits = ({ party, mark, list }: Side, kinds: string[]): CardDefinition => ({
  name: `${party}退租`,
  icon: 'log-out',
  type: 'WorkOrder',
  mark,
  titleParams: list(),
  btnList: [
    { label: '本月', value: 1, search: { quiteDate: 2 } },
    { label: '今日', value: 2, search: { quiteDate: 3 } },
    { label: '上月', value: 3, search: { quiteDate: 1 } },
  ],
  option: kinds.map((label, index) =>
    cell(label, `quit${index + 1}`, list({ terminateTypeList: index + 1 }), label === '违约退' ? late : {}),
  ),
  tips: [`按退租日期统计的${party}合同份数；退租还在审批中的不计。`],
})

/**
 * The same number that '违约退' gets from its place in the lists handed to `quits`.
 */
const BREACH = 2
const ofWhole = '÷（续签份数 + 退租份数），取所选月份。'
/**
 * Each cell explains its own formula, which is why the card's `tips` are empty. By those formulas,
 * 30 renewals and 10 quits, 4 of them breaches, make 75% renewed and 10% breached.
 */
const rates = ({ party, mark, deals }: Side): CardDefinition => ({
  name: `${party}续约与违约`,
  icon: 'repeat',
  type: 'PickerDefaultRate',
  mark,
  unitType: 'rate',
  selectType: 'picker',
  titleParams: deals(QUITS),
  btnList: periods('thisMonth', 'prevMonth'),
  option: [
    cell('续约率', 'extendRate', deals(SigningKind.renewal), {
      className: 'let',
      subName: party,
      tips: `续约率 = 续签份数 ${ofWhole}`,
    }),
    cell('违约率', 'breakRate', deals(QUITS, BREACH), {
      ...late,
      subName: party,
      tips: `违约率 = 违约退份数 ${ofWhole}`,
    }),
  ],
  tips: [],
})

/** Those in one state, in the colour that their list gives it. */
const standing = ({ list, states }: Side, type: number, label: string, valueCode: string) =>
  cell(label, valueCode, list({ type }), { className: states.find(({ value }) => value === type)?.tone })

/**
 * The title leads to everything waiting for a signature through `type`; the cells narrow by
 * `toBeSignType` instead, one stage each.
 */
const toSign = ({ party, mark, list }: Side): CardDefinition => ({
  name: `${party}待签字`,
  icon: 'signature',
  type: 'WorkOrder',
  mark,
  titleParams: list({ type: TenantStatus.toSign }),
  option: [
    cell('未发起', 'notSent', list({ toBeSignType: SignatureWait.notSent }), soon),
    cell('已发起', 'sent', list({ toBeSignType: SignatureWait.sent })),
    cell('已超时', 'lapsed', list({ toBeSignType: SignatureWait.lapsed }), late),
  ],
  tips: [
    `未发起：还没有邀请${party}签字。`,
    `已发起：正在等待${party}签字。`,
    '已超时：签字链接已失效，需要重新邀请。',
  ],
})

/**
 * The record type demands an entry for every code of the group, so a new code won't compile until
 * it is defined here. Cards of payment period, gender and age have no options: their slices come
 * from the data's `list` alone, and without it the chart is empty. The six expiry columns count
 * from the present month, `Month0` being labelled '1月到期'; `nimbleTime` has `chartOf` rename them,
 * so in November '3月到期' reads '1月到期', as (11 + 3 - 1) % 12 is 1.
 */
export const contractCards: Definitions<'contract'> = {
  RENTER_CONTRACT: {
    name: '租约概况',
    icon: 'file-pen-line',
    type: 'WorkOrder',
    mark: tenants.mark,
    titleParams: tenants.list(),
    unitStr: '单位(份)',
    option: [
      standing(tenants, TenantStatus.let, '在租中', 'inRent'),
      standing(tenants, TenantStatus.toSign, '待签字', 'toBeSign'),
      standing(tenants, TenantStatus.movingIn, '即将搬入', 'moveIn'),
      standing(tenants, TenantStatus.movingOut, '即将搬出', 'moveOut'),
      standing(tenants, TenantStatus.expired, '到期未退', 'expired'),
      cell('退租待结账', 'unsettlement', tenants.list({ type: UNSETTLED }), soon),
    ],
    tips: ['租客合同此刻的状态。', '在租中包含即将搬入、即将搬出和到期未退的合同。'],
  },
  OWNER_CONTRACT: {
    name: '业主合约概况',
    icon: 'handshake',
    type: 'WorkOrder',
    mark: owners.mark,
    titleParams: owners.list(),
    unitStr: '单位(份)',
    option: [
      standing(owners, ListedState.inForce, '合约中', 'inRent'),
      standing(owners, ListedState.toSign, '待签字', 'toBeSign'),
      standing(owners, ListedState.endsSoon, '即将到期', 'moveOut'),
      standing(owners, ListedState.expired, '已到期', 'expired'),
    ],
    tips: ['业主合同此刻的状态。', '合约中包含即将到期和已到期未退的合同。'],
  },
  RENTER_CONTRACT_LEASE_PERIOD: terms(tenants, termLimits.RENTER_CONTRACT_LEASE_PERIOD),
  OWNER_CONTRACT_LEASE_PERIOD: terms(owners, termLimits.OWNER_CONTRACT_LEASE_PERIOD),
  RENTER_CONTRACT_WITHIN_6_MONTHS_EXPIRE: {
    ...inForce(tenants),
    ...counted,
    name: '半年内到期租约',
    icon: 'calendar-clock',
    chartType: 'cloumn',
    nimbleTime: true,
    option: [0, 1, 2, 3, 4, 5].map(index => cell(`${index + 1}月到期`, `Month${index}`)),
    tips: ['在租的租客合同中，第1个月至第6个月每月到期的份数。', '已经续签的合同在到期前仍计入。'],
  },
  OWNER_CONTRACT_LEFT_LEASE_PERIOD: {
    ...inForce(owners),
    ...counted,
    name: '业主剩余租期',
    icon: 'chart-area',
    chartType: 'area',
    option: termColumns(termLimits.OWNER_CONTRACT_LEFT_LEASE_PERIOD),
    tips: ['生效中的业主合同按距离到期的时长分段，已到期未退的计入第一段。'],
  },
  RENTER_CONTRACT_QUITE: quits(tenants, ['正常退', '违约退', '换房退', '续签退', '转租退']),
  OWNER_CONTRACT_QUITE: quits(owners, ['正常退', '违约退', '续签退']),
  RENTER_CONTRACT_PERIOD_MONTH: {
    ...inForce(tenants),
    name: '租客付款周期',
    icon: 'calendar-range',
    type: 'RingChartCover',
    tips: ['在租的租客合同按付款周期划分，每份合同计一人。'],
  },
  RENTER_CONTRACT_GENDER: {
    ...inForce(tenants),
    name: '租客性别',
    icon: 'users',
    type: 'PieChartCover',
    tips: ['在租合同的承租人按性别划分，每份合同计一人，企业租客单列。'],
  },
  RENTER_CONTRACT_AGE: {
    ...inForce(tenants),
    name: '租客年龄',
    icon: 'cake',
    type: 'PieChartCover',
    tips: [
      '在租合同的承租人按周岁划分，每份合同计一人。',
      '年龄取自身份证号或出生日期；企业租客和无法得知的计为未知。',
    ],
  },
  OWNER_CONTRACT_EXTEND_BREAK_RATE: rates(owners),
  RENTER_CONTRACT_EXTEND_BREAK_RATE: rates(tenants),
  RENTER_CONTRACT_TO_SIGN: toSign(tenants),
  OWNER_CONTRACT_TO_SIGN: toSign(owners),
}
