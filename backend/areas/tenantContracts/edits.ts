import { parties } from '@/areas/contracts/rules/parties'
import {
  editContractCommission,
  editContractSigner,
  editPredictTime,
  editSignInfo,
  saveInvoiceInfo,
  updateSignHouseInfo,
} from '@/areas/tenantContracts/api/edits'
import { contactPhone } from '@/areas/tenantContracts/rules/record'
import { formatDate, formatDay } from '@/core/date'
import { formatYuan } from '@/core/money'
import { maskPhone } from '@/core/phone'
import { maskNumber } from '@/core/text'
import { requireAmount, requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { dictionaryEntries } from '../../core/dictionaries'
import { nameOfDepartment } from '../accounts/departments'
import { refuseUnderApproval } from '../approvals/state'
import { handOver } from '../bills/bills'
import { editNoted } from '../contracts/edits'
import { recordChange } from '../contracts/history'
import { staffOf } from '../houses/staff'
import { contactOf, customerOf, isStill } from '../people/customers'
import { findContract } from './actions'
import { checkStaff } from './drafting'
import type { TenantContract } from './model'
import { findCustomer, keepSigner, readSigner } from './tenant'
import { signerIdOf } from './view'

export function contractToEdit(context: Context, id: string | undefined): TenantContract {
  requireRight(context, parties.tenant.rights.edit)
  const contract = findContract(context, id)
  if (contract.ended?.how === 'void') fail('合同已作废，不可编辑')
  return contract
}

/** `signerId` is that of the contract's view. */
export const signedBy = (context: Context, signerId = ''): TenantContract =>
  peopleToEdit(context, context.store.tenantContracts.all().find(one => signerIdOf(one) === signerId)?.id ?? '')

/** Who the contract is with doesn't change under an approver's eyes. */
export function peopleToEdit(context: Context, id: string): TenantContract {
  const contract = contractToEdit(context, id)
  refuseUnderApproval(context.store, id, '合同正在审批中，不可修改人员信息')
  return contract
}

export const contractEditHandlers = [
  answer(editSignInfo, (query, context) => {
    const { store } = context
    const contract = contractToEdit(context, query.id)
    const { details } = contract
    const { deptId, maintainerId, signEmpId, assistEmpId, predictEndTime, transactionChannel } = query
    const signTime = formatDate(query.signTime)
    checkStaff(context, query)
    const nameOf = (empId: string | undefined) => empId && staffOf(store, empId).name
    const wording = () => ({
      所属门店: nameOfDepartment(store, details.deptId),
      维护人: nameOf(details.maintainerId),
      签约人: nameOf(contract.signEmpId),
      协助人: nameOf(details.assistEmpId),
      签约日期: formatDay(details.signTime),
      成交渠道: dictionaryEntries('transactionChannel').find(({ id }) => id === details.transactionChannel)?.name,
    })
    editNoted(context, 'tenant', contract, wording, () => {
      contract.signEmpId = signEmpId
      Object.assign(details, { deptId, maintainerId, assistEmpId, signTime, predictEndTime, transactionChannel })
    })
  }),

  answer(editPredictTime, ({ id, predictBeginTime, predictEndTime }, context) => {
    const { details } = contractToEdit(context, id)
    const days = { predictBeginTime, predictEndTime }
    recordChange(context.store, { contractId: id, empId: context.me.employee.empId }, { ...details }, days)
    Object.assign(details, days)
  }),

  answer(editContractCommission, ({ contractIdList, ...sent }, context) => {
    const settledCommission = sent.settledCommission === '' ? undefined : sent.settledCommission
    if (settledCommission !== undefined) requireAmount(settledCommission, '已结佣金', { min: 0 })
    for (const contract of contractIdList.map(id => contractToEdit(context, id))) {
      const wording = () => {
        const { settledCommission: settled, innerCommission: inner } = contract.commission ?? {}
        return { 已结佣金: settled === undefined ? '' : formatYuan(settled), 内部佣金: inner && `${inner}%` }
      }
      editNoted(context, 'tenant', contract, wording, () => {
        const { innerCommission: inner = contract.commission?.innerCommission } = sent
        contract.commission = { settledCommission, innerCommission: inner === '' ? undefined : inner }
      })
    }
  }),

  answer(updateSignHouseInfo, ({ id, primevalPrice, primevalBasePrice, houseArea, houseInnerArea }, context) => {
    const contract = contractToEdit(context, id)
    requireAmount(primevalPrice, '房源出租价', { min: 0 })
    const wording = () => ({
      签约房源出租价: formatYuan(contract.signedHouse?.primevalPrice),
      签约建筑面积: contract.signedHouse?.houseArea,
      签约套内面积: contract.signedHouse?.houseInnerArea,
    })
    editNoted(context, 'tenant', contract, wording, () => {
      // Whoever may not see the base price sends none.
      const basePrice = primevalBasePrice ?? contract.signedHouse?.primevalBasePrice
      contract.signedHouse = { primevalPrice, primevalBasePrice: basePrice, houseArea, houseInnerArea }
    })
  }),

  answer(saveInvoiceInfo, ({ contractId, ...invoice }, context) => {
    const contract = contractToEdit(context, contractId)
    const { details } = contract
    const wording = () => ({ 开票抬头: details.invoiceInfo.name, 税号: details.invoiceInfo.taxNumber })
    editNoted(context, 'tenant', contract, wording, () => (details.invoiceInfo = invoice))
  }),

  /** Their open bills and their stay follow, also to somebody else. */
  answer(editContractSigner, ({ id, picVideoList, rmPicVideoIdList: _removed, ...form }, context) => {
    const { store } = context
    const contract = signedBy(context, id)
    const { tenantId, modelType, details } = contract
    const customer = customerOf(store, contract)
    const { isSelectTalent, togetherList = [], managerList = [] } = contract.signer
    const contractSignerForm = {
      ...form,
      ...{ isSelectTalent, togetherList, managerList },
      payablePrice: form.payablePrice ?? undefined,
      subsidyPrice: form.subsidyPrice ?? undefined,
      fileIds: picVideoList.map(file => file.id),
      customerType: customer.type,
    }
    const signer = readSigner(store, { ...details, modelType, contractSignerForm }, [contract])
    const isCorrection = isStill(customer, { ...signer, phone: contactPhone(signer) })
    if (isCorrection && (findCustomer(store, tenantId, signer) ?? customer) !== customer)
      fail('已有姓名和电话相同的其他客户')
    const wording = () => {
      const present = customerOf(store, contract)
      return {
        承租人: present.name,
        委托人: present.managerName,
        联系电话: maskPhone(contactOf(present).phone),
        证件号: maskNumber(present.certificateNo, 1),
        紧急联系人: contract.signer.emergencyName,
      }
    }
    editNoted(context, 'tenant', contract, wording, () => {
      const { name, phone, certificateNo, managerName = '', managerPhone = '' } = signer
      if (isCorrection) Object.assign(customer, { name, phone, certificateNo, managerName, managerPhone })
      const kept = keepSigner(store, tenantId, signer)
      contract.signer = kept.signer
      const stays = store.checkIns
        .all()
        .filter(stay => stay.contractId === contract.id && stay.customerId === customer.id)
      for (const record of [...stays, contract]) handOver(store, record, kept.customerId)
    })
  }),
]
