import { ApplyStatus } from '@/areas/afterRent/codes'
import { viewSettlement, type QuitBill, type QuitRequest, type QuitView, type StoredQuit } from '@/areas/endings/api'
import { CertificateKind } from '@/areas/people/codes'
import type { QuitPayee } from '@/areas/people/rules/payee'
import { getContractBillSnapshot } from '@/areas/tenantContracts/api/afterQuit'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { requireRight } from '../../checks'
import { answer, type Context } from '../../context'
import type { Store } from '../../store'
import { filesByIds } from '../../core/files'
import { takesPart } from '../approvals/state'
import { rights } from '../handover/holders'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { findContract } from '../tenantContracts/actions'
import type { Leaver } from './model'
import { addressOfLeaver, askedRequest, deptOfLeaver, latestRequest } from './submission'
import { anyRoom } from '../houses/rooms'
import { deliveryOf } from '../handover/actions'
import { prepaidMetersOf } from './meters'

const phoneKinds = { tenantContract: 'tenant', ownerContract: 'owner', checkIn: 'checkIn' } as const

export const toStoredQuit = (store: Store, request: QuitRequest): StoredQuit => ({
  ...request,
  files: filesByIds(store, request.fileIds ?? []),
  handover: request.propertyDelivery && deliveryOf(store, request.propertyDelivery),
})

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
    offlineMeters: prepaidMetersOf(store, leaver).flatMap(({ isOnline, name }) => (isOnline ? [] : name)),
    hasHandover: roomIds.length === 1,
    payee: { paymentName: customer.name, paymentPhone: phone, ...certificate, ...own },
    stored: stored && { ...toStoredQuit(store, stored), paymentPhone: shown(stored.paymentPhone) },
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

export const viewHandlers = [
  answer(viewSettlement, ({ id }, context) => {
    const { store, me } = context
    const kind = store.checkIns.get(id) ? 'checkIn' : store.ownerContracts.get(id) ? 'ownerContract' : 'tenantContract'
    const record = store.checkIns.get(id) ?? store.ownerContracts.get(id) ?? store.tenantContracts.get(id)
    if (record?.tenantId !== me.enterprise.tenantId) return undefined
    if (!takesPart(context, id)) requireRight(context, rights[kind])
    return quitBillOf(askedRequest(store, { id, kind }) ?? store.endings.get(id)?.request)
  }),

  answer(getContractBillSnapshot, ({ contractId, contractPid, signType }, context) => {
    const contract = findContract(context, contractId ?? contractPid)
    if (!takesPart(context, contract.id)) requireRight(context, ['mk_contract_renter', 'mk_contract_tenant_ck'])
    const { moves } = context.store
    const move = contractId ? signType !== SigningKind.other && moves.get(contractId) : moves.by('from', contractPid)[0]
    if (move) return move.snapshot
    return {
      actualContractBill: contract.signedBills,
      actualQuitBill: quitBillOf(context.store.endings.get(contract.id)?.request),
    }
  }),
]
