import { getFeeLine, getHouseNum, listStatementLines, type FeeLineEntry } from '@/areas/bills/api/desk'
import { FeeDirection } from '@/areas/bills/codes'
import { shareOut, signed } from '@/areas/bills/rules/amounts'
import { withRight } from '../../checks'
import { answer, ownRecord, type Context } from '../../context'
import { flag, page } from '../../queries'
import type { Store } from '../../store'
import { addressOf, anyRooms } from '../houses/rooms'
import { payMethods, recordMarks } from './guards'
import type { Bill } from './model'
import { stateOf, validFlows, type LineState } from './state'
import { compositionOf, toBill, toFee, type BillWithState } from './views'

export interface LineOfBill extends BillWithState {
  own: LineState
}

export const billOfLine = (store: Store, lineId: string): Bill | undefined =>
  store.bills.all().find(bill => bill.lines.some(({ id }) => id === lineId))

function findLine(context: Context, id: string): LineOfBill {
  const bill = ownRecord(context, billOfLine(context.store, id), '费用明细不存在')
  const state = stateOf(context.store, bill)
  return { bill, state, own: state.lines.find(({ line }) => line.id === id)! }
}

export function toFeeLine(context: Context, row: LineOfBill): FeeLineEntry {
  const { billName, billStatus, billStatusName, bizType, bizId, payerName, fullAddress } = toBill(context, row)
  const { line, open } = row.own
  const verb = line.direction === FeeDirection.receive ? '收款' : '付款'
  const { closed } = row.bill
  const isClosed = closed === 'void' || (!!closed && open > 0)
  return {
    ...toFee(row, row.own),
    billId: row.bill.id,
    billName,
    billStatus,
    bizType,
    bizId,
    payerName,
    fullAddress,
    feeStatus: isClosed ? billStatusName : `${open ? '待' : '已'}${verb}`,
    predictTime: row.bill.due,
    overdueDays: open ? row.state.overdueDays : 0,
  }
}

export const lineHandlers = withRight(recordMarks, [
  answer(getFeeLine, ({ id }, context) => {
    const { store } = context
    const row = findLine(context, id)
    const { houseType, jumpHouseId } = toBill(context, row)
    return {
      ...toFeeLine(context, row),
      houseType,
      jumpHouseId,
      billDetailMainId: id,
      constituteType: compositionOf(row.bill),
      modelType: store.tenantContracts.get(row.bill.sourceId)?.modelType,
      feeInfoList: validFlows(store, row.bill).flatMap(flow =>
        flow.parts
          .filter(part => part.lineId === id && part.money)
          .map(part => ({
            id: flow.id,
            feeDirection: part.direction,
            occurredMoney: part.money,
            practicalTime: flow.practicalTime,
            paymentMethodName: payMethods.find(method => method.id === flow.methodId)?.name ?? '',
          })),
      ),
    }
  }),

  /** The houses share a line by their rents. */
  answer(listStatementLines, ({ billDetailId, fuzzyKeyword = '', ...query }, context) => {
    const { store } = context
    const row = findLine(context, billDetailId)
    const fee = toFee(row, row.own)
    const rooms = anyRooms(store, row.bill.roomIds)
    const prices = rooms.map(({ price }) => price)
    const [paid, open, rest] = [
      fee.occurredMoney,
      fee.notOccurredMoney,
      fee.originalMoney - fee.occurredMoney - fee.notOccurredMoney,
    ].map(money => shareOut(money, prices).map(share => signed(fee.feeDirection, share)))
    const lines = rooms.flatMap((room, index) => {
      const fullAddress = addressOf(store, room)
      const [occurredMoney, notOccurredMoney] = [paid![index]!, open![index]!]
      const originalMoney = occurredMoney + notOccurredMoney + rest![index]!
      const isMeant = `${room.number} ${fullAddress}`.includes(fuzzyKeyword.trim())
      const isOccur = flag(!fee.notOccurredMoney)
      return isMeant
        ? [{ ...fee, id: room.id, fullAddress, isOccur, originalMoney, occurredMoney, notOccurredMoney }]
        : []
    })
    return page(lines, query)
  }),

  answer(getHouseNum, ({ id }, context) => {
    const { roomIds, price, deposit } = ownRecord(context, context.store.tenantContracts.get(id), '合同不存在')
    return { roomQuantity: roomIds.length, price, deposit }
  }),
])
