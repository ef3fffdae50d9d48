import { CustomerType } from '@/areas/people/codes'
import { moveOutCoResident, saveContractManagerList, saveContractTogetherList } from '@/areas/tenantContracts/api/edits'
import type { Companion } from '@/areas/tenantContracts/api/record'
import { ResidentStatus } from '@/areas/tenantContracts/codes'
import { hasMovedOut } from '@/areas/tenantContracts/rules/detail'
import { certificateProblem } from '@/areas/tenantContracts/rules/people'
import { emptySigner } from '@/areas/tenantContracts/rules/record'
import { formatDate, formatDay } from '@/core/date'
import { requireRight } from '../../checks'
import { answer, fail, type Context } from '../../context'
import { refuseUnderApproval } from '../approvals/state'
import { editNoted } from '../contracts/edits'
import { noteOnContract } from '../contracts/history'
import { customerOf } from '../people/customers'
import { findContract } from './actions'
import { peopleToEdit, signedBy } from './edits'
import type { TenantContract } from './model'
import { unmasked } from './tenant'
import { roomsOf } from './view'

const roles = { togetherList: '同住人', managerList: '管理人' }

/** Whoever was added meanwhile by somebody else stays. */
function saveList(
  context: Context,
  contract: TenantContract,
  list: keyof typeof roles,
  sent: Companion[],
  removed: string[],
) {
  const { store } = context
  const signer = unmasked(store, { ...emptySigner(), [list]: sent }, [contract])
  const problem = sent.some(({ name }) => !name?.trim()) ? '请输入姓名' : certificateProblem(signer)
  if (problem) fail(problem)
  const named = [...removed, ...sent.map(({ id }) => id)]
  const kept = (contract.signer[list] ?? []).filter(({ id }) => !named.includes(id))
  const wording = () => ({ [roles[list]]: contract.signer[list]?.map(({ name }) => name).join('、') })
  editNoted(context, 'tenant', contract, wording, () => {
    contract.signer[list] = [
      ...kept,
      ...signer[list].map(({ rmPicVideoIdList: _removed, ...person }) => ({
        ...person,
        id: person.id ?? store.newId(),
      })),
    ]
  })
}

export const companionHandlers = [
  answer(saveContractTogetherList, ({ id, togetherList, rmTogetherIdList = [] }, context) => {
    const { store } = context
    const contract = signedBy(context, id)
    const countStaying = () => (contract.signer.togetherList ?? []).filter(person => !hasMovedOut(person)).length
    const before = countStaying()
    saveList(context, contract, 'togetherList', togetherList, rmTogetherIdList)
    const [room, ...others] = roomsOf(store, contract)
    const staying = countStaying()
    const people = staying + Number(customerOf(store, contract).type === CustomerType.person)
    // Whoever lived there before the limit was lowered stays.
    if (room?.userLimit && !others.length && staying > before && people > room.userLimit)
      fail(`此房源同一入住周期内最多入住${room.userLimit}人`)
  }),

  answer(saveContractManagerList, ({ contractId, managerFormList, rmManagerIdList = [] }, context) =>
    saveList(context, peopleToEdit(context, contractId), 'managerList', managerFormList, rmManagerIdList),
  ),

  answer(moveOutCoResident, ({ id, contractId, quiteDate, comment }, context) => {
    const { store, me } = context
    requireRight(context, 'mk_contract_tenant_tzrtf')
    const contract = findContract(context, contractId)
    refuseUnderApproval(store, contractId, '合同正在审批中，不可退房')
    const person = contract.signer.togetherList?.find(other => other.id === id) ?? fail('同住人不存在')
    if (hasMovedOut(person)) fail('该同住人已退房')
    if (!quiteDate || quiteDate < (person.beginTime || formatDate(contract.begin))) fail('离房日期不能早于入住开始日期')
    Object.assign(person, { checkInStatus: ResidentStatus.left, endTime: quiteDate })
    const note = [`同住人「${person.name}」于${formatDay(quiteDate)}退房`, comment].filter(Boolean).join('：')
    noteOnContract(store, 'tenant', contract, me.employee.empId, note)
  }),
]
