import { computed } from 'vue'
import { AuditScene } from '@/areas/approvals/codes'
import { beginResubmission, performHere } from '@/areas/approvals/flows/perform'
import { openResubmission } from '@/areas/approvals/flows/resubmission'
import { resubmitRouteByScene } from '@/areas/approvals/flows/resubmitPlaces'
import { menuActions, onceApproved, useApproval } from '@/areas/approvals/flows/useApproval'
import { isFree, isRefused, type ApprovalOperation } from '@/areas/approvals/rules/audit'
import { addBillFor } from '@/areas/bills/flows/openers'
import { addAgreement } from '@/areas/contracts/flows/agreements'
import { getOwnerContractPreviewUrl, inviteToSignOwnerContract } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import type { ContractDocument } from '@/areas/signing/flows/documents'
import { inviteToSign } from '@/areas/signing/flows/inviteToSign'
import { ContractMedium } from '@/areas/tenantContracts/codes'
import type { RecordState } from '@/components/frame/useRecord'
import { ask, confirm, notice } from '@/components/overlay/dialogs'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark, session } from '@/core/session'
import {
  checkOwnerContractVoidable,
  deleteOwnerContract,
  inviteOwnerConfirm,
  voidOwnerContract,
} from '../api/operations'
import { listOwnerContractHouses } from '../api/record'
import { switchAllocation } from '../api/split'
import {
  detailOperations,
  getOwnerContractPermissions,
  type DetailOperation,
  type OwnerContractOperation,
} from '../rules/menu'
import { ownerLabel } from '../rules/record'
import { editQuit, inviteToQuit, restoreQuit } from './afterQuit'
import type { OwnerContract } from './record'
import { beginBillReset, beginReset } from './reset'

// All that can be done with an owner contract, for its detail and for the menu of its house alike.

export const documentOf = ({
  id,
  deptId,
  contractMedium,
  econtractId,
  templateId,
}: OwnerContract): ContractDocument => ({
  contractId: id,
  preview: getOwnerContractPreviewUrl,
  deptId,
  type: TemplateType.ownerContract,
  isPaper: contractMedium === ContractMedium.paper,
  econtractId,
  templateId: contractMedium === ContractMedium.electronic ? templateId : undefined,
  mark: 'mk_contract_owner_yldy',
})

/** removed: it is void or deleted, and its screen has nothing more to offer · billed: it has further bills. */
export type Outcome = 'removed' | 'billed' | undefined

async function declareVoid({ id, owner }: OwnerContract): Promise<Outcome> {
  if (!(await okReply(checkOwnerContractVoidable({ id })))) return undefined
  const reason = await ask({
    icon: 'warning',
    title: '确定要作废该业主合同吗？',
    tips: `${ownerLabel(owner)}，作废后请核对未付的账单`,
    danger: '确认作废',
    recordId: id,
    input: { type: 'textarea', placeholder: '请输入作废原因', required: '请输入作废原因' },
    submit: async invalidReason => !!(await okReply(voidOwnerContract({ id, invalidReason }))),
  })
  if (reason === undefined) return undefined
  toast('作废成功')
  emitEvent('refreshOwnerContractList')
  return 'removed'
}

async function remove({ id, owner }: OwnerContract): Promise<Outcome> {
  const submit = async () => !!(await okReply(deleteOwnerContract({ id })))
  if (
    !(await confirm({
      title: `确定删除「${ownerLabel(owner)}」的合同吗？`,
      tips: '删除后将不可恢复',
      danger: '删除',
      submit,
    }))
  )
    return undefined
  toast('已删除', 1000)
  emitEvent('refreshOwnerContractList')
  return 'removed'
}

async function addBill({
  id,
  owner,
  houseId,
  fullAddress,
  beginTime,
  endTime,
  deptId,
  deptName,
}: OwnerContract): Promise<Outcome> {
  if (!hasMark('mk_finance_bill_cyzk')) return void (await notice('您暂无添加业主账单的权限，请联系管理员'))
  const party = { name: owner.name, phone: owner.phone || (owner.managerPhone ?? '') }
  return (await addBillFor('ownerContract', {
    id,
    ...party,
    houseId,
    fullAddress,
    beginTime,
    endTime,
    deptId,
    deptName,
  }))
    ? 'billed'
    : undefined
}

async function inviteToConfirm({ id, owner }: OwnerContract): Promise<void> {
  const submit = async () => !!(await okReply(inviteOwnerConfirm({ id })))
  const question = {
    title: `确定邀请「${ownerLabel(owner)}」确认合同吗？`,
    tips: '发送短信后，业主可在手机端直接确认合同信息',
    confirmText: '发送',
    submit,
  }
  if (await confirm(question)) toast('已发送', 1000)
}

export async function switchSplit({ id, isOpenAllocation: isOn }: OwnerContract): Promise<void> {
  const submit = async () =>
    !!(await okReply(switchAllocation({ contractId: id, isOpenAllocation: isOn === 1 ? 0 : 1 })))
  const tips = isOn ? '关闭后，租客的付款不再分给业主' : '开启后，租客的付款将按分账规则分给业主'
  if (await confirm({ title: `确定${isOn ? '关闭' : '开启'}分账吗？`, tips, submit })) toast('操作成功', 1000)
}

const openTab =
  (tabSign: 'bill' | 'owner' | 'property') =>
  ({ id }: OwnerContract) =>
    open('pages/ownerContract/detail', { id, tabSign })

type OwnOperation = Exclude<OwnerContractOperation | DetailOperation, ApprovalOperation>

const actions: Record<OwnOperation, (contract: OwnerContract) => Promise<unknown>> = {
  associated: ({ id, fullAddress }) => open('pages/ownerContract/associated', { id, fullAddress }),
  change: ({ id }) => open('pages/ownerContract/contractAmendment', { contractId: id, type: 1 }),
  invited: inviteToConfirm,
  signature: contract =>
    inviteToSign({
      ...documentOf(contract),
      invite: inviteToSignOwnerContract,
      isSendEcontract: contract.isSendEcontract,
      templateId: contract.templateId,
      isReady: true,
      party: '业主',
    }),
  async renew({ id }) {
    const renewal = await open('pages/ownerContract/addOwnerContract', { id, addType: 'addType', houseAdd: 'houseAdd' })
    if (renewal) await open('pages/ownerContract/detail', { id: renewal })
  },
  retreat(contract) {
    const { id, houseScopeType, auditInstanceId, auditBizScene } = contract
    const refused = isRefused(contract) && auditBizScene === AuditScene.ownerQuit ? auditInstanceId : undefined
    const type = isFree(contract) ? undefined : 'type'
    return openResubmission(refused, () => open('pages/ownerContract/cancelRent', { id, houseScopeType, type }))
  },
  voided: declareVoid,
  // Offered on running contracts alone: a quit among their approvals was taken back.
  reset: contract => beginReset('owner', contract),
  resetBills: async contract => ((await beginBillReset('owner', contract)) ? 'billed' : undefined),
  retreatUpdate: editQuit,
  delete: remove,
  addAgreement: contract =>
    addAgreement('owner', contract, async () => {
      const { data, ...reply } = await listOwnerContractHouses({ id: contract.id })
      // Where the list doesn't tell what its houses are, the contract does.
      return { ...reply, data: data?.map(house => ({ ...house, houseType: house.houseType ?? contract.houseType })) }
    }),
  retreatInvited: contract => inviteToQuit(contract, 'confirm'),
  retreatSignature: contract => inviteToQuit(contract, 'sign'),
  returnLease: restoreQuit,
  billInfo: openTab('bill'),
  userInfo: openTab('owner'),
  property: openTab('property'),
  resubmit({ id, auditInstanceId = '', auditBizScene, houseScopeType }) {
    // Whatever else was refused is the contract itself.
    const bizScene = auditBizScene === AuditScene.ownerQuit ? auditBizScene : AuditScene.ownerContract
    return beginResubmission(
      auditInstanceId,
      resubmitRouteByScene({ bizId: id, contractId: id, bizScene, houseScopeType }),
    )
  },
  addBill,
  switchSplit,
}

const isOwn = (type: string): type is OwnOperation => type in actions

export function ownerOperations(contract: OwnerContract | undefined, host: 'detail' | 'menu') {
  if (!contract || contract.isDelete) return []
  const state = { ...contract, ownerContractMode: contract.contractMode, ownerEndTime: contract.endTime }
  return (host === 'detail' ? detailOperations : getOwnerContractPermissions)(state, session.marks.value)
}

/** For a menu, which doesn't show the contract itself. */
export function operateOnOwnerContract(
  type: OwnerContractOperation | DetailOperation,
  contract: OwnerContract,
): Promise<unknown> {
  const { auditInstanceId = '', auditBizScene: bizScene, auditEmpNameList } = contract
  return isOwn(type)
    ? actions[type](contract)
    : performHere(menuActions[type], { auditInstanceId, bizScene, auditEmpNameList })
}

/** The operations of the contract that a screen shows. It is loaded anew after each, unless it is gone. */
export function useOwnerOperations(record: RecordState<OwnerContract>, host: 'detail' | 'menu') {
  const approval = useApproval(record, { bizId: onceApproved, stays: true })
  const operations = computed(() => ownerOperations(record.data, host))

  async function run(type: OwnerContractOperation | DetailOperation): Promise<Outcome> {
    if (!isOwn(type)) return void (await approval.run(type))
    const outcome = record.data && (await actions[type](record.data))
    if (outcome === 'removed') return outcome
    await record.reload()
    return outcome === 'billed' ? outcome : undefined
  }

  return { approval, operations, run }
}
