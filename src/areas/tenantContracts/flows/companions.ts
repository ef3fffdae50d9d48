import { formatDate } from '@/core/date'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { saveContractManagerList, saveContractTogetherList } from '../api/edits'
import type { Companion, ContractView } from '../api/record'
import { companionToWire } from '../rules/convert'
import type { ContractFields } from '../rules/fields'
import { isHouseFull } from './checks'

// The co-residents and managers of a contract that is saved: each list is sent as soon as it is confirmed.

const removedIds = (before: readonly Companion[], after: readonly Companion[]) =>
  before.flatMap(({ id }) => (id && !after.some(person => person.id === id) ? id : []))

async function isSaved(request: Parameters<typeof okReply>[0]): Promise<boolean> {
  const reply = await okReply(request)
  if (reply) toast('保存成功')
  return !!reply
}

export function editCoResidents(
  { renterContractViewDTO: contract, contractSigner }: ContractView,
  fields: ContractFields,
) {
  const { id: contractId, houseId } = contract
  const { customerType } = contractSigner
  // Those who have moved out stay on record as they are.
  const people = contractSigner.togetherList.filter(({ quitDate }) => !quitDate)

  async function save(list: Companion[]) {
    const question = { houseId, contractId, customerType, togetherList: list.length, isAdd: false }
    if (houseId && list.length && (await isHouseFull(question))) return false
    const togetherList = list.map(companionToWire)
    return isSaved(saveContractTogetherList({ contractId, togetherList, rmTogetherIdList: removedIds(people, list) }))
  }

  const term = { beginTime: formatDate(contract.beginTime), endTime: formatDate(contract.endTime) }
  return open('pages/contract/tenant/togetherList', {}, { people, fields, term, save })
}

export function editManagers({ contractSigner: { contractId, managerList: people } }: ContractView) {
  const save = (list: Companion[]) =>
    isSaved(
      saveContractManagerList({
        contractId,
        managerFormList: list.map(companionToWire),
        rmManagerIdList: removedIds(people, list),
      }),
    )
  return open('pages/contract/tenant/manageList', {}, { people, save })
}
