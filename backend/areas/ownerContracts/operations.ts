/*
 * Handles voiding, deleting and editing owner contracts. Each request loads its contract behind a
 * rights check and passes the refusals that apply before anything is written. Voiding and deleting
 * also consult the rule that draws the buttons, so server and menu agree on what is possible. The
 * edits go through editNoted, which receives a wording function and the change itself.
 */
import * as api from '@/areas/ownerContracts/api/operations'
import type { OwnerSigner } from '@/areas/ownerContracts/api/record'
import { mayEditUnsignedOwner } from '@/areas/ownerContracts/rules/decisions'
import { OwnerMode } from '@/areas/ownerContracts/codes'
import { getOwnerContractPermissions, type OwnerContractOperation } from '@/areas/ownerContracts/rules/menu'
import { delayForEnterprise } from '@/areas/ownerContracts/rules/split'
import { formatDate } from '@/core/date'
import { maskPhone } from '@/core/phone'
import { requireRight } from '../../checks'
import { today } from '../../clock'
import { answer, fail, type Context } from '../../context'
import { decided } from '../../core/companySettings'
import { nameOfDepartment } from '../accounts/departments'
import { refuseUnderApproval } from '../approvals/state'
import { handOver } from '../bills/bills'
import { isPaying } from '../bills/state'
import { reopenLead } from '../clues/actions'
import { editNoted } from '../contracts/edits'
import { staffOf } from '../houses/staff'
import { checkStaff } from '../tenantContracts/drafting'
import { endOwnerContract } from './actions'
import { findOwnerContract } from './state'
import type { OwnerContract } from './model'
import { admitOwner, keepOwner, ownerOf } from './owner'
import { toRecord } from './view'

/** Refuses what the rule that draws the contract's buttons doesn't offer. */
function requireOffered(context: Context, contract: OwnerContract, operation: OwnerContractOperation): void {
  // The rule works on the record form of a contract, hence toRecord. The employee's marks and
  // today's date count too, so an operation offered yesterday may be refused today.
  const offered = getOwnerContractPermissions(toRecord(context, contract), context.me.marks, today(context.store))
  if (!offered.some(({ type }) => type === operation)) fail('合同状态已变化，不可进行此操作')
}

/**
 * Shared by the voidable check and the voiding itself, so the conditions are tested again at the
 * moment of voiding. The specific refusals come before requireOffered, whose message is general
 * and would otherwise hide the real reason.
 */
function contractToVoid(context: Context, id: string): OwnerContract {
  const { store } = context
  requireRight(context, 'mk_contract_owner_zf')
  const contract = findOwnerContract(context, id)
  if (contract.ended?.how === 'void') fail('合同已作废')
  if (contract.renewedBy) fail('合同已续签，请先作废续签合同')
  refuseUnderApproval(store, id, '合同正在审批中，不可作废')
  if (isPaying(store, { id })) fail('合同有付款中的账单，请先处理后再作废')
  requireOffered(context, contract, 'voided')
  return contract
}

function contractToEdit(context: Context, id: string): OwnerContract {
  requireRight(context, ['mk_contract_owner_bg', 'mk_contract_owner_tjht'])
  const contract = findOwnerContract(context, id)
  // Only a voided contract is closed to edits here; one that ended by quit or breach still passes.
  return contract.ended?.how === 'void' ? fail('合同已作废') : contract
}

/** The notes are read by more people than may see whole numbers. */
const ownerWording = (owner: OwnerSigner) => ({
  业主: owner.name,
  业主电话: maskPhone(owner.phone),
  委托人: owner.managerName,
  收款人: owner.payeeName,
  收款账号: owner.payeePaymentNo && `尾号${owner.payeePaymentNo.slice(-4)}`,
})

export const ownerOperationHandlers = [
  answer(api.checkOwnerContractVoidable, ({ id }, context) => void contractToVoid(context, id)),
  answer(api.voidOwnerContract, ({ id, invalidReason }, context) => {
    const contract = contractToVoid(context, id)
    // The reason is optional and trimmed; without one, undefined is passed on.
    endOwnerContract(context.store, contract, 'void', invalidReason?.trim())
    reopenLead(context.store, contract, context.me.employee.empId)
  }),
  /** Bills for which money has moved stay in the books. */
  answer(api.deleteOwnerContract, ({ id }, context) => {
    const { store } = context
    requireRight(context, 'mk_contract_owner_sc')
    const contract = findOwnerContract(context, id)
    requireOffered(context, contract, 'delete')
    // Only bills closed as void are removed, and this happens before their contract goes. The
    // filter makes a new array, so removing bills doesn't disturb the loop.
    for (const bill of store.bills.by('source', id).filter(({ closed }) => closed === 'void')) store.bills.remove(bill)
    store.ownerContracts.remove(contract)
  }),
  answer(api.editOwnerSigning, ({ id, deptId, maintainerId, signEmpId, signTime }, context) => {
    const contract = contractToEdit(context, id)
    checkStaff(context, { deptId, maintainerId, signEmpId })
    const { store } = context
    const { details } = contract
    // A function rather than a finished object: each call reads the contract as it stands then, so
    // calls before and after the change give different texts.
    const wording = () => ({
      所属门店: nameOfDepartment(store, details.deptId),
      维护人: staffOf(store, details.maintainerId).name,
      签约人: staffOf(store, contract.signEmpId).name,
      签约时间: details.signTime,
    })
    editNoted(context, 'owner', contract, wording, () => {
      // The signing employee sits on the contract itself, the other three values in its details.
      // Those details are the contract's own object, so assigning into them changes the contract.
      contract.signEmpId = signEmpId
      Object.assign(details, { deptId, maintainerId, signTime: formatDate(signTime) })
    })
  }),
  answer(api.editOwnerSigner, ({ contractId, isProxy, picVideoList, rmPicVideoIdList: _removed, ...sent }, context) => {
    const { store } = context
    requireRight(context, 'mk_contract_owner_ckgrxx')
    const contract = contractToEdit(context, contractId)
    const { details } = contract
    // A signed contract skips the company setting; an unsigned one needs it to allow the edit for
    // the contract's department.
    if (!contract.isSigned && !decided(store, mayEditUnsignedOwner, details.deptId))
      fail('待签字的合同不允许修改业主信息')
    // Masked numbers are resolved against the contract's present owner, so this must precede the
    // change. A wrong number or certificate problem fails here, with nothing written yet.
    const owner = admitOwner(store, { ...sent, fileIds: picVideoList.map(({ id }) => id) }, contract)
    editNoted(
      context,
      'owner',
      contract,
      () => ownerWording(ownerOf(store, contract)),
      () => {
        // The customer's record comes first because handOver needs the id it yields. The signer is
        // replaced as a whole, without the manager's name and phone, which ownerOf reads back from
        // the customer.
        const { customerId, signer } = keepOwner(store, contract.tenantId, owner)
        handOver(store, contract, customerId)
        contract.signer = signer
        details.isProxy = isProxy
      },
    )
    // Concerns shared-rent contracts alone, which are taken to carry an allocation config; the new
    // owner's customer type is what counts.
    if (contract.mode === OwnerMode.sharedRent)
      delayForEnterprise(details.ownerContractAllocationConfig!, owner.customerType)
  }),
]
