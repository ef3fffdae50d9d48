/*
 * Tells which operations the house on the screen offers and carries out the chosen one.
 * `operations` follows the current detail and the user's marks, while `operate` hands the detail
 * of that moment to the matching action. Operations on existing contracts go through checks of
 * rights and approval, and stop at the first that fails. Afterwards an action may refresh the
 * screen, close it or leave it as it is, depending on whether the house can still be shown there.
 */
import { computed } from 'vue'
import { ContractOperation, TenantStatus } from '@/areas/tenantContracts/codes'
import { AuditRelation } from '@/areas/approvals/codes'
import { isUnderApproval } from '@/areas/approvals/rules/audit'
import { HouseType } from '@/areas/houses/codes'
import type { HouseView } from '@/areas/houses/api/view'
import { listNoBreakByHouseId } from '@/areas/tenantContracts/api/ofHouse'
import { getTenantContractView } from '@/areas/tenantContracts/api/record'
import { wholeAddress } from '@/areas/locks/rules/locks'
import { describeOwnerContract, maySeeOwnerEnd } from '@/areas/ownerContracts/components/houseRecords'
import { ownerContractList, type OwnerContractEntry } from '@/areas/ownerContracts/api/ofHouse'
import { ownerStates } from '@/areas/ownerContracts/codes'
import { lockHouse, unlockHouse } from '@/areas/houses/flows/houseLock'
import { changePrice, openNote } from '@/areas/houses/flows/notes'
import { approvalAllows, mayOperate, termsAllowRoomChange } from '@/areas/tenantContracts/flows/guards'
import { changeRoom, chooseContract, quitContract, renewContract } from '@/areas/tenantContracts/flows/begin'
import { chooseRecord } from '@/components/pickers/chooseRecord'
import { stateLook } from '@/core/codes'
import { formatPeriod } from '@/core/date'
import { toast } from '@/core/feedback'
import { jumpTo, open, useScreen } from '@/core/navigation'
import { okReply } from '@/core/request'
import { session } from '@/core/session'
import { houseOperations, type HouseOperation } from '@/areas/houses/rules/operations'
import { seesBasePrice } from '@/areas/houses/rules/rights'
import { filledOf } from '@/core/copy'
import { changeHouse, convertHouse } from './changeHouse'
import { placeOf, type HouseDetail } from './houseDetail'
import { checkIn, reserve, signContract } from './startBusiness'

/** Whose contract is in force, as the house's view tells it. */
const holderOf = ({ renterContractInfo: tenant }: HouseView) =>
  tenant && {
    auditingAllowObsolete: tenant.auditingAllowObsolete,
    customerType: tenant.customerType,
    name: tenant.renterName,
    phone: tenant.renterPhone,
    managerName: tenant.renterManagerName,
    managerPhone: tenant.renterManagerPhone,
  }

/** The contracts of a house that somebody can still end or move. Of the one in force the house itself tells more. */
async function openContracts({ house, business: { renterContract: inForce } }: HouseDetail) {
  // A failed request gives undefined, which stops the callers before they offer a choice; an empty
  // list still reaches `chooseContract`. Entries already renewed, or with `transitionType` 1, are
  // left out. Gaps in the rest are filled from the house and the contract in force, because the
  // flows that follow take these entries as their input.
  const reply = await okReply(listNoBreakByHouseId({ id: house.id }))
  return reply?.data
    ?.filter(({ status, transitionType }) => status !== TenantStatus.renewed && transitionType !== 1)
    .map(contract => ({
      ...contract,
      deptId: contract.deptId || house.deptId,
      tenantId: contract.tenantId || inForce?.tenantId || '',
      ...(contract.contractId === inForce?.contractId
        ? filledOf({ ...inForce, ...holderOf(house) })
        : // The list may not tell who has submitted a refused contract; the back end judges that with the quit.
          { auditRelationType: contract.auditRelationType ?? AuditRelation.submitter }),
    }))
}

/**
 * Every contract is described before the chooser opens, all at the same time. Without `seesEnd`
 * the end date isn't passed on at all, so the line shows asterisks in its place.
 */
const chooseOwnerContract = async (contracts: OwnerContractEntry[], seesEnd: boolean) =>
  chooseRecord({
    title: '选择业主合同',
    choices: (await Promise.all(contracts.map(describeOwnerContract))).map(
      ({ id, name, status, statusName, beginTime, endTime }) => ({
        value: id,
        title: name,
        lines: [formatPeriod(beginTime, seesEnd ? endTime : undefined, { openEnd: '****' })],
        tag: stateLook(ownerStates, status, statusName),
      }),
    ),
  })

/** What can be done with the house on the screen, which `fromPage` has opened. `refresh` shows what became of it. */
export function useHouseOperations(detail: () => HouseDetail, refresh: () => void, fromPage?: string) {
  // The detail and the marks must be read inside the computed, or the list wouldn't follow their
  // changes. Whether there is a contract is judged by its id, since the object alone may come
  // without one.
  const operations = computed(() => {
    const { house, mayEdit, business, hasDoorLock, isLivedIn } = detail()
    return houseOperations(
      {
        ...house,
        mayEdit,
        hasTenantContract: !!business.renterContract?.contractId,
        hasOwnerContract: !!business.ownerContract?.latestContractId,
        hasDoorLock,
        isLivedIn,
      },
      session.marks.value,
    )
  })

  const { finish } = useScreen()
  // Only a truthy result refreshes, so work that was cancelled or failed leaves the screen alone.
  // Work whose result can be 0 or an empty text must be turned into a boolean first, as `price`
  // and `remark` do.
  const refreshAfter = async (work: Promise<unknown>) => void ((await work) && refresh())
  // Closes the screen under the same condition, for work after which this house is no longer to be
  // shown here.
  const leaveAfter = async (work: Promise<unknown>) => void ((await work) && finish())

  // The `Record` type demands an action for each `HouseOperation`, so a new operation doesn't
  // compile until it has one here.
  const actions: Record<HouseOperation, (detail: HouseDetail) => unknown> = {
    signContract: ({ house }) => signContract(house),
    reserve: ({ house }) => reserve(house),
    checkIn: ({ house }) => checkIn(house),

    async quit(seen) {
      // The right is asked for before the contracts are fetched, so a refusal costs no further
      // request and shows no chooser.
      if (!(await mayOperate(seen.house.id, ContractOperation.quit))) return
      const contracts = await openContracts(seen)
      const contract = contracts && (await chooseContract(contracts, '退租'))
      if (contract && approvalAllows(contract, '退租')) await refreshAfter(quitContract(contract))
    },
    async changeRoom(seen) {
      if (!(await mayOperate(seen.house.id, ContractOperation.changeRoom))) return
      const contracts = await openContracts(seen)
      const contract = contracts && (await chooseContract(contracts, '换房'))
      // The approval and the terms belong to the chosen contract, so they can only be checked
      // after the choice.
      if (!contract || !approvalAllows(contract, '换房') || !termsAllowRoomChange(contract)) return
      // Only its own record tells whether it follows a framework contract.
      const record = await okReply(getTenantContractView({ id: contract.contractId }, { silent: true }))
      // If the silent request fails, the change of room goes on with `frameworkId` undefined.
      await changeRoom({ ...contract, frameworkId: record?.data?.renterContractViewDTO.frameworkId })
    },
    async renew({ house: { id, houseType }, business: { renterContract } }) {
      // The contract in force is already at hand, so its approval is checked before the back end
      // is asked about the right.
      if (!renterContract || !approvalAllows(renterContract, '续签')) return
      if (!(await mayOperate(id, ContractOperation.renew))) return
      // The renewal starts from the latest contract, which needn't be the one that `contractId`
      // names.
      const { latestContractId: contractId, modelType } = renterContract
      await renewContract({ contractId, modelType }, { goType: 'houseFul', houseAdd: 'houseAdd', houseType })
    },

    addBill: ({ house }) => open('pages/bill/addBill', { houseId: house.id }, { house: placeOf(house) }),
    /** Owners let a shared house whole, whoever rents its rooms. */
    addOwnerContract({ house }) {
      const place = placeOf(house)
      // With id 12 and `housePid` 5, a room of a shared house sends 5 as `houseId`, together with
      // the address of the whole house. For other types the place stays as it is.
      const whole =
        house.houseType === HouseType.shared
          ? { ...place, houseId: house.housePid, fullAddress: house.pubFullAddress }
          : place
      return open(
        'pages/ownerContract/addOwnerContract',
        { type: 'houseFul', houseId: whole.houseId },
        { house: whole },
      )
    },
    async renewOwnerContract({ house, business: { ownerContract } }) {
      if (!ownerContract || !(await mayOperate(house.id, ContractOperation.renewOwnerContract))) return
      // A contract under approval ends here with a message, before the form opens.
      if (isUnderApproval(ownerContract)) return toast('业主合同还在审批中，不可续签')
      await open('pages/ownerContract/addOwnerContract', {
        id: ownerContract.latestContractId,
        addType: 'addType',
        goType: 'houseFul',
        houseAdd: 'houseAdd',
        houseType: house.houseType,
      })
    },
    async ownerContracts({ house, business: { ownerContract } }) {
      if (!(await mayOperate(house.id, ContractOperation.viewOwnerContract))) return
      // The list is asked for by `housePid`, so it covers the whole house and not one room. A
      // failed request ends the action, while a reply without data goes on as an empty list.
      const reply = await okReply(ownerContractList({ housePId: house.housePid }))
      if (!reply) return
      // Entries without an id can't be opened and must not count below: two left bring up the
      // chooser, one is opened directly, and none falls back to the latest contract of the house.
      const contracts = (reply.data ?? []).filter(({ id }) => id)
      // The house itself names its latest, whatever the list tells.
      const id =
        contracts.length > 1
          ? await chooseOwnerContract(contracts, maySeeOwnerEnd(fromPage))
          : contracts[0]?.id || ownerContract?.latestContractId
      // A chooser closed without a choice gives no id, and the screen stays.
      if (id) jumpTo('pages/ownerContract/detail', { goType: 'houseFul', id, fromPage })
    },

    // A base price that the user may not see goes in as 0. The answer is compared with undefined
    // because a new price of 0 is a change too, and `refreshAfter` would take a bare 0 for a
    // cancelled one.
    price: ({ house }) =>
      refreshAfter(
        changePrice({
          houseId: house.id,
          actualPrice: house.actualPrice,
          basePrice: seesBasePrice(house, session.marks.value) ? house.basePrice : 0,
        }).then(price => price !== undefined),
      ),
    // Clearing the note gives an empty text, which still counts as a change; only undefined means
    // that nothing was done.
    remark: ({ house }) => refreshAfter(openNote('remark', house, house.comment).then(text => text !== undefined)),
    reminder: ({ house }) =>
      refreshAfter(openNote('reminder', house, house.remindContent).then(text => text !== undefined)),
    share: ({ house }) => open('pages/houseExd/sharingHouse', { type: 1, houseId: house.id }),
    authorizeLock({ house }) {
      const { id: houseId, housePid, houseType, roomName } = house
      const fullAddress = wholeAddress(house)
      return open('pages/smartDoorLock/addAuthorization', { houseId, housePid, fullAddress, houseType, roomName })
    },

    lock: ({ house }) => refreshAfter(lockHouse({ houseId: house.id, name: house.fullAddress })),
    unlock: ({ house }) => refreshAfter(unlockHouse({ houseId: house.id, name: house.fullAddress })),
    // An activated house stays on the screen and is refreshed, whereas closing, deleting and
    // converting leave the screen.
    activate: ({ house }) => refreshAfter(changeHouse(house, 'activate')),
    close: ({ house }) => leaveAfter(changeHouse(house, 'close')),
    configureAreas: ({ house }) =>
      open('pages/house/index/configPublicArea', { buildingProjectId: house.buildingProjectId, id: house.id }, house),
    delete: ({ house }) => leaveAfter(changeHouse(house, 'delete')),
    toShared: ({ house }) => leaveAfter(convertHouse(house, 'shared')),
    toWhole: ({ house }) => leaveAfter(convertHouse(house, 'whole')),
  }

  // The detail is read when the operation starts. An action keeps that one through all its steps,
  // even if the screen gets a newer one meanwhile.
  return { operations, operate: (type: HouseOperation) => actions[type](detail()) }
}
