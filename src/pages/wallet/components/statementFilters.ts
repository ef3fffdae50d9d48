/*
 * Builds the definition of the filters over a wallet's transactions: the search field, the tabs in
 * `titleArr` and the further filters in `moreTitleArr`. Lists of codes become choices through
 * `options`, while the two date ranges share `dates`. The caller supplies the leading tabs, and
 * `is888` decides when the definition is built whether the filter on marked transactions is part
 * of it.
 */
import { all, custom, days, thisMonth } from '@/components/filter/quickOptions'
import type { Filter, FilterDefinition } from '@/components/filter/types'
import { is888 } from '@/core/edition'
import {
  Association,
  belongTypeNames,
  Direction,
  payChannelNames,
  transactionStates,
  TransactionStatus,
} from '@/areas/wallet/codes'

/**
 * Puts `all` before the given pairs, so `[1, '已标记']` becomes `{ label: '已标记', value: 1 }` in
 * second place. Values keep their type: those from `Object.entries` are strings, even where the
 * codes are written as numbers.
 */
const options = (pairs: Iterable<readonly [string | number, string]>) => [
  all,
  ...[...pairs].map(([value, label]) => ({ label, value })),
]
const dates = [all, days('昨天', -1), days('今天', 0), thisMonth('本月内'), custom]
/**
 * These are the states offered under 支付状态, in the order of the list there; a state left out of it
 * can't be filtered for.
 */
const { running, succeeded, failed } = TransactionStatus

/** `first` stands before the other tabs; `dateLimit` keeps the days of the transactions within a month. */
export const statementFilters = (first: Filter[], dateLimit?: { start: string; end: string }): FilterDefinition => ({
  search: { placeholder: '交易对象、摘要、流水号' },
  titleArr: [
    ...first,
    {
      key: 'status',
      title: '支付状态',
      list: options([running, succeeded, failed].map(status => [status, transactionStates[status].text])),
    },
  ],
  moreTitleArr: [
    { key: 'belongType', title: '类型', list: options(belongTypeNames) },
    { key: 'payChannel', title: '支付方式', list: options(Object.entries(payChannelNames)) },
    {
      key: 'direction',
      title: '交易类型',
      list: options([
        [Direction.income, '收入'],
        [Direction.expense, '支出'],
      ]),
    },
    { key: ['transactionTimeBegin', 'transactionTimeEnd'], title: '交易日期', list: dates, dateLimit },
    { key: ['completedTimeBegin', 'completedTimeEnd'], title: '到账日期', list: dates },
    {
      type: 'money',
      key: ['amountMin', 'amountMax'],
      title: '交易金额',
      fen: true,
      placeholderArr: ['最低金额', '最高金额'],
    },
    {
      key: 'associationStatus',
      title: '账单关联',
      list: options([
        [Association.linked, '已关联流水'],
        [Association.unlinked, '未关联流水'],
      ]),
    },
    ...(is888()
      ? [
          {
            key: 'isSalesMark',
            title: '交易流水标记',
            list: options([
              [1, '已标记'],
              [0, '未标记'],
            ]),
          },
        ]
      : []),
  ],
})
