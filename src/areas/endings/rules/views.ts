import type { CheckInRecord } from '@/areas/checkIns/api'
import { stayFiles } from '@/areas/checkIns/codes'
import { contactOf, filesOf, occupantOf, rentText } from '@/areas/checkIns/rules/record'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import type { OwnerView } from '@/areas/ownerContracts/api/record'
import { payeeLayouts, payeePatch, readPayee, type QuitPayee } from '@/areas/people/rules/payee'
import { ContractModel } from '@/areas/tenantContracts/codes'
import { formatDate } from '@/core/date'
import { formatRent, formatYuan } from '@/core/money'
import type { ContractToQuit, EndingRecord, OwnerQuit, QuitHandling, QuitSigner, StoredQuit } from '../api'
import { QuitType } from '../codes'
import { payeeIn } from './checkOut'

/** Whatever is being ended, as its form shows it. */
export interface QuitView extends EndingRecord {
  /** It is about one house, which is handed over with the quit. */
  hasHandover: boolean
  /** Where it isn't simply `price` a month. */
  rent?: string
  renterCount?: number
  /** It is about one room of a contract over several. */
  isRoom?: boolean
  payee: QuitPayee
  /** Whom a quit of this contract has named before. */
  ownPayee?: QuitPayee
  /** What was noted of such a quit. */
  remark?: Pick<StoredQuit, 'quiteComment' | 'files'> & QuitHandling
  /** Of an owner's contract: what the owner was last asked to sign at its end. */
  breakTemplateId?: string
  /** The quit that stands, waits or was refused last. */
  stored?: StoredQuit
}

/** Framework contracts and shared incomes have no rent of their own, and one room of several may tell no deposit. */
export const rentAndDeposit = ({ rent, price, deposit }: Pick<QuitView, 'rent' | 'price' | 'deposit'>): string =>
  [rent ?? (price && formatRent(price)), deposit !== undefined && formatYuan(deposit)]
    .map(text => text || '-')
    .join(' / ')

/** What is known of the payee in a record that has more. */
const filledPayee = (record: QuitPayee): QuitPayee =>
  Object.fromEntries(Object.entries(payeeIn(record)).filter(([, value]) => value))

export const namesPayee = ({ paymentName, paymentNo }: QuitPayee): boolean => Boolean(paymentName || paymentNo)

/** Only these two kinds of certificate can prove who gets money. */
const provenBy = (paymentIdType: number | undefined, paymentIdNo: string | undefined): QuitPayee =>
  paymentIdType === CertificateKind.identityCard || paymentIdType === CertificateKind.creditCode
    ? { paymentIdType, paymentIdNo }
    : {}

function payeeOfSigner(signer: QuitSigner): QuitPayee {
  const { paymentType, bankAccountType, paymentNo, bank, subBank } = signer
  const isCompany = signer.customerType === CustomerType.enterprise
  return {
    ...{ paymentName: signer.name, paymentType, bankAccountType, paymentNo, bank, subBank },
    paymentPhone: isCompany ? signer.managerPhone : signer.phone,
    ...(isCompany
      ? provenBy(signer.principalIdType, signer.principalIdNo)
      : provenBy(signer.certificateType, signer.certificateNo)),
  }
}

/** Whom the contract is with, and the number to call. The record of one room leaves both to its signer. */
function partyOf(record: ContractToQuit) {
  const { paymentName = '', paymentPhone } = payeeOfSigner(record.contractSigner ?? record)
  return { name: record.name || paymentName, phone: paymentPhone || record.phone }
}

/** The view of a refused room change holds the tenant's account without saying whose it is. */
export function withPayeeNamed(record: ContractToQuit): ContractToQuit {
  const { name, phone } = partyOf(record)
  const { paymentNo, paymentName, paymentPhone } = record
  return paymentNo ? { ...record, paymentName: paymentName || name, paymentPhone: paymentPhone || phone } : record
}

/** `isRoom`: one room of a contract over several. */
export function quitOfContract(record: ContractToQuit, isRoom = false): QuitView {
  const {
    terminateType,
    quiteDate,
    breakFileDTOList: files,
    propertyDelivery: handover,
    contractSigner,
    ...same
  } = record
  const { modelType = ContractModel.oneHouse, houseId } = record
  return {
    ...same,
    ...partyOf(record),
    ...{ isRoom, contratBreakId: isRoom ? undefined : record.contratBreakId },
    hasHandover: isRoom || (modelType === ContractModel.oneHouse && Boolean(houseId)),
    payee: filledPayee(contractSigner ? payeeOfSigner(contractSigner) : record),
    ownPayee: namesPayee(record) ? filledPayee(record) : undefined,
    remark: { ...record, quiteComment: record.quiteComment ?? '', files },
    stored: terminateType && quiteDate ? { ...same, terminateType, quiteDate, files, handover } : undefined,
  }
}

export function quitOfOwner(
  { ownerContractViewDTO: contract, contractSigner }: OwnerView,
  quit: OwnerQuit | undefined,
  renterCount: number,
): QuitView {
  const { id, deptId, houseId, housePid, fullAddress, contractNo, beginTime, endTime, price, deposit } = contract
  const payee = payeePatch(readPayee(contractSigner, payeeLayouts.owner), payeeLayouts.quit)
  const { terminateType, quiteDate, propertyDelivery: handover, ...own } = quit ?? {}
  // Whom a quit that stands has named, and its template, come with the contract.
  const same = { ...own, ...filledPayee(contract), ...filledPayee(own) }
  return {
    ...{ id, deptId, houseId, housePid, fullAddress, contractNo, beginTime, endTime, price, deposit, renterCount },
    name: contractSigner.name || (contractSigner.managerName ?? ''),
    phone: contractSigner.phone || (contractSigner.managerPhone ?? ''),
    hasHandover: Boolean(houseId),
    breakTemplateId: contract.breakTemplateId,
    payee: filledPayee(payee),
    stored: terminateType && quiteDate ? { ...same, id, terminateType, quiteDate, files: [], handover } : undefined,
  }
}

export function quitOfStay(record: CheckInRecord): QuitView {
  const { id, deptId, houseId, housePid, fullAddress, beginTime, endTime, price, deposit } = record
  const { paymentType, bankAccountType, paymentNo, bank, subBank, idType, idNo } = occupantOf(record)
  const { name, phone } = contactOf(record)
  const { actualEndTime, quiteReason, quitComment: quiteComment, quiteTemplateId: templateId } = record
  // A check-out that came from an application may not say which kind it was.
  const terminateType = record.terminateType ?? (actualEndTime && QuitType.normal)
  return {
    ...{ id, deptId, houseId, housePid, fullAddress, name, phone, beginTime, endTime, price, deposit },
    rent: rentText({ ...record, followRentPrice: 0 }),
    hasHandover: true,
    payee: filledPayee({
      ...{ paymentName: name, paymentPhone: phone, paymentType, bankAccountType, paymentNo, bank, subBank },
      ...provenBy(idType, idNo),
    }),
    stored: terminateType
      ? {
          ...{ id, terminateType, quiteDate: formatDate(actualEndTime), quiteReason, quiteComment, templateId },
          files: filesOf(record, stayFiles.checkOut),
          isSendConfirm: record.quiteIsSyncTenant === 0 ? 0 : 1,
        }
      : undefined,
  }
}
