import { beginBillReset, beginReset } from '@/areas/ownerContracts/flows/reset'
import { AuditScene } from '@/areas/approvals/codes'
import { beginResubmission, performHere } from '@/areas/approvals/flows/perform'
import { resubmitRouteByScene } from '@/areas/approvals/flows/resubmitPlaces'
import { menuActions } from '@/areas/approvals/flows/useApproval'
import type { ApprovalOperation } from '@/areas/approvals/rules/audit'
import { addBillFor } from '@/areas/bills/flows/openers'
import { addAgreement } from '@/areas/contracts/flows/agreements'
import { lazy } from '@/components/common/lazy'
import { confirm, notice, openPopup } from '@/components/overlay/dialogs'
import { emitEvent } from '@/core/events'
import { toast, withLoading } from '@/core/feedback'
import { open, placeAt, type Place } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { checkRenewDeposit, listContractHouses } from '../api/contracts'
import { deleteTenantContract, openContractDevices, remindFaceVerification } from '../api/operations'
import { getTenantContractView, type ContractRecord, type ContractView } from '../api/record'
import { ContractModel } from '../codes'
import type { TenantContractOperation } from '../rules/menu'
import { extensionRefusal } from '../rules/operations'
import { contactPhone } from '../rules/record'
import type { DetailTabSign, RenewalOrigin } from '../screens'
import { editQuit, takeBackQuit, withdrawConfirmation } from './afterQuit'
import { changeRoom, partyOf, quitContract, renewContract, subletContract, type TenantContract } from './begin'
import { inviteTenantToSign, inviteToConfirm } from './documents'
import { isOutsideFramework, termsAllowRoomChange } from './guards'
import { voidContract } from './voidContract'

// Everything that can be done with a tenant contract, for its detail and for the menu of its house alike.

const DurationExtension = lazy(() => import('../components/DurationExtension.vue'))

/** The contract with its tenant's name, as the checks read it. */
type Contract = ContractRecord & TenantContract

function withTenant({ renterContractViewDTO, contractSigner }: ContractView): Contract {
  const { customerType, name, phone, managerName = '', managerPhone = '' } = contractSigner
  const contractId = renterContractViewDTO.id
  return { ...renterContractViewDTO, contractId, customerType, name, phone, managerName, managerPhone }
}

interface Circumstances {
  view: ContractView
  origin: RenewalOrigin
  /** Chosen from the menu of a house. */
  isOfHouse?: boolean
}

async function renew(contract: Contract, { origin }: Circumstances): Promise<void> {
  if (contract.modelType !== ContractModel.framework) return renewContract(contract, origin)
  const { id } = contract
  const reply = await okReply(checkRenewDeposit({ id }))
  if (reply?.data === 1) return toast('请先确认该合同的押金已收取，否则无法执行续时长操作。')
  // From its end as it is by now: a colleague may have lengthened it since the detail came.
  const view = reply && (await okReply(getTenantContractView({ id })))?.data
  if (view) await openPopup(DurationExtension, { view })
}

async function extend(contract: Contract, more: Circumstances): Promise<void> {
  const { id, endTime } = contract
  const refusal = extensionRefusal(endTime, Date.now())
  if (refusal) return toast(refusal)
  if (await open('pages/contractSubcontract/contract/extensionContract', { id, endTime })) await renew(contract, more)
}

async function amend(contract: Contract): Promise<void> {
  const { id: contractId, modelType } = contract
  if (modelType === ContractModel.framework)
    await open('pages/contractSubcontract/tenant/contractAmendment', { contractId })
  else if (isOutsideFramework(contract)) await open('pages/ownerContract/contractAmendment', { contractId, type: 2 })
}

async function remove(contract: Contract): Promise<boolean> {
  const isRemoved = await confirm({
    icon: 'warning',
    title: `确定要删除「${partyOf(contract)}」的合同吗？`,
    tips: '删除后将不可恢复',
    danger: '删除',
    submit: async () => !!(await okReply(deleteTenantContract({ id: contract.id }))),
  })
  if (isRemoved) {
    toast('已删除')
    emitEvent('refreshContractList')
  }
  return isRemoved
}

async function openDevices({ id }: Contract): Promise<void> {
  const submit = async () => !!(await okReply(openContractDevices({ id })))
  const tips = '开户后智能设备将立即抄表/清零，开始计费'
  if (await confirm({ icon: 'warning', title: '确定要为智能设备开户吗？', tips, submit })) toast('开户成功')
}

export async function remindFace(contractId: string, togetherId?: string): Promise<void> {
  if (await withLoading(okReply(remindFaceVerification({ contractId, togetherId })), '发送中')) toast('操作成功')
}

const decide = (operation: ApprovalOperation) => (contract: Contract) =>
  performHere(menuActions[operation], {
    auditInstanceId: contract.auditInstanceId ?? '',
    bizScene: contract.auditBizScene,
    auditEmpNameList: contract.auditEmpNameList,
  })

const showTab = (tabSign: DetailTabSign) => (contract: Contract) =>
  open('pages/contract/tenant/detail', { goType: 'contractFul', id: contract.id, tabSign })

/** The form in which a refused signing or quit is mended. */
export function resubmissionPlace(
  { id, auditBizScene, isSettlement, contratBreakId }: ContractRecord,
  { bizScene = auditBizScene }: { bizScene?: number } = {},
): Place | undefined {
  return bizScene === AuditScene.tenantQuit && isSettlement === 0
    ? placeAt('pages/contractSubcontract/tenant/billplease', { id, renew: 'cancelRent', resubmit: 1 })
    : resubmitRouteByScene({ bizId: id, contractId: id, bizScene, contratBreakId })
}

export type Operation = TenantContractOperation | 'addBill' | 'resetBills'

type Action = (contract: Contract, more: Circumstances) => unknown

/** Those that can end the contract answer whether they did. */
const endings = {
  retreat: quitContract,
  voided: contract => voidContract({ ...contract, party: partyOf(contract) }),
  delete: remove,
} satisfies Partial<Record<Operation, (contract: Contract) => Promise<boolean>>>

const actions: Record<Operation, Action> = {
  ...endings,
  associated: ({ id, fullAddress }) => open('pages/contractSubcontract/tenant/associated', { id, fullAddress }),
  change: amend,
  signature: inviteTenantToSign,
  invited: inviteToConfirm,
  retreatInvited: inviteToConfirm,
  faceReminder: ({ id }) => remindFace(id),
  renew,
  extend,
  reset: async (contract, { isOfHouse }) => void (await beginReset('tenant', contract, isOfHouse)),
  changeHouse: contract => termsAllowRoomChange(contract) && changeRoom(contract),
  sublease: contract => subletContract(contract),
  checkout: ({ id }) => open('pages/contractSubcontract/tenant/billplease', { id }),
  retreatUpdate: editQuit,
  returnLease: contract => takeBackQuit(contract, partyOf(contract)),
  withdraw: contract => withdrawConfirmation(contract, partyOf(contract)),
  addAgreement: contract =>
    addAgreement('tenant', contract, async () => {
      const { data, ...reply } = await listContractHouses({ contractId: contract.id, current: 1, size: 1000 })
      return { ...reply, data: data?.records }
    }),
  openDevices,
  addBill: (contract, { view }) =>
    hasMark('mk_finance_bill_czkk')
      ? addBillFor('tenantContract', { ...contract, phone: contactPhone(view.contractSigner) })
      : notice('您暂无添加账单的权限，请联系管理员'),
  resetBills: async contract => void (await beginBillReset('tenant', contract)),
  resubmit: contract =>
    contract.refusedMoveId
      ? (contract.auditBizScene === AuditScene.sublet ? subletContract : changeRoom)(contract, contract.refusedMoveId)
      : beginResubmission(contract.auditInstanceId ?? '', resubmissionPlace(contract)),
  urge: decide('urge'),
  undo: decide('undo'),
  passedOk: decide('passedOk'),
  turnDown: decide('turnDown'),
  billInfo: showTab('bill'),
  userInfo: showTab('tenent'),
  property: showTab('property'),
}

/** Checks, asks and acts. True when the contract was voided or deleted; otherwise it is to be loaded anew. */
export async function operate(
  operation: Operation,
  view: ContractView,
  origin: RenewalOrigin = {},
  isOfHouse = false,
): Promise<boolean> {
  const outcome = await actions[operation](withTenant(view), { view, origin, isOfHouse })
  return operation in endings && outcome === true
}
