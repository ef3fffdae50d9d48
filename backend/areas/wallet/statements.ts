/*
 * Answers the queries on wallet balances and statements, and edits the sales notes on a line. A
 * query is first turned into wallets, then into their ledger lines, which are matched in the form
 * that the reader sees, sorted newest first, and at last paged or summed. Ledger changes are
 * signed, and the totals keep that sign except in the daily figures, while a single flow shows its
 * amount unsigned with a direction. Sums count succeeded lines only, whereas the lists and the
 * monthly counts also take in running and failed ones.
 */
import {
  editFlowNotes,
  getWalletAmountStat,
  getWalletDays,
  getWalletFlow,
  getWalletFlowStat,
  getWalletsAmountStat,
  listWalletFlowMonths,
  listWalletFlows,
  listWalletFlowsForBiz,
  type WalletChoice,
  type WalletFlow,
  type WalletFlowFilter,
} from '@/areas/wallet/api/statements'
import {
  Association,
  BelongType,
  belongTypeNames,
  Direction,
  FlowScene,
  payChannelNames,
  TransactionStatus,
  transactionStates,
} from '@/areas/wallet/codes'
import { formatDate, timeTodate } from '@/core/date'
import { formatYuan } from '@/core/money'
import { requireRight, withRight } from '../../checks'
import { addDays, today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { flag, is, isSet, isWithinDays, page } from '../../queries'
import type { Store } from '../../store'
import { myWallets, walletFor } from './access'
import type { Line } from './model'
import { amountsOf, collectingWallet, linesOf, statusOf, succeeded, sumOf, transactionOf, walletsOf } from './state'

/**
 * The fee falls on the side that pays; the receiving line of the same transaction shows none.
 */
const feeOf = (store: Store, line: Line) => (line.change < 0 ? transactionOf(store, line).fee : 0)

/**
 * Joins a line with its transaction. The amount shown is what the wallet gained or lost, fee
 * included: a withdrawal of 30,000 with a fee of 180 shows 30,180, and feeDetailStr tells the two
 * apart.
 */
export function toFlow(store: Store, line: Line): WalletFlow {
  const transaction = transactionOf(store, line)
  const { id, type, amount, payerId, payeeId, party, summary, detail, createTime, completedTime } = transaction
  const aliasOf = (walletId: string | undefined) => store.wallet.accounts.get(walletId)?.alias
  const status = statusOf(store, transaction)
  const handlingFee = feeOf(store, line)
  const parts = `${belongTypeNames.get(type)}${formatYuan(amount)}${handlingFee ? `，手续费${formatYuan(handlingFee)}` : ''}`
  // The status name still says that the time ran out, though the status itself becomes failed. The
  // source is the other side: the alias of its wallet, else the outside party, else empty.
  return {
    id: line.id,
    // Statements know no time-out.
    status: status === TransactionStatus.timedOut ? TransactionStatus.failed : status,
    statusName: transactionStates[status].text,
    source: aliasOf(line.change < 0 ? payeeId : payerId) ?? party ?? '',
    direction: line.change < 0 ? Direction.expense : Direction.income,
    amount: Math.abs(line.change),
    handlingFee,
    summary,
    feeDetailStr: [parts, detail].filter(Boolean).join('\n'),
    belongTypeName: belongTypeNames.get(type)!,
    receiveAccountName: aliasOf(line.walletId)!,
    transactionChannelTypeName: payChannelNames[transaction.channel],
    transactionTime: createTime,
    completedTime,
    serialNumber: `WT${timeTodate('Ymd', createTime)}${id.slice(1)}`,
    salesOrderNo: line.salesOrderNo,
    salesName: line.salesName,
    salesRemark: line.salesRemark,
  }
}

function chosenWallets(context: Context, { accountId, accountIdList }: WalletChoice) {
  // A filled list wins over the single id, and an empty list counts as none given.
  const ids = accountIdList?.length ? accountIdList : accountId ? [accountId] : []
  // Doubles are dropped, or a wallet named twice would have its lines listed and summed twice.
  // With no id at all, the choice is what myWallets gives.
  return ids.length ? [...new Set(ids)].map(id => walletFor(context, id)) : myWallets(context)
}

/**
 * Tests the finished flow rather than the raw line, so that a filter agrees with what is shown: a
 * timed-out transaction is found under failed.
 */
function matches(store: Store, line: Line, filter: WalletFlowFilter): boolean {
  const flow = toFlow(store, line)
  const { type, channel } = transactionOf(store, line)
  // The amount bounds are inclusive and compared with the unsigned amount, so a minimum of 500
  // lets through both +500 and -500.
  const { completedTimeBegin, completedTimeEnd, amountMin, amountMax } = filter
  // The keyword is looked for in these texts joined by spaces, with upper and lower case kept
  // apart. Missing ones join as empty, and a missing keyword matches every line.
  const words = [flow.source, flow.summary, flow.feeDetailStr, flow.serialNumber, flow.salesRemark, flow.salesOrderNo]
  return (
    is(filter.id, line.id) &&
    is(filter.status, flow.status) &&
    is(filter.direction, flow.direction) &&
    is(filter.payChannel, channel) &&
    // A fee has no line of its own: it stands in the line that it was charged for.
    (is(filter.belongType, type) || (!!flow.handlingFee && is(filter.belongType, BelongType.handlingFee))) &&
    is(filter.associationStatus, line.billId ? Association.linked : Association.unlinked) &&
    is(filter.isSalesMark, flag(line.salesOrderNo || line.salesName || line.salesRemark)) &&
    (!isSet(amountMin) || flow.amount >= amountMin) &&
    (!isSet(amountMax) || flow.amount <= amountMax) &&
    isWithinDays(flow.transactionTime, filter.transactionTimeBegin, filter.transactionTimeEnd) &&
    isWithinDays(flow.completedTime, completedTimeBegin, completedTimeEnd) &&
    words.join(' ').includes(filter.fuzzyKeyword ?? '')
  )
}

const timeOf = (store: Store, line: Line) => transactionOf(store, line).createTime

/**
 * Sorting works on the new array that filter makes, so the array passed in keeps its order. Lines
 * of the same moment go by id, the higher first, which keeps the pages steady between requests.
 */
const filtered = (store: Store, lines: Line[], filter: WalletFlowFilter) =>
  lines
    .filter(line => matches(store, line, filter))
    .sort((one, other) => timeOf(store, other) - timeOf(store, one) || other.id.localeCompare(one.id))

const select = (context: Context, filter: WalletFlowFilter) =>
  filtered(context.store, linesOf(context.store, chosenWallets(context, filter)), filter)

/**
 * Expects lines that are already filtered and sorted. The page is cut first, and only its lines
 * become flows here.
 */
function pageOf(store: Store, lines: Line[], query: { current: number; size: number }) {
  const found = page(lines, query)
  return { ...found, records: found.records.map(line => toFlow(store, line)) }
}

/**
 * The outgoing total is zero or negative, so the two add up to the change in balance: +500 and
 * -200 give 500 and -200, together 300.
 */
function totalsOf(store: Store, lines: Line[]) {
  const done = succeeded(store, lines)
  return {
    incomeTotal: sumOf(done.filter(line => line.change > 0)),
    expendTotal: sumOf(done.filter(line => line.change < 0)),
  }
}

function lineFor(context: Context, id: string): Line {
  const line = context.store.wallet.lines.get(id) ?? fail('交易流水不存在', 404)
  // Called for its check alone, as the result isn't used. An unknown line has already ended in a
  // 404 above.
  walletFor(context, line.walletId)
  return line
}

/**
 * The handlers in the first group share one right. The three after it stand outside: two of them
 * ask for rights of their own, and getWalletFlow goes by the check in lineFor.
 */
export const statementHandlers = [
  ...withRight('mk_wallet_ck', [
    answer(getWalletAmountStat, ({ id }, context) =>
      amountsOf(context.store, chosenWallets(context, { accountId: id })),
    ),
    answer(getWalletsAmountStat, ({ idList }, context) =>
      amountsOf(context.store, chosenWallets(context, { accountIdList: idList })),
    ),
    answer(listWalletFlows, (query, context) => pageOf(context.store, select(context, query), query)),

    answer(getWalletFlowStat, (query, context) => {
      const { store } = context
      // Narrowed to succeeded lines after the filter, so a query for failed ones gives zeros
      // throughout.
      const lines = succeeded(store, select(context, query))
      const service = totalsOf(
        store,
        lines.filter(line => transactionOf(store, line).type === BelongType.serviceFee),
      )
      // Handling and service fees are shares of expendTotal or incomeTotal, not extra sums to add.
      // The handling fee is negated to match: a line of -30,180 with a fee of 180 adds -30,180 to
      // expendTotal and -180 to handlingFeeExpendTotal.
      return {
        ...totalsOf(store, lines),
        balanceTotal: sumOf(lines),
        handlingFeeIncomeTotal: 0,
        handlingFeeExpendTotal: lines.reduce((sum, line) => sum - feeOf(store, line), 0),
        serviceFeeIncomeTotal: service.incomeTotal,
        serviceFeeExpendTotal: service.expendTotal,
      }
    }),

    answer(listWalletFlowMonths, (query, context) => {
      const { store } = context
      const lines = select(context, query)
      const monthOf = (line: Line) => timeTodate('Y-m', timeOf(store, line))
      // A Set keeps the order of insertion, so the months come out newest first like the lines.
      // totalCount includes lines that failed or are still running; the sums beside it don't.
      const months = [...new Set(lines.map(monthOf))].map(month => {
        const ofMonth = lines.filter(line => monthOf(line) === month)
        return { month, totalCount: ofMonth.length, ...totalsOf(store, ofMonth) }
      })
      return page(months, query)
    }),

    answer(getWalletDays, ({ dayRange, ...choice }, context) => {
      const { store } = context
      const lines = linesOf(store, chosenWallets(context, choice))
      // At most 31 days, the last of them today.
      const length = Math.min(dayRange, 31)
      return Array.from({ length }, (_, index) => {
        // Runs from the oldest day to the newest: with a length of 7, index 0 is six days ago and
        // index 6 is today. A day without lines still gets its entry, with zeros.
        const dateStr = formatDate(addDays(today(store), index + 1 - length))
        const { incomeTotal, expendTotal } = totalsOf(
          store,
          lines.filter(line => formatDate(timeOf(store, line)) === dateStr),
        )
        // Here alone the outgoing total is made positive.
        return { dateStr, incomeTotal, expendTotal: Math.abs(expendTotal) }
      })
    }),
  ]),

  answer(getWalletFlow, ({ id }, context) => toFlow(context.store, lineFor(context, id))),

  answer(editFlowNotes, ({ id, salesOrderNo = '', salesName = '', salesRemark = '' }, context) => {
    requireRight(context, 'mk_wallet_edit_jylsbz')
    // All three notes are replaced together: one that is left out is emptied, not kept.
    Object.assign(lineFor(context, id), { salesOrderNo, salesName, salesRemark })
  }),

  answer(listWalletFlowsForBiz, ({ bizScene, deptId, amountLimitMax, ...query }, context) => {
    const { store, me } = context
    requireRight(context, ['mk_fin_bill', 'mk_wallet_ck'])
    const { tenantId } = me.enterprise
    // With a department, only its collecting wallet is searched, which has to be in use; the
    // flat() turns a missing one into an empty list. Without one, every wallet that isn't closed
    // counts.
    const wallets = deptId ? [collectingWallet(store, tenantId, deptId) ?? []].flat() : walletsOf(store, tenantId)
    const lines = succeeded(store, linesOf(store, wallets)).filter(line => {
      const { type, payerId, payeeId } = transactionOf(store, line)
      // Money between two of the company's wallets, paid in or taken out is no income or expense
      // that a bill could stand for.
      const isOwnMoney = (payerId && payeeId) || type === BelongType.recharge || type === BelongType.withdrawal
      const scene =
        line.change < 0
          ? FlowScene.expense
          : type === BelongType.scanPayment
            ? FlowScene.scanPayments
            : FlowScene.income
      // Only lines without a bill are offered. A limit of 0 or none means no limit, and the limit
      // applies to the unsigned change.
      return !line.billId && !isOwnMoney && scene === bizScene && Math.abs(line.change) <= (amountLimitMax || Infinity)
    })
    return pageOf(store, filtered(store, lines, query), query)
  }),
]
