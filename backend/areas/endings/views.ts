import { ApplyStatus } from '@/areas/afterRent/codes'
import { viewSettlement, type QuitBill, type QuitRequest, type QuitView } from '@/areas/endings/api'
import { CertificateKind } from '@/areas/people/codes'
import type { QuitPayee } from '@/areas/people/rules/payee'
import { getContractBillSnapshot, type SnapshotBill } from '@/areas/tenantContracts/api/afterQuit'
import { formatDate } from '@/core/date'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { requireRight } from '../../checks'
import { answer, type Context } from '../../context'
import { filesByIds } from '../../core/files'
import type { Store } from '../../store'
import { takesPart } from '../approvals/state'
import { validFlows } from '../bills/state'
import { rights } from '../handover/holders'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { findContract } from '../tenantContracts/actions'
import type { TenantContract } from '../tenantContracts/model'
import type { Leaver } from './model'
import { addressOfLeaver, deptOfLeaver, latestRequest } from './submission'
import { anyRoom } from '../houses/rooms'

const phoneKinds = { tenantContract: 'tenant', ownerContract: 'owner', checkIn: 'checkIn' } as const

/** `account`: where the record says that its money goes. */
export function toQuitView({ store, me }: Context, leaver: Leaver, account: QuitPayee = {}): QuitView {
  const { id, kind, roomIds, begin, end, price, deposit } = leaver
  const customer = customerOf(store, leaver)
  const shown = (phone = '') => phoneFor(me, phoneKinds[kind], phone)
  const phone = shown(contactOf(customer).phone)
  const kinds: unknown[] = [CertificateKind.identityCard, CertificateKind.creditCode]
  const certificate = kinds.includes(customer.certificateType)
    ? { paymentIdType: customer.certificateType, paymentIdNo: customer.certificateNo }
    : {}
  const own = Object.fromEntries(Object.entries(account).filter(([, value]) => value))
  const stored = latestRequest(store, leaver)
  return {
    ...{ id, price, deposit, phone, name: customer.name, beginTime: begin, endTime: end },
    deptId: deptOfLeaver(store, leaver),
    fullAddress: addressOfLeaver(store, leaver),
    ...(roomIds.length === 1 && { houseId: roomIds[0], housePid: anyRoom(store, roomIds[0])?.home.id }),
    hasHandover: roomIds.length === 1,
    payee: { paymentName: customer.name, paymentPhone: phone, ...certificate, ...own },
    stored: stored && {
      ...stored,
      paymentPhone: shown(stored.paymentPhone),
      files: filesByIds(store, stored.fileIds ?? []),
    },
    applications: roomIds
      .flatMap(roomId => store.applications.by('room', roomId))
      .filter(one => one.kind === 'quit' && [one.contractId, one.checkInId].includes(id))
      .filter(({ status, isCarriedOut }) => status === ApplyStatus.passed && !isCarriedOut)
      .map(one => ({ id: one.id, quitTime: one.time!, payee: one.payee })),
  }
}

const quitBillOf = (request: QuitRequest | undefined): QuitBill | undefined =>
  request?.billDetails && {
    ...request.actualQuitBill,
    predictTime: request.predictTime,
    renterPayMethodType: request.renterPayMethodType,
    quitBillInfoList: request.billDetails,
  }

/** The bills that the terms made; what was booked on one in the moment that it was made was settled at the signing. */
function signedBills(store: Store, { plannedBillIds }: TenantContract) {
  const planned = plannedBillIds.flatMap(id => store.bills.get(id) ?? [])
  const flows = planned.map(bill => validFlows(store, bill).find(flow => flow.createTime - bill.createTime < 1000))
  const bills = planned.map(({ name, begin, end, due, lines }, index): SnapshotBill => {
    const days = { beginDate: formatDate(begin), endDate: formatDate(end) }
    const totalAmount = sumOf(lines, line => signed(line.direction, line.money))
    return {
      ...{ ...days, totalAmount, num: index + 1, anotherName: name, billDate: formatDate(due) },
      feeDirection: totalAmount < 0 ? 2 : 1,
      isDealWith: flows[index] ? 1 : 0,
      couponInfo: { deductionAmount: sumOf(lines, line => line.coupon) },
      billDetails: lines.map(line => ({
        ...{ ...days, payDate: formatDate(due) },
        ...{ feeSubjectName: line.subjectName, feeDirection: line.direction, amount: line.money },
        occurredMoney: flows[index]?.parts.find(({ lineId }) => lineId === line.id)?.money,
      })),
    }
  })
  return {
    addBillInfoList: bills.length ? [{ name: '合同账单', bills }] : [],
    paymentMethod: flows.find(Boolean)?.methodId,
  }
}

export const viewHandlers = [
  answer(viewSettlement, ({ id }, context) => {
    const { store, me } = context
    const kind = store.checkIns.get(id) ? 'checkIn' : store.ownerContracts.get(id) ? 'ownerContract' : 'tenantContract'
    const record = store.checkIns.get(id) ?? store.ownerContracts.get(id) ?? store.tenantContracts.get(id)
    if (record?.tenantId !== me.enterprise.tenantId) return undefined
    if (!takesPart(context, id)) requireRight(context, rights[kind])
    return quitBillOf(latestRequest(store, { id, kind }))
  }),

  answer(getContractBillSnapshot, ({ contractId, contractPid }, context) => {
    requireRight(context, ['mk_contract_renter', 'mk_contract_tenant_ck'])
    const contract = findContract(context, contractId ?? contractPid)
    return {
      actualContractBill: signedBills(context.store, contract),
      actualQuitBill: quitBillOf(context.store.endings.get(contract.id)?.request),
    }
  }),
]
