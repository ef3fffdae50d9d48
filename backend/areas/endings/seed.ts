// A quit in each state, and a contract for each reason why a step is refused.
import { AuditStatus } from '@/areas/approvals/codes'
import { PAID_AT_ONCE, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import type { QuitRequest } from '@/areas/endings/api'
import { Handling, QuitType } from '@/areas/endings/codes'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { followTerm, newSplit } from '@/areas/ownerContracts/rules/split'
import { AccountKind, CertificateKind } from '@/areas/people/codes'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { formatDate } from '@/core/date'
import { addDays, addMonths, at, HOUR, today } from '../../clock'
import type { Store } from '../../store'
import { playApproval, sampleEmployee } from '../approvals/seed'
import { bookByHand } from '../bills/approvals'
import { methodByTag, moveBills, spreadOver, stateOf } from '../bills/bills'
import { requestInvoice } from '../bills/invoices'
import { payBills } from '../bills/seed'
import { signOwnerContract } from '../ownerContracts/actions'
import { carryOutSplits } from '../ownerContracts/payouts'
import { addCustomer, customerOf } from '../people/customers'
import { signTenantContract, type NewTenantContract } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import { carryOut } from './actions'
import { balanceLines } from './lines'
import { ownerLines } from './ownerShare'
import { leaverOf } from './state'
import { askForApproval } from './submission'

/** Rooms that were let anew within the last weeks. The first is run for an owner who shares in its rent. */
export const SHARED_ROOM = 'p1b1u1r103'
const RELET_ROOM = 'p1b1u2r202'

export function seedEndings(store: Store): void {
  const [administrator, agent] = [sampleEmployee(store, 'administrator'), sampleEmployee(store, 'agent')]
  const { tenantId, empId, deptId } = administrator
  const daysAgo = (days: number) => addDays(today(store), -days)
  const term = (days: number, months = 12) => ({
    begin: daysAgo(days),
    end: addDays(addMonths(daysAgo(days), months), -1),
  })
  let count = 0
  const person = (name: string) => addCustomer(store, { tenantId, name, phone: String(13900006200 + ++count) }).id

  function lease(name: string, days: number, more: Partial<NewTenantContract> = {}, unpaid = 0) {
    const contract = signTenantContract(at(store, daysAgo(days)), {
      ...{ tenantId, roomIds: [], customerId: person(name), price: 280_000, periodMonth: 3, signEmpId: empId },
      ...term(days),
      ...more,
      details: { deptId, fullAddress: `望江公寓5幢${count}02室`, ...more.details },
    })
    payBills(store, contract.id, sampleEmployee(store, 'chiefAccountant').empId, unpaid)
    return contract
  }

  function requestOf(contract: TenantContract, days: number): QuitRequest {
    const leaver = leaverOf(store, 'tenantContract', contract.id)
    const { name, phone } = customerOf(store, contract)
    const quiteDate = formatDate(daysAgo(days))
    const billDetails = balanceLines(store, leaver, daysAgo(days))
    const ownerBillDetails = ownerLines(store, leaver, quiteDate, billDetails)
    return {
      ...{ id: contract.id, terminateType: QuitType.normal, quiteDate, predictTime: quiteDate, billDetails },
      ...{ paymentName: name, paymentPhone: phone, paymentIdType: CertificateKind.identityCard },
      ...{ paymentType: AccountKind.alipay, bankAccountType: 1, paymentNo: phone },
      renterPayMethodType: Handling.bill,
      ...(ownerBillDetails.length > 0 && { ownerBillDetails, ownerPayMethodType: Handling.bill }),
    }
  }

  function quit(contract: TenantContract, days: number, more: Partial<QuitRequest> = {}) {
    const leaver = leaverOf(store, 'tenantContract', contract.id)
    carryOut(at(store, daysAgo(days)), administrator, leaver, { ...requestOf(contract, days), ...more })
  }

  /** Left before the room's present tenant came. */
  function formerTenantOf(roomId: string, name: string) {
    const contract = lease(name, 110, { periodMonth: 6, details: { fullAddress: '' } })
    store.tenantContracts.change(contract, { roomIds: [roomId] })
    moveBills(store, contract.id, [roomId])
    carryOutSplits(store)
    quit(contract, 45)
  }

  quit(lease('凌若溪', 130), 3, { isSendConfirm: 1 })
  quit(lease('贺云帆', 140), 5, { isSettlement: 0, billDetails: undefined, renterPayMethodType: undefined })
  quit(lease('温子衿', 150), 8, {
    renterPayMethodType: Handling.offline,
    renterPayInfo: { paymentMethod: methodByTag('CRASH') },
  })
  formerTenantOf(RELET_ROOM, '裴书言')

  const split = newSplit()
  const shared = signOwnerContract(at(store, daysAgo(400)), {
    ...{ tenantId, homeIds: [SHARED_ROOM], customerId: person('俞慧芬'), signEmpId: empId, ...term(400, 36) },
    ...{ mode: OwnerMode.sharedRent, price: 0, deposit: 0, depositMonth: AMOUNT_OF_ITS_OWN, periodMonth: PAID_AT_ONCE },
    details: { deptId, predictRent: 280_000, ownerContractAllocationConfig: split },
    plan: { billInfos: [] },
  })
  followTerm(split, { beginTime: formatDate(shared.begin), endTime: formatDate(shared.end) })
  split.allocationDetailList[0]!.isWholeAllocation = 1
  split.allocationDetailList[0]!.costAllocationList[0]!.value = 8000
  formerTenantOf(SHARED_ROOM, '卓雨桐')

  const yesterday = at(store, store.now() - 24 * HOUR)
  const refused = lease('柯以南', 160, { signEmpId: agent.empId, details: { maintainerId: agent.empId } })
  askForApproval(yesterday, agent, leaverOf(store, 'tenantContract', refused.id), requestOf(refused, 1))
  playApproval(store, refused.id, AuditStatus.rejected, '保洁费漏收，请补上后重新提交')

  lease('黎初晴', 12, {}, 1)
  lease('谈向北', 410)
  const framework = store.tenantContracts.all().find(({ modelType }) => modelType === ContractModel.framework)!
  lease('苏映雪', 30, { details: { frameworkId: framework.id } })

  const invoiced = lease('闻人越', 70)
  const nextBill = ({ id }: TenantContract) =>
    store.bills.by('source', id).find(bill => stateOf(store, bill).outstanding > 0)!
  playApproval(store, requestInvoice(yesterday, agent, nextBill(invoiced), '单位要求先票后款').id, AuditStatus.passed)

  const bill = nextBill(lease('尹知秋', 80))
  bookByHand(yesterday, agent, spreadOver(stateOf(store, bill), bill.id), { methodId: methodByTag('CRASH') })
}
