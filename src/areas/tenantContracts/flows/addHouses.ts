import type { ConfirmedPlan } from '@/areas/billPlan/api'
import { RoomStatus } from '@/areas/houses/codes'
import { notice } from '@/components/overlay/dialogs'
import { emitEvent } from '@/core/events'
import { toast } from '@/core/feedback'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { hasMark } from '@/core/session'
import { previewContractBills } from '../api/drafting'
import { addContractHouses, checkChangeRoomHouses, checkReduceRentHouses } from '../api/houses'
import { getTenantContractView, type ContractHouse, type ContractView } from '../api/record'
import { ContractType } from '../codes'
import { lettingRefusal } from '../rules/houses'
import { additionQuery, couponHolderOf } from '../rules/planQueries'

// What the picker of several houses is opened for, besides a new contract.

const PICKER = 'pages/contract/tenant/houseListAddress'
const idsOf = (houses: readonly ContractHouse[]) => houses.map(({ houseId }) => houseId)

function refuse(text: string): false {
  toast(text)
  return false
}

/** Lets further houses under a contract about several. True once they are added. */
export async function addHouses(view: ContractView): Promise<boolean> {
  const {
    id,
    endTime,
    price,
    deposit,
    contractType,
    signArea = 0,
    houseArea,
    houseIdList,
    deptId,
  } = view.renterContractViewDTO
  const houseId = view.contractSigner.houseId || view.renterContractViewDTO.houseId

  async function confirm(houses: ContractHouse[]) {
    if (!houses.length) return refuse('请选择房源')
    const addressOf = (id?: string) => houses.find(({ houseId }) => houseId === id)?.fullAddress
    const added = { id, houseIdList: idsOf(houses), beginTime: Date.now() }

    async function save(plan?: ConfirmedPlan) {
      const reply = await okReply(addContractHouses({ ...added, endTime, price, deposit, ...plan }))
      if (!reply) return false
      emitEvent('refreshContractList')
      const refused = reply.data?.errorHouseList ?? []
      if (!refused.length) {
        toast('添加成功')
        return true
      }
      await notice({
        title: '以下房源无法添加',
        list: refused.map(({ houseId, fullAddress = addressOf(houseId), reason }) =>
          [fullAddress, reason].filter(Boolean).join('：'),
        ),
      })
      // Where the others came in, another try would add them a second time.
      const now = (await okReply(getTenantContractView({ id })))?.data?.renterContractViewDTO.houseIdList
      const isRefused = (id: string) => refused.some(({ houseId }) => houseId === id)
      return added.houseIdList.some(houseId => now?.includes(houseId) && !isRefused(houseId))
    }

    // The rent of a half-open contract covers whatever houses it has.
    if (contractType === ContractType.halfOpen) return save()
    const replan = () => previewContractBills(additionQuery(view, added.houseIdList))
    const groups = (await okReply(replan()))?.data
    const facts = [['添加房源', houses.map(({ fullAddress }) => fullAddress).join('、')]] as const
    return Boolean(
      groups &&
      (await open(
        'pages/contract/tenant/billPreview',
        {},
        {
          ...{ groups, facts, deptId, replan, save },
          settles: hasMark('mk_finance_bill_sk'),
          couponHolder: couponHolderOf({ ...view.renterContractViewDTO, houseId }, view.contractSigner),
        },
      )),
    )
  }

  const area = contractType === ContractType.open ? { allowed: signArea, taken: houseArea } : undefined
  return (await open(PICKER, {}, { area, confirm, taken: houseIdList })) !== undefined
}

export const SAME_HOUSES = '换房房源不能与原合同的房源保持一致'

/** The houses that a contract moves to: vacant ones and its own, but not just those that it has. */
export const pickHousesForChange = (
  contractId: string,
  chosen: readonly ContractHouse[],
  areFree: (houses: ContractHouse[]) => Promise<boolean>,
) =>
  open(
    PICKER,
    {},
    {
      chosen,
      refusalOf(house) {
        if (house.renterContractId === contractId) return ''
        return house.status === RoomStatus.vacant ? lettingRefusal(house) : '该房源当前不可选择'
      },
      async confirm(houses) {
        if (!houses.length) return true
        const reply = await okReply(checkChangeRoomHouses({ contractId, houseIdList: idsOf(houses) }))
        if (!reply) return false
        return reply.data ? areFree(houses) : refuse(SAME_HOUSES)
      },
    },
  )

/** Gives some houses of a contract back; one must stay. Whoever returns from the settlement finds them still chosen. */
export const reduceHouses = (contractId: string) =>
  open(
    PICKER,
    {},
    {
      contractId,
      isLeaving: true,
      async confirm(houses) {
        if (!houses.length) return refuse('请选择房源')
        const reply = await okReply(checkReduceRentHouses({ id: contractId, houseIdList: idsOf(houses) }))
        if (!reply) return false
        if (reply.data !== 1) return refuse('合同内的房源至少保留一间！')
        return Boolean(await open('pages/contractSubcontract/tenant/reduceRent/index', { contractId }, { houses }))
      },
    },
  )

/** Some of a contract's own houses, besides those that are `taken`. */
export const pickOwnHouses = (contractId: string, taken: readonly string[]) =>
  open(PICKER, {}, { contractId, taken, ignoresArea: true })
