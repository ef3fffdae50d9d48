/*
 * Defines the financial cards of the dashboard: their labels, buttons, explanations and the list
 * each figure opens. Small builders produce skips from the table of sums, so a figure's filter and
 * the total at the head of its list are chosen together. Larger builders assemble cards that
 * differ only in party, direction or wording. It all runs once when the module loads, so the
 * constants that the card table uses must stand above it. The tips describe how a figure is
 * counted and need to change along with its query.
 */
import type { BillFeeStat } from '@/areas/bills/api/bills'
import { BillParty, BillTab, FeeDirection, QuickFilter } from '@/areas/bills/codes'
import type { BillListPresets } from '@/areas/bills/screens'
import {
  cell,
  late,
  periods,
  soon,
  to,
  type CardDefinition,
  type CardOption,
  type Definitions,
  type Skip,
} from './card'

/** For each sum of the bill list, the quick filter under which it stands at the head. */
const sums = {
  due: [QuickFilter.all, 'incomeNeedAmountTotal'],
  owed: [QuickFilter.all, 'expendNeedAmountTotal'],
  balance: [QuickFilter.all, 'needAmountDiffTotal'],
  toReceive: [QuickFilter.toReceive, 'incomeUnpaidAmountTotal'],
  toPay: [QuickFilter.toPay, 'expendUnpaidAmountTotal'],
  received: [QuickFilter.received, 'incomePaidAmountTotal'],
  paid: [QuickFilter.paid, 'expendPaidAmountTotal'],
} satisfies Record<string, [feeDirection: QuickFilter, total: keyof BillFeeStat]>

/**
 * The total travels beside the path, not in the query. For 'toReceive' the query gets
 * QuickFilter.toReceive and the total is 'incomeUnpaidAmountTotal'. Presets are spread last and
 * can replace either default. The 'all' holds only while neither the skip nor the pressed button
 * names a period, since placeOfSkip puts that over it.
 */
function bills(sum: keyof typeof sums, presets: BillListPresets = {}): Skip {
  const [feeDirection, total] = sums[sum]
  return { ...to('pages/bill/index', { feeDirection, timeType: 'all', ...presets }), total }
}
/**
 * billType stands before the presets, so a preset that names its own billType would win.
 */
const lines = (sum: keyof typeof sums, presets: BillListPresets) => bills(sum, { billType: 2, ...presets })
/**
 * Without a direction the key is undefined and placeOfSkip drops it, so the list covers both
 * directions. Here `total` is a plain string, so a misspelt name isn't caught by the compiler as
 * it is in `sums`.
 */
const flows = (total: string, feeDirection?: FeeDirection): Skip => ({
  ...to('pages/bill/billwater/index', { feeDirection }),
  total,
})

/**
 * `as const` keeps 'money' a literal type. As a plain string it might no longer fit the card type
 * it is spread into.
 */
const ofBills = { mark: ['mk_fin_bill'], unitType: 'money' } as const
const ofLines = { mark: ['mk_fin_bill_detail'], unitType: 'money' } as const
/** Blue for what comes or has come, orange for what goes or is still missing. */
const colorList = ['#3377ff', '#ffa036']
/**
 * `going` marks outgoing amounts whether or not they are past due, as in 支出. What limits a list to
 * overdue bills is isOverdue in its query.
 */
const [coming, going] = [{ className: 'info' }, { className: 'overdue' }] as const

/**
 * Each sum key does three jobs: it is the cell's value code, it picks the list through `lines`,
 * and its prefix picks the look. 'toReceive' and 'toPay' begin with 'to' and get `soon`, while
 * 'received' and 'paid' get none. Renaming a key in `sums` therefore changes the value code as
 * well, and a new key beginning with 'to' would be shown as outstanding.
 */
function deposits(name: string, bizType: number, cells: [label: string, sum: keyof typeof sums][]): CardDefinition {
  const deposit = { source: 'deposit', bizType } as const
  return {
    ...ofLines,
    name,
    icon: 'piggy-bank',
    type: 'FinancialStatistics',
    titleParams: lines('due', deposit),
    btnList: periods('all', 'thisMonth', 'thisYear', 'custom'),
    option: cells.map(([label, sum]) => cell(label, sum, lines(sum, deposit), sum.startsWith('to') ? soon : {})),
    tips: [
      '统计押金类的费用明细，已作废的不计。',
      '已结清的明细计为已收、已付或已退，未结清的按剩余金额计。',
      '收到的押金按实收日期统计，其余按应收付日期统计。',
    ],
  }
}

/** The list of bills can't be narrowed to settlements, so the figures lead to all open bills of the party. */
function quitFees(party: string, bizType: number, toPay: string): CardDefinition {
  // There is no btnList, so no button brings a period and the 'all' from `bills` stands. The title
  // opens with QuickFilter.all, the cells with the filter for open amounts in their own direction.
  return {
    ...ofBills,
    name: `${party}退租结算`,
    icon: 'log-out',
    type: 'FinancialStatistics',
    isShowPen: true,
    titleParams: bills('due', { bizType }),
    option: [
      cell('待收', 'toReceive', bills('toReceive', { bizType }), coming),
      cell(toPay, 'toPay', bills('toPay', { bizType }), going),
    ],
    tips: [`${party}退租时生成、尚未结清的结算账单，按剩余金额统计。`],
  }
}

/**
 * `word` is the single character for receiving or paying that completes the tips: with '收' they
 * speak of 应收日期 and 未收清. It has to agree with `sum`, which nothing checks.
 */
function overdue(name: string, sum: 'toReceive' | 'toPay', word: string): CardDefinition {
  // Title and cell share one skip, so they open the same list. As the card is a DefaultRate, its
  // prevMonth button reaches that list as 'custom' with the first and last day of the month.
  const skip = bills(sum, { isOverdue: 1 })
  return {
    ...ofBills,
    name,
    icon: 'alarm-clock',
    type: 'DefaultRate',
    titleParams: skip,
    btnList: periods('all', 'thisMonth', 'prevMonth'),
    option: [cell(name, 'money', skip, late)],
    tips: [`已过应${word}日期、仍未${word}清的账单的剩余金额。`, `本月、上月指应${word}日期所在的月份。`],
  }
}

/** The whole, two parties, and all the others. */
function byParty(tab: BillTab, parties: [label: string, party: BillParty][]): CardOption[] {
  // `book` is the full amount and `remaining` the part still open, both in the direction of the
  // tab. Any tab other than receivable is treated as payable. `as const` keeps the names as keys
  // of `sums`, which `bills` requires.
  const [book, remaining] = tab === BillTab.receivable ? (['due', 'toReceive'] as const) : (['owed', 'toPay'] as const)
  // Each cell leads to two lists: its own skip to the full amounts and remainingSkip to what is
  // still open. They differ only in the sum, so tab and party must be passed to both. An undefined
  // bizType is dropped later, which leaves the list open to every party.
  const part = (label: string, valueCode: string, bizType?: number | string, look = {}) =>
    cell(label, valueCode, bills(book, { tab, bizType }), {
      remainingSkip: bills(remaining, { tab, bizType }),
      ...look,
    })
  // Computed from BillParty, so a party added there falls under 其他 until a card names it. On the
  // receivable card the owner is among the others, on the payable card the one checked in is. The
  // join gives one comma-separated bizType for the query.
  const others = Object.values(BillParty).filter(party => !parties.some(([, named]) => named === party))
  return [
    part('合计', 'all', undefined, tab === BillTab.receivable ? coming : going),
    ...parties.map(([label, party]) => part(label, `party${party}`, party)),
    part('其他', 'other', others.join()),
  ]
}

/**
 * `satisfies` checks the fields without widening the result to Partial, so a card that spreads
 * this still counts as having its type and tips. The words fill the texts: with '应收' and '收' the
 * example reads 1000 due, 400 received, 600 remaining.
 */
const totals = (word: string, verb: string) =>
  ({
    ...ofBills,
    type: 'FinancialStatistics',
    btnList: periods('thisMonth', 'today', 'sevenDay', 'nextMonth', 'custom'),
    example: `例：一笔${word}1000元的账单已${verb}400元，账面${word}为1000元，剩余${word}为600元。`,
    tips: [`账面${word}：应${verb}日期在这段时间内的账单总额，无论是否已${verb}。`, '已作废的账单不计。'],
    notTips: [`剩余${word}：应${verb}日期在这段时间内的账单中，还没有${verb}的金额。`, '已减免、坏账和已作废的不计。'],
  }) satisfies Partial<CardDefinition>

/**
 * dateType numbers the age band in both the value code and the query, so band 2 is 'age2' and
 * opens with dateType 2. isOverdue isn't set here as it is in the card's title, because the first
 * band holds bills due today, which the tips don't count as overdue.
 */
const dueSince = (label: string, dateType: number, look: object) =>
  cell(label, `age${dateType}`, bills('toReceive', { dateType }), look)
const rent = { source: 'rent' } as const
/**
 * The tip takes the first two characters of the label, so '水费收入' yields '水费'. A label must begin
 * with a fee name of exactly that length. `defaultValue` is one fee code here, while the card's
 * title passes both, joined by a comma.
 */
const energy = (label: string, valueCode: string, defaultValue: string) =>
  cell(label, valueCode, lines('received', { source: 'energy', defaultValue }), {
    tips: `在所选月份收清的${label.slice(0, 2)}明细的实收金额。`,
  })

/**
 * Two cards fix the period on the skip itself, beside the path, so it outranks any button. 近5日待收待付
 * uses 'fiveDays', which becomes 'custom' from today to four days on, in step with its value codes
 * Day0 to Day4. 半年应收应支 uses 'sixMonths' in the same way: it replaces the 'all' from `bills` and
 * starts on the first of the current month, as Month0 does.
 */
export const moneyCards: Definitions<'financial'> = {
  FINANCE_RENTER_DEPOSIT: deposits('租客押金', BillParty.tenant, [
    ['已收', 'received'],
    ['待收', 'toReceive'],
    ['已退', 'paid'],
    ['待退', 'toPay'],
  ]),
  FINANCE_OWNER_DEPOSIT: deposits('业主押金', BillParty.owner, [
    ['已付', 'paid'],
    ['待付', 'toPay'],
    ['已收回', 'received'],
    ['待收回', 'toReceive'],
  ]),
  FINANCE_RENTER_QUITE_FEE: quitFees('租客', BillParty.tenant, '待退'),
  FINANCE_OWNER_QUITE_FEE: quitFees('业主', BillParty.owner, '待付'),
  FINANCE_OVERDUE_INCOME_UN_PAID: overdue('逾期未收', 'toReceive', '收'),
  FINANCE_OVERDUE_EXPEND_UN_PAID: overdue('逾期未付', 'toPay', '付'),
  FINANCE_BILL_FLOW: {
    name: '实际收支',
    icon: 'arrow-left-right',
    type: 'FinancialStatistics',
    mark: ['mk_fin_bill_flow'],
    unitType: 'money',
    titleParams: flows('amountDiffTotal'),
    btnList: periods('thisMonth', 'today', 'yesterday', 'lastMonth', 'custom'),
    option: [
      cell('收入', 'income', flows('incomeAmountTotal', FeeDirection.receive), coming),
      cell('支出', 'expend', flows('expendAmountTotal', FeeDirection.pay), going),
      cell('差值', 'diff', flows('amountDiffTotal')),
    ],
    tips: ['按实际收付款时间统计的流水，含待入账的，不含已作废的。', '差值 = 收入 - 支出。'],
  },
  FINANCE_OVERDUE_ARREARS: {
    ...ofBills,
    name: '欠款账龄',
    icon: 'hourglass',
    type: 'FinancialStatistics',
    selectType: 'picker',
    isShowPen: true,
    titleParams: bills('toReceive', { isOverdue: 1 }),
    btnList: [
      { label: '全部', value: 1 },
      { label: '租客', value: 2, search: { bizType: BillParty.tenant } },
      { label: '入住人', value: 3, search: { bizType: BillParty.checkIn } },
      { label: '业主', value: 4, search: { bizType: BillParty.owner } },
    ],
    option: [
      dueSince('今日', 1, coming),
      dueSince('1-3天', 2, soon),
      dueSince('4-7天', 3, soon),
      dueSince('8-14天', 4, late),
      dueSince('15天+', 5, late),
    ],
    tips: ['待收账单按已过应收日期的天数分段，金额为剩余未收的部分。', '今日到期的账单还不算逾期。'],
  },
  FINANCE_ALL_INCOME: {
    ...totals('应收', '收'),
    name: '应收账款',
    icon: 'banknote-arrow-down',
    titleParams: bills('due', { tab: BillTab.receivable }),
    option: byParty(BillTab.receivable, [
      ['租客', BillParty.tenant],
      ['入住人', BillParty.checkIn],
    ]),
  },
  FINANCE_ALL_EXPEND: {
    ...totals('应支', '付'),
    name: '应支账款',
    icon: 'banknote-arrow-up',
    titleParams: bills('owed', { tab: BillTab.payable }),
    option: byParty(BillTab.payable, [
      ['业主', BillParty.owner],
      ['租客', BillParty.tenant],
    ]),
  },
  FINANCE_FEE_COLLECT_RATE: {
    ...ofBills,
    name: '收缴率',
    icon: 'percent',
    type: 'RingChartCover',
    selectType: 'picker',
    isTotal: true,
    isShowTitle: true,
    colorList,
    titleParams: bills('due', { tab: BillTab.receivable }),
    btnList: periods('thisMonth', 'prevMonth', 'today', 'yesterday', 'thisYear'),
    option: [cell('已收', 'occurred'), cell('未收', 'notOccurred')],
    tips: [
      '收缴率 = 已收 ÷ 应收，取应收日期在这段时间内的账单。',
      '未收 = 应收 - 已收，含待收的，以及已减免、优惠和坏账的金额。',
    ],
  },
  FINANCE_WITHIN_5_DAYS_ALL: {
    ...ofBills,
    name: '近5日待收待付',
    icon: 'calendar-clock',
    type: 'HorizontalScreenChartCover',
    chartType: 'cloumn',
    colorList,
    titleParams: { ...to('pages/bill/index', { payType: 0 }), timeType: 'fiveDays' },
    categories: [
      { label: '待收', valueCode: 'income' },
      { label: '待付', valueCode: 'expend' },
    ],
    option: ['今天', '明天', '后天', '第4天', '第5天'].map((label, index) => cell(label, `Day${index}`)),
    tips: ['从今天起5天内，每天到期、尚未结清的账单的剩余金额。'],
  },
  FINANCE_WITHIN_6_MONTHS_ALL: {
    ...ofBills,
    name: '半年应收应支',
    icon: 'chart-line',
    type: 'HorizontalScreenChartCover',
    chartType: 'line',
    colorList,
    nimbleTime: true,
    titleParams: { ...bills('due'), timeType: 'sixMonths' },
    categories: [
      { label: '应收', valueCode: 'income' },
      { label: '应支', valueCode: 'expend' },
    ],
    option: [0, 1, 2, 3, 4, 5].map(index => cell(`第${index + 1}个月`, `Month${index}`)),
    tips: ['第1个月至第6个月每月到期的账单总额，含已结清的，不含已作废的。'],
  },
  FINANCE_OVERDUE_ALL_INCOME: {
    ...ofBills,
    name: '逾期欠款构成',
    icon: 'chart-pie',
    type: 'RingChartCover',
    isTotal: true,
    titleParams: bills('toReceive', { isOverdue: 1 }),
    tips: ['逾期未收的金额按费用类别划分。', '应收为这些账单的剩余金额合计，已扣除其中应退的部分。'],
  },
  FINANCE_RENT_INCOME: {
    ...ofLines,
    name: '租金收益',
    icon: 'coins',
    type: 'PickerDefaultRate',
    selectType: 'picker',
    titleParams: lines('balance', rent),
    btnList: periods('thisMonth', 'prevMonth', 'nextMonth'),
    option: [
      cell('应收租金', 'income', lines('due', rent), { tips: '应收日期在所选月份的租金明细合计，无论是否已收。' }),
      cell('应付租金', 'expend', lines('owed', rent), {
        tips: '应付日期在所选月份的租金明细合计：付给业主的和退给租客的。',
      }),
      cell('租差', 'diff', lines('balance', rent), { tips: '应收租金 - 应付租金。按账单日期计，不按月分摊。' }),
    ],
    tips: [],
  },
  FINANCE_WATER_AND_ELEC_INCOME: {
    ...ofLines,
    name: '水电收入',
    icon: 'zap',
    type: 'PickerDefaultRate',
    selectType: 'picker',
    isNoAdd: true,
    titleParams: lines('received', { source: 'energy', defaultValue: 'WATER_FEE,ELECTRIC_FEE' }),
    btnList: periods('thisMonth', 'prevMonth'),
    option: [energy('水费收入', 'water', 'WATER_FEE'), energy('电费收入', 'electric', 'ELECTRIC_FEE')],
    tips: [],
  },
}
