import type { ChangeReason } from '@/areas/afterRent/api/applications'
import { AuditScene, AuditStatus } from '@/areas/approvals/codes'
import { openResubmission } from '@/areas/approvals/flows/resubmission'
import { isRefused } from '@/areas/approvals/rules/audit'
import type { HouseEntry } from '@/areas/houses/api/houses'
import { getRefusedChange, type RefusedChange } from '@/areas/moves/api'
import { CustomerType } from '@/areas/people/codes'
import { openPopup } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { stateLook } from '@/core/codes'
import { formatDate, formatDay, formatPeriod, getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { isOneOf } from '@/core/menu'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { auditChangeRoomView, renterContrActauditView } from '../api/audit'
import { viewBaseInfo, type ContractEntry } from '../api/ofHouse'
import type { ContractView } from '../api/record'
import { ContractModel, tenantStates } from '../codes'
import ChangeReasonPopup from '../components/ChangeReasonPopup.vue'
import ContractHouses from '../components/ContractHouses.vue'
import type { RenewalOrigin } from '../screens'
import { flowsAllow, invoicesAllow, isDepositPaid, isOutsideFramework, mayVoid } from './guards'
import { shownPhone } from './shownPhone'
import { voidContract } from './voidContract'

// What can be begun with a tenant contract, whichever screen or menu asks for it. Every function makes all checks before it opens a form.

export type TenantContract = Pick<
  ContractEntry,
  | 'contractId'
  | 'status'
  | 'modelType'
  | 'frameworkId'
  | 'createTime'
  | 'auditStatus'
  | 'auditInstanceId'
  | 'auditBizScene'
  | 'deptId'
  | 'tenantId'
  | 'customerType'
  | 'name'
  | 'phone'
  | 'managerName'
  | 'managerPhone'
> &
  Partial<Pick<ContractEntry, 'auditingAllowObsolete'>>

type Agreement = Pick<TenantContract, 'contractId' | 'modelType'>

/** Whom the contract is with, as a text that tells it from others. */
export const partyOf = ({ customerType, name, phone, managerName, managerPhone }: TenantContract): string =>
  (customerType === CustomerType.person || !managerName
    ? [name, shownPhone(phone)]
    : [managerName, shownPhone(managerPhone)]
  )
    .filter(Boolean)
    .join('-')

/** Before a contract about several houses is changed, the user is shown those houses. */
const agreesToHouses = async ({ modelType, contractId }: Agreement, step: '退租' | '续签'): Promise<boolean> =>
  modelType !== ContractModel.severalHouses || (await openPopup(ContractHouses, { contractId, step })) !== undefined

/** A contract's own record may not tell when it was made. */
async function isOfToday({ contractId, createTime }: TenantContract): Promise<boolean> {
  const made = createTime || (await okReply(viewBaseInfo({ id: contractId }, { silent: true })))?.data?.createTime
  return formatDate(made) === getNowDay()
}

/** What becomes of a contract that was signed today; undefined when the user left the choice. */
async function endTodays(contract: TenantContract): Promise<'void' | 'quit' | undefined> {
  const way = await chooseRecord({
    title: '该合同为今天签订',
    tips: partyOf(contract),
    choices: [
      {
        value: 'void' as const,
        title: '作废合同',
        lines: ['当作没有签过', '已收的款项不会自动退还，需退款请选择继续退租'],
      },
      { value: 'quit' as const, title: '继续退租', lines: ['保留合同，按退租结算'] },
    ],
  })
  return way ?? undefined
}

const quitKinds = [
  {
    value: 'pages/contract/tenant/cancelRent',
    mark: 'mk_contract_tenant_tzbjz',
    title: '退租并结账',
    lines: ['退租的同时结清押金、租金和各项费用'],
  },
  {
    value: 'pages/contract/tenant/cancelRentNo',
    mark: 'mk_contract_tenant_xtzhxjz',
    title: '先退租，后续结账',
    lines: ['房源立即空出，费用稍后再结'],
  },
] as const

/** The form of the quit; the user is asked only where their rights leave a choice. */
export async function chooseQuitForm() {
  const choices = quitKinds.filter(({ mark }) => hasMark(mark))
  if (!choices.length) toast('您暂无退租的权限，请联系管理员')
  return choices.length < 2 ? choices[0]?.value : chooseRecord({ title: '选择退租方式', choices })
}

/** Answers true when the contract was changed on the spot; false when a form was opened instead. */
export async function quitContract(contract: TenantContract): Promise<boolean> {
  const { contractId, auditStatus, auditInstanceId, auditBizScene } = contract
  if (!(await flowsAllow(contractId, '退租')) || !(await invoicesAllow(contract, '退租'))) return false
  if (!(await agreesToHouses(contract, '退租'))) return false
  const way = (await isOfToday(contract)) ? await endTodays(contract) : 'quit'
  if (way === 'void') return mayVoid(contract) && voidContract({ ...contract, party: partyOf(contract) })
  const mode = isOneOf(auditStatus, AuditStatus.running, AuditStatus.rejected, AuditStatus.withdrawn)
    ? { type: 'type' }
    : { initFul: 'initFul' }
  const form = way && (await chooseQuitForm())
  const refused = isRefused(contract) && auditBizScene === AuditScene.tenantQuit ? auditInstanceId : undefined
  if (form) await openResubmission(refused, () => open(form, { id: contractId, ...mode }))
  return false
}

export async function renewContract(contract: Agreement, origin: RenewalOrigin = {}): Promise<void> {
  const { contractId } = contract
  if (!(await isDepositPaid(contractId)) || !(await agreesToHouses(contract, '续签'))) return
  await open('pages/contract/tenant/addTenantContract', { id: contractId, addType: 'addType', ...origin })
}

/** What the form of a room change takes over. */
export interface RoomChangeInput extends ChangeReason {
  contractId: string
  /** The house that was applied for, and the one that it takes the place of. */
  target?: HouseEntry
  leavingHouseId?: string
  /** The refused approval that it is submitted in place of. */
  resetAuditInstanceId?: string
  refused?: RefusedChange
}

const mayChangeRoom = async (contract: TenantContract) =>
  isOutsideFramework(contract) &&
  (await flowsAllow(contract.contractId, '换房')) &&
  (await invoicesAllow(contract, '换房'))

/** A refused change was checked when it was begun. */
export async function changeRoom(contract: TenantContract, resetAuditInstanceId?: string): Promise<void> {
  const instanceId = resetAuditInstanceId
  if (!instanceId && !(await mayChangeRoom(contract))) return
  const refused = instanceId ? (await okReply(getRefusedChange({ instanceId })))?.data : undefined
  if (instanceId && !refused) return
  // A refused change may also be taken up from the contract that it has made.
  const contractId = refused?.originalContractId || contract.contractId
  const reason = await openPopup(ChangeReasonPopup, { contractId, initial: refused, title: '请选择换房原因？' })
  if (!reason) return
  const input: RoomChangeInput = { contractId, resetAuditInstanceId, refused, ...reason }
  await open(
    'pages/contractSubcontract/changeroom/contract/contractAdd',
    { roomChangeApplyId: refused?.roomChangeApplyId },
    input,
  )
}

/** What a sublet takes over from one that was refused. */
export interface RefusedSublet {
  auditInstanceId: string
  originalContractId: string
  /** The new tenant's contract. */
  successor: ContractView
}

async function loadRefusedSublet(instanceId: string): Promise<RefusedSublet | undefined> {
  const ids = (await okReply(auditChangeRoomView({ instanceId })))?.data
  const successor = ids && (await okReply(renterContrActauditView({ id: ids.newContractId })))?.data
  return successor && { auditInstanceId: instanceId, originalContractId: ids.originalContractId, successor }
}

export async function subletContract(contract: TenantContract, refusedId?: string): Promise<void> {
  const refused = refusedId ? await loadRefusedSublet(refusedId) : undefined
  if (refusedId && !refused) return
  // As a room change, it may also be taken up from the contract that it has made.
  const contractId = refused?.originalContractId || contract.contractId
  if (!isOutsideFramework(contract) || !(await invoicesAllow({ ...contract, contractId }, '转租'))) return
  await open(
    'pages/contract/tenant/cancelRent',
    { id: contractId, isSublet: 'true', resubmit: refused && 1 },
    refused && { refused },
  )
}

/** A house's list of contracts may tell neither whom they are with nor for how long. */
async function describe(contract: ContractEntry): Promise<ContractEntry> {
  if (contract.beginTime) return contract
  const reply = await okReply(viewBaseInfo({ id: contract.contractId }, { silent: true }))
  return { ...contract, ...reply?.data }
}

/** The one contract that is meant; undefined when there is none, or the user left the choice. */
export async function chooseContract(
  contracts: readonly ContractEntry[],
  step: '退租' | '换房',
): Promise<ContractEntry | undefined> {
  if (contracts.length === 0) toast(`没有找到可${step}的租客合同`)
  if (contracts.length < 2) return contracts[0]
  const chosen = await chooseRecord({
    title: `选择要${step}的合同`,
    choices: (await Promise.all(contracts.map(describe))).map(contract => ({
      value: contract,
      title: partyOf(contract),
      lines: [formatPeriod(contract.beginTime, contract.endTime), `${formatDay(contract.createTime)}签订`],
      tag: stateLook(tenantStates, contract.status, contract.statusName),
    })),
  })
  return chosen ?? undefined
}
