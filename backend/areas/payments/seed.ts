// What the sample company has paid out lately, and is still to: one record for each state.
import { AuditStatus } from '@/areas/approvals/codes'
import { BillParty, FeeDirection, ReceiptStatus, ReceiptType } from '@/areas/bills/codes'
import type { ReceiptForm } from '@/areas/payments/api/receipts'
import { AccountKind, CertificateKind, CustomerType } from '@/areas/people/codes'
import { toFen } from '@/core/money'
import { addDays, at, HOUR, today } from '../../clock'
import { feeSubjectGroups } from '../../core/dictionaries'
import { nameOfBank } from '../../core/lookups'
import type { Store } from '../../store'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { addBill, spreadOver, stateOf } from '../bills/bills'
import { payerOf } from '../bills/state'
import { addressOfBill } from '../bills/views'
import { inRoom } from '../houses/seed/stage'
import { staffOf } from '../houses/staff'
import { currentContract } from '../tenantContracts/actions'
import { book } from '../wallet/ledger'
import { addAgentPayment, cancelAgentPayment, entryFor, transfer, type AgentPayOrder } from './agentPayments'
import { applyForPayment, settleApplication } from './applications'
import { agreeToClaim, completeClaim, submitClaim, voidClaim } from './claims'
import type { AgentPayment, PaymentApplication } from './model'
import { applyForReceipt, issue, voidReceipt } from './receipts'
import { payingWallet } from './state'

type Staff = Parameters<typeof sampleEmployee>[1]

const subjects = feeSubjectGroups.flatMap(group => group.metaList)
const lineOf = (subjectName: string, yuan: number) => ({
  subjectId: subjects.find(({ name }) => name === subjectName)!.id,
  subjectName,
  money: toFen(yuan),
})
const accountOf = (cardNo: string) => ({
  paymentAccountType: AccountKind.bankCard,
  bankAccountType: 1,
  bankName: nameOfBank(cardNo),
})

const [HEAD_OFFICE, RIVERSIDE] = ['d100', 'd112']

const tradespeople = {
  钱国栋: ['13757120311', '330106197504121533', '6222021202007741265'],
  孙桂芳: ['13858100452', '330102196809232426', '6217001540033120987'],
  赵立新: ['13967150873', '330108198211050315', '6228480322881457612'],
  吴海燕: ['13735420196', '330104198607181624', '6225885710449031'],
  // These two have closed their accounts.
  郑永康: ['13588760524', '330103197112300719', '6222601210055310000'],
  冯秀兰: ['13616530747', '330105196603140922', '6216616200017720000'],
} as const

function seedApplications(store: Store): void {
  const { empId, tenantId } = sampleEmployee(store, 'administrator')
  let hoursAgo = 150
  let then = store

  function apply(
    name: keyof typeof tradespeople,
    subject: string,
    yuan: number,
    deptId = HEAD_OFFICE,
    who: Staff = 'administrator',
  ) {
    then = at(store, store.now() - (hoursAgo -= 9) * HOUR)
    const [phone, idNo, bankCardNo] = tradespeople[name]
    const bill = addBill(then, {
      tenantId,
      name: `${subject}(${name})`,
      source: 'other',
      sourceId: '',
      roomIds: [],
      customerId: '',
      payer: { payerName: name, payerPhone: phone, payerIdType: CertificateKind.identityCard, payerIdNo: idNo },
      deptId,
      maintainerId: empId,
      empId,
      begin: addDays(today(store), -30),
      end: addDays(today(store), -7),
      due: addDays(today(store), 2),
      lines: [{ ...lineOf(subject, yuan), direction: FeeDirection.pay }],
    })
    const payee = { payeeType: CustomerType.person, name, phone, idNo, bankCardNo, ...accountOf(bankCardNo) }
    const settlings = spreadOver(stateOf(store, bill), bill.id)
    return store.paymentApplications.get(
      applyForPayment(then, sampleEmployee(store, who), { bill, settlings, payee }).id,
    )!
  }

  const online = (application: PaymentApplication, more: Partial<AgentPayOrder> = {}) =>
    addAgentPayment(then, [application], { empId, wallet: payingWallet(store, application), ...more })

  function pay(payment: AgentPayment) {
    const { walletId: payerId, purpose: _purpose, ...entry } = entryFor(store, [payment])
    const { id } = book(then, { ...entry, tenantId, payerId })
    store.agentPayments.change(payment, { batch: { number: id, transactionId: id } })
    transfer(then, payment)
  }

  const inCash = apply('孙桂芳', '保洁费', 360)
  settleApplication(then, inCash, { empId })
  pay(online(apply('赵立新', '维修费', 1280)))
  pay(online(apply('郑永康', '维修费', 640)))
  pay(online(apply('冯秀兰', '保洁费', 520, RIVERSIDE)))
  const doubled = online(apply('赵立新', '维修费', 1280), { isDirect: true })
  cancelAgentPayment(then, doubled, empId, '与已付款项重复')
  playApproval(
    store,
    apply('吴海燕', '佣金', 2600, HEAD_OFFICE, 'bookkeeper').id,
    AuditStatus.rejected,
    '请附上带看确认单',
  )
  online(apply('孙桂芳', '保洁费', 420))
  online(apply('赵立新', '杂费', 185.5))
  online(apply('吴海燕', '佣金', 1500, RIVERSIDE)).invitation = 'open'
  apply('钱国栋', '维修费', 860)
  apply('钱国栋', '杂费', 240)
  apply('吴海燕', '服务费', 300)
}

function seedClaims(store: Store): void {
  const administrator = sampleEmployee(store, 'administrator')
  const { room } = inRoom(store, 'h2')
  let daysAgo = 9

  function claim(
    who: Staff,
    subject: string,
    yuan: number,
    description: string,
    party: BillParty = BillParty.employee,
  ) {
    const by = sampleEmployee(store, who)
    const day = addDays(today(store), -daysAgo--)
    const paymentAccount = by.bankCardNo ?? '6225885710236618'
    return submitClaim(at(store, day + 18 * HOUR), by, {
      number: '',
      party,
      targetId: party === BillParty.house ? room.id : '',
      deptId: by.deptId,
      applicantId: by.empId,
      payee: {
        payerName: by.name,
        payerPhone: staffOf(store, by.empId).phone,
        paymentAccount,
        ...accountOf(paymentAccount),
      },
      lines: [
        { ...lineOf(subject, yuan), id: store.newId(), spentOn: day, begin: day, end: day, description, fileIds: [] },
      ],
      comment: '',
      fileIds: [],
    })
  }

  completeClaim(store, claim('deputy', '杂费', 218, '门店打印纸与硒鼓'), { empId: administrator.empId })
  voidClaim(store, claim('deputy', '停车费', 45, '重复提交'), administrator.empId)
  claim('deputy', '杂费', 680, '客户招待').decision = { how: 'refused', reason: '缺少发票' }
  agreeToClaim(store, claim('deputy', '维修费', 350, '垫付更换角阀', BillParty.house), administrator)
  claim('deputy', '保洁费', 160, '垫付退租保洁', BillParty.house)
  claim('administrator', '停车费', 62, '外出收房停车')
  claim('bookkeeper', '杂费', 96, '寄送发票的快递费')
}

function seedReceipts(store: Store): void {
  const bills = store.bills.by('source', currentContract(store, inRoom(store, 'h2').room.id)!.id)
  const then = at(store, store.now() - 20 * HOUR)
  const bookkeeper = sampleEmployee(store, 'bookkeeper')
  const bill = bills[0]!
  const { payerName: customerName, payerPhone: customerPhone } = payerOf(store, bill)
  const form: ReceiptForm = {
    receiptType: ReceiptType.electronic,
    customerName,
    customerPhone,
    fullAddress: addressOfBill(store, bill),
    isSmsNotify: 0,
    isEmailNotify: 0,
  }
  const [first, last] = [bill.lines[0]!, bill.lines.at(-1)!].map(({ id, money }) => [
    { id, issueMoney: Math.floor(money / 2) },
  ])

  Object.assign(applyForReceipt(then, bookkeeper, form, first!), {
    status: ReceiptStatus.refused,
    reason: '客户名称有误',
  })
  const [wrong, right] = [first!, last!].map(items => {
    const receipt = applyForReceipt(then, bookkeeper, form, items)
    issue(then, receipt, bookkeeper.empId, form, items)
    return receipt
  })
  voidReceipt(then, wrong!, '金额开错，已重开', right!.notice)
  applyForReceipt(then, bookkeeper, form, first!)
}

export function seedPayments(store: Store): void {
  seedApplications(store)
  seedClaims(store)
  seedReceipts(store)
}
