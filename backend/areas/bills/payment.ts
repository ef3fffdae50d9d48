import { getBillPayLink } from '@/areas/bills/api/payment'
import { BillStatus } from '@/areas/bills/codes'
import { formatPeriod } from '@/core/date'
import { answer, fail, ownRecord } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import type { Store } from '../../store'
import { outsidePage, sitePage, type OutsideView } from '../outside/pages'
import { isLesseesBill } from '../tenantContracts/lessees'
import { receiveForBill } from '../wallet/bills'
import { collectingWallet } from '../wallet/state'
import { collectBill, stateOf } from './bills'
import { awaitsMove } from './guards'
import type { Bill } from './model'
import { keepersOf, payerOf } from './state'
import { addressOfBill } from './views'

const online = dictionaryEntries('payMethod').find(method => method.tag === 'PLATFORMPAY')!.id

export const walletOfShop = (store: Store, bill: Bill) =>
  collectingWallet(store, bill.tenantId, keepersOf(store, bill).deptId)

/** Why the payer can't pay it now. */
function obstacleOf(store: Store, bill: Bill): string | undefined {
  const { status, outstanding, isUnderWay } = stateOf(store, bill)
  if (status !== BillStatus.unsettled) return status === BillStatus.settled ? '账单已结清' : '账单已失效'
  if (outstanding < 0) return '该账单无需支付'
  if (isUnderWay) return '账单正在处理中，请勿重复支付'
  if (awaitsMove(store, bill)) return '合同正在审批中，请在审批通过后支付'
  if (bill.isLocked) return '账单已锁定，请联系管家'
  return walletOfShop(store, bill) ? undefined : '该公司还未开通线上收款，请联系管家用其他方式支付'
}

export function paymentView(store: Store, bill: Bill): OutsideView {
  const closed = obstacleOf(store, bill)
  const { outstanding, occurred } = stateOf(store, bill)
  return {
    title: bill.name,
    amount: outstanding > 0 ? outstanding : occurred,
    facts: [
      ['付款人', payerOf(store, bill).enterpriseName ?? payerOf(store, bill).payerName],
      ['房源', addressOfBill(store, bill) || '-'],
      ['账期', formatPeriod(bill.begin, bill.end)],
    ],
    closed,
    actions: {
      pay: {
        label: '确认支付',
        run() {
          // No employee takes the money.
          collectBill(store, { billId: bill.id, methodId: online, empId: '' })
          receiveForBill(store, bill, outstanding)
          return '支付成功'
        },
      },
      refuse: { label: '暂不支付', declines: true, run: () => '已取消支付' },
    },
  }
}

export const billPayment = outsidePage('billPayment', (store, { billId }: { billId: string }) =>
  paymentView(store, store.bills.get(billId) ?? fail('账单不存在')),
)

/** A tenant who opens the contract is asked for its oldest open bill. */
sitePage<{ id: string }>('/pages/contract/contractDetail', (store, { id }) => {
  const [bill] = store.bills
    .by('source', id)
    .filter(candidate => stateOf(store, candidate).outstanding > 0 && !isLesseesBill(store, candidate))
    .sort((one, other) => one.due - other.due)
  return bill ? paymentView(store, bill) : { title: '合同账单', closed: '暂无待支付的账单' }
})

export const paymentHandlers = [
  answer(getBillPayLink, ({ id }, context) => {
    const { store } = context
    const obstacle = obstacleOf(store, ownRecord(context, store.bills.get(id), '账单不存在'))
    return obstacle ? fail(obstacle) : { h5PayUrl: billPayment.link(store, { billId: id }) }
  }),
]
