import { shallowRef } from 'vue'
import { isUnderApproval } from '@/areas/approvals/rules/audit'
import { occupantsRisk } from '@/areas/endings/flows/warnings'
import { listContractHouses, residents, type ContractRoom } from '@/areas/tenantContracts/api/contracts'
import { quitContractRoom } from '@/areas/tenantContracts/api/operations'
import type { ContractRecord, ContractView } from '@/areas/tenantContracts/api/record'
import { ContractType, TenantStatus } from '@/areas/tenantContracts/codes'
import { operate } from '@/areas/tenantContracts/flows/operations'
import { isLet } from '@/areas/tenantContracts/rules/menu'
import { confirm } from '@/components/overlay/dialogs'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { emitEvent } from '@/core/events'
import { toast, withLoading } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'

type Residents = Partial<Record<string, string[]>>

/** Who lives in the houses of a contract, by house; missing until that is known. */
export function useResidents(contractId: string) {
  const names = shallowRef<Residents>()
  /** Undefined, and the user is told, when they didn't come. */
  async function load(): Promise<Residents | undefined> {
    const reply = await okReply(listContractHouses({ ...residents, contractId }))
    if (!reply) return undefined
    const found: Residents = {}
    for (const { houseId, checkInName = '' } of reply.data?.records ?? []) (found[houseId] ??= []).push(checkInName)
    return (names.value = found)
  }
  void load()
  return { names, load }
}

export const mayQuitRooms = (contract: ContractRecord): boolean =>
  (isLet(contract) || contract.status === TenantStatus.expired) &&
  !isUnderApproval(contract) &&
  hasMark(['mk_contract_tenant_tzbjz', 'mk_contract_tenant_xtzhxjz'])

/** Quits one room of a contract about several, or the contract with all of them. False when nothing came of it. */
export async function quitRoom(view: ContractView, { id, houseId, fullAddress }: ContractRoom): Promise<boolean> {
  const { id: contractId, contractType } = view.renterContractViewDTO
  const houses = await withLoading(okReply(listContractHouses({ contractId, current: 1, size: -1 })))
  if (!houses) return false
  // The contract's own number of rooms may count those that have left.
  const letCount = (houses.data?.records ?? []).filter(({ terminateType }) => !terminateType).length
  const way = await chooseRecord({
    title: '选择退租范围',
    confirmText: '确定',
    choices: [
      {
        value: 'room',
        title: '仅退该房间',
        lines: [fullAddress],
        refusal: letCount === 1 ? '合同内的房源至少保留一间！' : undefined,
      },
      { value: 'contract', title: '整份合同退租', lines: [`共${letCount}间房`] },
    ],
  })
  if (!way) return false
  if (way === 'contract') await operate('retreat', view)
  else if (contractType !== ContractType.halfOpen)
    await open('pages/contractSubcontract/tenant/roomCancelRent', { id, contractId, houseId })
  else {
    const risk = await occupantsRisk({ id: contractId, houseId })
    if (risk === undefined) return false
    if (risk && !(await confirm({ icon: 'warning', title: '确定退租该房间吗？', tips: risk }))) return false
    if (!(await withLoading(okReply(quitContractRoom({ id }))))) return false
    toast('操作成功!')
    emitEvent('globalRefresh')
  }
  return true
}
