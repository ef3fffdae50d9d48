import { withEmptied } from '@/core/copy'
import { formatDate } from '@/core/date'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { saveContractManagerList, saveContractTogetherList } from '../api/edits'
import type { Companion, ContractView } from '../api/record'
import { companionToWire } from '../rules/convert'
import { hasMovedOut } from '../rules/detail'
import type { ContractFields } from '../rules/fields'
import { isHouseFull } from './checks'

// The co-residents and managers of a contract that is saved: each list is sent as soon as it is confirmed.

const removedIds = (before: readonly Companion[], after: readonly Companion[]) =>
  before.flatMap(({ id }) => (id && !after.some(person => person.id === id) ? id : []))

/** This save takes the records of somebody's papers too, and which were taken away. */
const toSave = (people: readonly Companion[], before: readonly Companion[]) =>
  people.map(person => {
    const stored = before.find(({ id }) => id && id === person.id)
    const sent = withEmptied(companionToWire(person), stored ?? {})
    const had = stored?.fileDTOList ?? []
    const rmPicVideoIdList = had.flatMap(({ id }) => (sent.fileIds?.includes(id) ? [] : id))
    const { fileDTOList, checkInStatus } = person
    return { ...sent, fileDTOList, rmPicVideoIdList, ...(hasMovedOut(person) && { checkInStatus }) }
  })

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
  const { togetherList } = contractSigner
  const people = togetherList.filter(person => !hasMovedOut(person))

  async function save(list: Companion[]) {
    const question = { houseId, contractId, customerType, togetherList: list.length, isAdd: false }
    // Corrections are welcome in a house that has too many already.
    if (houseId && list.length > people.length && (await isHouseFull(question))) return false
    return isSaved(
      saveContractTogetherList({
        id: contractSigner.id,
        // The gateway takes the whole list, so those who have moved out go back as they came.
        togetherList: toSave([...list, ...togetherList.filter(hasMovedOut)], togetherList),
        rmTogetherIdList: removedIds(people, list),
      }),
    )
  }

  const term = { beginTime: formatDate(contract.beginTime), endTime: formatDate(contract.endTime) }
  return open('pages/contract/tenant/togetherList', {}, { contractId, people, fields, term, save })
}

export function editManagers({ renterContractViewDTO, contractSigner: { managerList: people } }: ContractView) {
  const contractId = renterContractViewDTO.id
  const save = (list: Companion[]) =>
    isSaved(
      saveContractManagerList({
        contractId,
        managerFormList: toSave(list, people),
        rmManagerIdList: removedIds(people, list),
      }),
    )
  return open('pages/contract/tenant/manageList', {}, { contractId, people, save })
}
