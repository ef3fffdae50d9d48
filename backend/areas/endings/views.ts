/*
 * Builds the answers about a contract that is being ended: the contract as the quit form needs it,
 * and the settlement of a quit, a check-out or a move. Everything rests on the stored requests.
 * toContractToQuit merges the entered one into the contract's own data, while requestOf picks one
 * request and settlementOf shapes it into a bill for both handlers. Each handler finds its record
 * first, then lets in whoever takes part in the approval or requires a right, and only then reads
 * amounts.
 */
import {
  viewSettlement,
  type ContractToQuit,
  type QuitBill,
  type QuitRequest,
  type StoredQuit,
} from '@/areas/endings/api'
import { AuditStatus } from '@/areas/approvals/codes'
import type { QuitPayee } from '@/areas/people/rules/payee'
import { getContractBillSnapshot } from '@/areas/tenantContracts/api/afterQuit'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { signed, sumOf } from '@/areas/bills/rules/amounts'
import { payMethodTag } from '@/areas/fees/rules/payment'
import { toYuan, type Fen } from '@/core/money'
import { requireRight } from '../../checks'
import { answer, type Context } from '../../context'
import type { Store } from '../../store'
import { filesByIds } from '../../core/files'
import { auditStatusOf, takesPart } from '../approvals/state'
import { rights } from '../handover/holders'
import { methodByTag } from '../bills/bills'
import { validFlows } from '../bills/state'
import { askedRequest, billsOfEnding } from './state'
import { contactOf, customerOf } from '../people/customers'
import { phoneFor } from '../people/phones'
import { findContract } from '../tenantContracts/actions'
import type { Leaver } from './model'
import { addressOfLeaver, deptOfLeaver, enteredRequest } from './submission'
import { anyRoom } from '../houses/rooms'
import { deliveryOf } from '../handover/actions'

const phoneKinds = { tenantContract: 'tenant', ownerContract: 'owner', checkIn: 'checkIn' } as const

/**
 * Keeps the ids of the request and adds what they stand for: fileIds become files, and
 * propertyDelivery is looked up as handover.
 */
export const toStoredQuit = (store: Store, request: QuitRequest): StoredQuit => ({
  ...request,
  files: filesByIds(store, request.fileIds ?? []),
  handover: request.propertyDelivery && deliveryOf(store, request.propertyDelivery),
})

/** `account`: where the record says that its money goes. */
export function toContractToQuit(
  { store, me }: Context,
  leaver: Leaver,
  { isAgain = false, ...account }: QuitPayee & { isAgain?: boolean } = {},
): ContractToQuit {
  const { id, kind, roomIds, begin, end, price, deposit, rowId } = leaver
  const customer = customerOf(store, leaver)
  const { name, type: customerType, certificateType, certificateNo, profile = {} } = customer
  // The contract's phone and the request's paymentPhone both go through here, so that phoneFor
  // decides for this viewer and kind of contract what is shown.
  const shown = (phone = '') => phoneFor(me, phoneKinds[kind], phone)
  const phone = shown(contactOf(customer).phone)
  const asked = askedRequest(store, leaver)
  const stored = enteredRequest(store, leaver, isAgain)
  // The order of the spreads matters. The request comes first, so that its id, price or name
  // cannot displace those of the contract. Its propertyDelivery, an id in the store, is replaced
  // by the delivery itself. A leaver without a request still gets an empty breakFileDTOList.
  return {
    breakFileDTOList: [],
    ...(stored && {
      ...toStoredQuit(store, stored),
      breakFileDTOList: filesByIds(store, stored.fileIds ?? []),
      propertyDelivery: stored.propertyDelivery && deliveryOf(store, stored.propertyDelivery),
      paymentPhone: shown(stored.paymentPhone),
    }),
    ...{ id, price, deposit, phone, name, beginTime: begin, endTime: end },
    deptId: deptOfLeaver(store, leaver),
    fullAddress: addressOfLeaver(store, leaver),
    contractNo: store.tenantContracts.get(id)?.number,
    ...(roomIds.length === 1 && { houseId: roomIds[0], housePid: anyRoom(store, roomIds[0])?.home.id }),
    contractSigner: {
      ...{ customerType, name, phone, managerPhone: phone, certificateType, certificateNo },
      ...{ principalIdType: profile.principalIdType, principalIdNo: profile.principalIdNo, ...account },
    },
    contratBreakId: !rowId && asked?.id !== id ? asked?.id : undefined,
  }
}

/** Of the ending that waits for approval, or of the one that holds. */
function requestOf(store: Store, leaver: Pick<Leaver, 'id' | 'kind'>) {
  // True for every status but running. While an approval runs, the entered request is passed over
  // in favour of the one asked for; the stored ending is the last resort.
  const isRefused = auditStatusOf(store, leaver.id) !== AuditStatus.running
  return (
    (isRefused && enteredRequest(store, leaver)) || askedRequest(store, leaver) || store.endings.get(leaver.id)?.request
  )
}

/**
 * Undefined without a request or without its billDetails. The three fields after the spread win
 * over fields of the same name in actualQuitBill.
 */
function settlementOf(store: Store, leaver: Pick<Leaver, 'id' | 'kind'>): QuitBill | undefined {
  const request = requestOf(store, leaver)
  return (
    request?.billDetails && {
      ...request.actualQuitBill,
      predictTime: request.predictTime,
      renterPayMethodType: request.renterPayMethodType,
      quitBillInfoList: request.billDetails,
    }
  )
}

const carryOverMethod = methodByTag(payMethodTag.carryOver)

/**
 * The sum is negated, because money carried on leaves the old contract: parts that add up to
 * -265,000 fen yield 265,000, which viewSettlement shows as 2,650 yuan.
 */
const carriedOn = (store: Store, id: string): Fen =>
  -sumOf(
    billsOfEnding(store, id)
      .flatMap(bill => validFlows(store, bill))
      .filter(({ methodId }) => methodId === carryOverMethod)
      .flatMap(({ parts }) => parts),
    ({ direction, money }) => signed(direction, money),
  )

export const viewHandlers = [
  answer(viewSettlement, ({ id }, context) => {
    const { store, me } = context
    const kind = store.checkIns.get(id) ? 'checkIn' : 'ownerContract'
    const record = store.checkIns.get(id) ?? store.ownerContracts.get(id)
    // Also covers an id found in neither collection, since its missing tenantId cannot equal that
    // of the enterprise.
    if (record?.tenantId !== me.enterprise.tenantId) return undefined
    if (!takesPart(context, id)) requireRight(context, rights[kind])
    const bill = settlementOf(store, { id, kind })
    // A carried sum of zero becomes undefined instead of being shown as 0.
    return bill && { ...bill, totalBreakDeductAmount: toYuan(carriedOn(store, id)) || undefined }
  }),

  answer(getContractBillSnapshot, ({ contractId, contractPid, signType }, context) => {
    const contract = findContract(context, contractId ?? contractPid)
    if (!takesPart(context, contract.id)) requireRight(context, ['mk_contract_renter', 'mk_contract_tenant_ck'])
    const { moves } = context.store
    // With a contractId the move is looked up by that id, unless signType is other; then the
    // result is false and the settlement below is used. Without one, the first move away from
    // contractPid counts.
    const move = contractId ? signType !== SigningKind.other && moves.get(contractId) : moves.by('from', contractPid)[0]
    if (move) return move.snapshot
    const leaver = { id: contract.id, kind: 'tenantContract' } as const
    return {
      actualContractBill: contract.signedBills,
      actualQuitBill: settlementOf(context.store, leaver),
      originalQuitBill: requestOf(context.store, leaver)?.originalQuitBill,
    }
  }),
]
