import { formerLines } from '@/areas/billPlan/flows/formerLines'
import { addDays } from '@/areas/billPlan/rules/dates'
import { billOwner } from '@/areas/bills/api/bills'
import { ResetType } from '@/areas/tenantContracts/codes'
import { canResetApprovedContractByDecision } from '@/areas/tenantContracts/flows/checks'
import { CONTRACT_RESET_DECISION_TIP } from '@/areas/tenantContracts/rules/contractReset'
import { billResetRefusal } from '@/areas/tenantContracts/rules/operations'
import { confirm, notice } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { formatDate, formatDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { session } from '@/core/session'
import { contractChanges, type ContractChange } from '../api/changes'
import { ContractSide, OwnerStatus } from '../codes'
import { startOf } from '../rules/billReset'
import { whyNoReset, type Resettable } from '../rules/reset'

// Making a contract with an owner or a tenant anew, or only its bills. Both answer true once that is saved.

const forms = {
  owner: 'pages/ownerContract/addOwnerContract',
  tenant: 'pages/contract/tenant/addTenantContract',
} as const

function refuse(reason: string): false {
  toast(reason)
  return false
}

/** `isOfHouse`: chosen from the menu of a house, to which a tenant's form then leads back. */
export async function beginReset(side: ContractSide, contract: Resettable, isOfHouse = false): Promise<boolean> {
  const { id, status } = contract
  if (!(await canResetApprovedContractByDecision(contract, side))) return refuse(CONTRACT_RESET_DECISION_TIP)
  const reply = await okReply(contractChanges[side].checkResettable({ id }))
  if (!reply?.data) return !!reply && refuse('已产生收支无法重置')
  const party = side === 'owner' ? '业主' : '租客'
  const resetType = await chooseRecord<ResetType>({
    title: '重置合同',
    choices: [
      { value: ResetType.signAnew, title: '重置并重新签署', lines: [`重新生成合同和账单，电子合同需${party}再次签字`] },
      {
        value: ResetType.keepDocument,
        title: '仅重置合同信息和账单',
        lines: [`保留已签署的合同，${party}无需再次签字`],
        refusal: status === OwnerStatus.toSign ? '当前合同处于待签字状态不支持重置!' : undefined,
      },
    ],
  })
  if (!resetType) return false
  const reset = { id, contractResetStatus: 'contractResetStatus', addType: 'addType', resetType } as const
  const saved =
    side === 'tenant' && isOfHouse
      ? await open(forms.tenant, { ...reset, type: 'reserveOperateFul' })
      : await open(forms[side], reset)
  // An id that the gateway keeps to itself comes empty.
  return saved !== undefined
}

/** Whether the changed contract has no days whose bills could be made anew. The user is told how to go on. */
async function leavesNoBills(side: ContractSide, id: string, change: ContractChange): Promise<boolean> {
  const terms = (await okReply(contractChanges[side].viewBillReset({ id }, { silent: true })))?.data
  const start = terms && startOf(terms, change)
  if (!start || start.beginTime <= start.endTime) return false
  const end = formatDate(change.newEndTime)
  const lines = await formerLines(billOwner[`${side}Contract`], id)
  const isBilledLater = lines.some(line => line.notOccurredMoney && formatDate(line.beginTime) > end)
  const rest = isBilledLater ? `，再作废${formatDay(addDays(end, 1))}起未收付的账单` : ''
  await notice({ title: '变更后的合同期内没有可重置的账单', tips: `请选择“仅变更”${rest}` })
  return true
}

/** `change` is saved together with the bills. */
export async function beginBillReset(
  side: ContractSide,
  contract: Resettable,
  change?: ContractChange,
): Promise<boolean> {
  const refusal = side === 'tenant' && billResetRefusal(contract)
  if (refusal) return refuse(refusal)
  const reply = await okReply(contractChanges[side].checkBillReset({ id: contract.id }))
  if (!reply) return false
  const { isCanReset, type, descirbe } = reply.data ?? {}
  const resetType = type === 1 ? 1 : undefined
  if (isCanReset && change && (await leavesNoBills(side, contract.id, change))) return false
  if (isCanReset || (resetType && side === 'tenant' && !change))
    return Boolean(
      await open(
        'pages/ownerContract/resetBill',
        { contractId: contract.id, type: ContractSide[side], isChangeAndReset: change && 'true', resetType },
        change,
      ),
    )
  if (!resetType) return refuse(descirbe || '没有可重置的账单')
  const question = {
    title: '该合同的账单无法单独重置',
    tips: '可以重置整个合同，重新生成账单',
    confirmText: '重置合同',
  }
  if (!(await confirm(question))) return false
  const obstacle = whyNoReset(side, contract, session.marks.value)
  return obstacle ? refuse(obstacle) : beginReset(side, contract)
}
