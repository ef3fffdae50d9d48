// Bills that staff have entered themselves, and the approvals that some of them wait for.
import { AuditStatus } from '@/areas/approvals/codes'
import { FeeDirection } from '@/areas/bills/codes'
import { BelongType } from '@/areas/wallet/codes'
import type { Fen } from '@/core/money'
import { addDays, at, HOUR, today } from '../../clock'
import { feeSubjectGroups } from '../../core/dictionaries'
import type { Store } from '../../store'
import { submitForApproval } from '../approvals/actions'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { addFollowUp } from '../followUps/actions'
import { inRoom } from '../houses/seed/stage'
import { currentContract } from '../tenantContracts/actions'
import { receivePayment } from '../wallet/ledger'
import { billVoidScene, bookByHand, entryScene, summaryOf } from './approvals'
import { addBill, spreadOver, type NewBill, type NewLine } from './bills'
import { nameAfter } from './entering'
import type { Bill } from './model'
import { keepersOf, payerOf, stateOf } from './state'

const subjects = feeSubjectGroups.flatMap(group => group.metaList)

/** Negative amounts are paid out. */
const toLines = (amounts: Record<string, Fen>): NewLine[] =>
  Object.entries(amounts).map(([subjectName, money]) => ({
    subjectId: subjects.find(({ name }) => name === subjectName)!.id,
    subjectName,
    direction: money < 0 ? FeeDirection.pay : FeeDirection.receive,
    money: Math.abs(money),
  }))

export function seedBillsByHand(store: Store): void {
  const [bookkeeper, agent] = [sampleEmployee(store, 'bookkeeper'), sampleEmployee(store, 'agent')]
  const { room } = inRoom(store, 'h2')
  const { tenantId, id: sourceId, customerId } = currentContract(store, room.id)!
  const earlier = at(store, store.now() - 30 * HOUR)

  function enter(amounts: Record<string, Fen>, about: Pick<NewBill, 'source'> & Partial<NewBill>): Bill {
    const lines = toLines(amounts)
    const days = { begin: addDays(today(store), -30), end: addDays(today(store), -1), due: addDays(today(store), 3) }
    const nobody = { sourceId: '', roomIds: [], customerId: '', empId: bookkeeper.empId }
    return addBill(earlier, { tenantId, name: nameAfter(lines), lines, ...days, ...nobody, ...about })
  }
  const ofTenant = { source: 'tenantContract', sourceId, customerId, roomIds: [room.id] } satisfies Partial<NewBill>
  const ofOffice = { deptId: room.home.deptId, maintainerId: bookkeeper.empId }
  const linesOf = (bill: Bill) => summaryOf(store, bill, stateOf(store, bill).total)

  enter(
    { 维修费: -26_000 },
    {
      ...ofOffice,
      source: 'house',
      address: '文三路259号2幢301',
      payer: { payerName: '周师傅', payerPhone: '13757120086' },
    },
  )
  enter(
    { 保洁费: -48_000 },
    {
      ...ofOffice,
      source: 'other',
      comment: '门店公区月度保洁',
      payer: { payerName: '洁安家政', payerPhone: '13858100233' },
    },
  )
  enter({ 维修费: -12_000, 物业费: 12_000 }, { ...ofTenant, comment: '租客垫付的维修费抵物业费' })

  // The tenant has paid this one into the wallet without naming it.
  const utilities = enter({ 水费: 4860, 电费: 21_340 }, { ...ofTenant, labels: ['水电'] })
  const { payerName: party, payerPhone } = payerOf(store, utilities)
  addFollowUp(earlier, {
    tenantId,
    family: 'bill',
    bizId: utilities.id,
    empId: bookkeeper.empId,
    content: '租客说已转账，待核对钱包流水',
  })
  receivePayment(earlier, {
    tenantId,
    deptId: keepersOf(store, utilities).deptId,
    type: BelongType.tenant,
    amount: 26_200,
    party,
    summary: `水电费 ${payerPhone}`,
  })

  const byAgent = { ...ofTenant, empId: agent.empId }
  for (const [amounts, outcome] of [
    [{ 保洁费: 15_000 }, AuditStatus.running],
    [{ 维修费: 38_000 }, AuditStatus.rejected],
  ] as const) {
    const bill = enter(amounts, byAgent)
    submitForApproval(earlier, entryScene, { by: agent, bizId: bill.id, lines: linesOf(bill) })
    playApproval(store, bill.id, outcome, '请附上维修单据')
  }
  const doubled = enter({ 电费: 21_340 }, ofTenant)
  const reason = '与水电账单重复'
  submitForApproval(earlier, billVoidScene, {
    by: agent,
    bizId: doubled.id,
    lines: [...linesOf(doubled), `作废原因：${reason}`],
    data: { reason },
  })
  const collected = enter({ 物业费: 18_000 }, ofTenant)
  bookByHand(earlier, agent, spreadOver(stateOf(store, collected), collected.id), { note: '上门收取' })
}
