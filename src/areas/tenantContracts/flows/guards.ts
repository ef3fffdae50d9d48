import {
  checkContractCanBreak,
  checkContractDataPermission,
  checkOwnerContractAllowed,
  checkRenewDeposit,
  preInvoicingCheck,
  type PreInvoicing,
} from '../api/contracts'
import type { ContractOperation } from '../codes'
import { toast } from '@/core/feedback'
import { isOk, okReply } from '@/core/request'
import {
  approvalRefusal,
  breakRefusal,
  lockRefusal,
  ownerRefusal,
  roomChangeRefusal,
  voidRefusal,
  type Claim,
  type ContractStep,
  type GuardedContract,
} from '../rules/contractGuards'
import { frameworkRefusal } from '../rules/operations'
import { confirm, notice } from '@/components/overlay/dialogs'

// The checks that run before any operation on a contract. Each check answers whether to go on; when it doesn't, the user has been told why.

function toastUnlessFree(refusal: string): boolean {
  if (refusal) toast(refusal)
  return !refusal
}

function noticeUnlessFree(refusal: string): boolean {
  if (refusal) void notice(refusal)
  return !refusal
}

export const isUnlocked = (house: { lockedType?: number }, claim: Claim): boolean =>
  toastUnlessFree(lockRefusal(house, claim))

/** Asked of the house as a whole. A question that fails holds nobody up. */
export async function ownersAllowTenants(housePid: string): Promise<boolean> {
  const reply = await checkOwnerContractAllowed({ houseIdList: [housePid] }).catch(() => undefined)
  return noticeUnlessFree(ownerRefusal(isOk(reply) ? reply?.data : undefined))
}

export const mayOperate = async (houseId: string, type: ContractOperation): Promise<boolean> =>
  (await okReply(checkContractDataPermission({ houseId, type }))) !== undefined

/** For a house's own operations: no approval holds the contract, neither a running nor a refused one. */
export const approvalAllows = (contract: GuardedContract, step: ContractStep): boolean =>
  toastUnlessFree(approvalRefusal(contract, step))

/** A record that doesn't say what the company allows leaves it to the back end. */
export const mayVoid = (contract: Parameters<typeof voidRefusal>[0]): boolean =>
  contract.auditingAllowObsolete === undefined || toastUnlessFree(voidRefusal(contract))

export const termsAllowRoomChange = (contract: GuardedContract): boolean => toastUnlessFree(roomChangeRefusal(contract))

export const isOutsideFramework = (contract: { modelType?: number; frameworkId?: string }): boolean =>
  toastUnlessFree(frameworkRefusal(contract))

/** No money that came in still waits to be checked. */
export async function flowsAllow(contractId: string, step: '退租' | '换房'): Promise<boolean> {
  const reply = await okReply(checkContractCanBreak({ id: contractId }))
  return reply !== undefined && noticeUnlessFree(breakRefusal(reply.data, step))
}

const invoicingTypes = { 退租: 1, 换房: 2, 转租: 3 } as const

/** No invoice was issued ahead of its time, or the user may go on all the same and wants to. */
export async function invoicesAllow(
  { contractId, deptId, tenantId }: { contractId: string; deptId: string; tenantId: string },
  step: keyof typeof invoicingTypes,
): Promise<boolean> {
  const reply = await okReply(preInvoicingCheck({ contractId, deptId, tenantId, type: invoicingTypes[step] }))
  if (!reply) return false
  const { isAllowedHandleBusiness, isAllowedRentingOut, isAllowedChangeHouse }: Partial<PreInvoicing> = reply.data ?? {}
  if (isAllowedHandleBusiness) return true
  const mayGoOn = { 退租: isAllowedRentingOut, 换房: isAllowedChangeHouse, 转租: false }[step]
  return confirm({
    icon: 'warning',
    title: '存在预开发票',
    tips: [
      '系统自动检测到此合同存在',
      { red: '预开发票的数据' },
      `，建议您将此部分发票作废/冲红后再操作${step}。\n${step}后此部分账单无法追溯，建议现在处理。`,
    ],
    confirmText: mayGoOn ? `继续${step}` : '',
    cancelText: '我知道了',
  })
}

export async function isDepositPaid(contractId: string): Promise<boolean> {
  const reply = await okReply(checkRenewDeposit({ id: contractId }))
  return (
    reply !== undefined &&
    noticeUnlessFree(reply.data === 1 ? '请先确认该合同的押金已收取，否则无法执行续签操作。' : '')
  )
}
