import { computed, reactive, watch } from 'vue'
import type { HouseSearch } from '@/areas/houses/api/houses'
import { searchContractHouses } from '@/areas/houses/api/links'
import { ChooseType } from '@/areas/houses/codes'
import { selectHouse } from '@/areas/houses/flows/selectHouse'
import type { ChosenHouse, FoundHouse } from '@/areas/houses/rules/houseSearch'
import type { OrderEntry, Person, WorkOrder } from '@/areas/workOrders/api/records'
import { OrderSource, type OrderKind } from '@/areas/workOrders/codes'
import { addressSearch } from '@/areas/workOrders/flows/choices'
import { mustRelate } from '@/areas/workOrders/rules/decisions'
import {
  firstOccupant,
  generalSettings,
  newEntry,
  noContract,
  noSlot,
  requesterOf,
  storedEntry,
  usualSettings,
  type EntrySettings,
} from '@/areas/workOrders/rules/entry'
import { configMarkOf } from '@/areas/workOrders/rules/kinds'
import type { OrderHouse } from '@/areas/workOrders/screens'
import { useDecision } from '@/components/configured/useDecision'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { turnTo } from '@/components/form/turnTo'
import { update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { open } from '@/core/navigation'
import { wholePhone } from '@/core/phone'
import { session } from '@/core/session'

const nobody: Person = { name: '', phone: '' }
const nowhere = { houseId: '', housePid: '', fullAddress: '' }

/** A house offers its own tenants at once. Whoever types looks among all: what rooms share has no tenant of its own. */
const searchTenants = ({ houseId, ...query }: HouseSearch) =>
  searchContractHouses({ ...query, houseId: query.fuzzyKeyword ? undefined : houseId })

export type Entry = ReturnType<typeof useEntry>

/** The record of the entry form, and how its source, house and requester follow each other. */
export function useEntry(kind: OrderKind, order?: WorkOrder, house?: OrderHouse) {
  const form = reactive<OrderEntry>(order ? storedEntry(kind, order) : newEntry(kind, getNowDay()))
  const me = session.employee
  const isForTenant = () => form.sourceType === OrderSource.tenant
  /** A complaint is about a house alone, and made by whoever came with it. */
  const namesContract = kind !== 'complaint'

  const stored = order && { name: order.applyName, phone: order.applyPhone }
  const signer = (isForTenant() && stored) || { name: house?.renterName ?? '', phone: house?.renterPhone ?? '' }
  /** What came with the house. */
  const about = reactive({ deptId: order?.deptId ?? house?.deptId, signer })
  /** Whose settings count: the house's department once there is one. */
  const deptId = () => about.deptId || me.value?.deptId
  const isGeneral = kind === 'universal'
  const config = useFieldConfig(configMarkOf(kind), deptId, isGeneral ? generalSettings : {}, {
    merge: isGeneral ? 'whole' : 'entries',
  })
  const settings = computed<EntrySettings>(() => ({ ...usualSettings, ...config.fieldsObj }))
  const needsHouse = useDecision(mustRelate(kind), deptId)

  const staff = (!isForTenant() && namesContract && stored) || undefined

  /** Whoever asks, as they came. What the company has locked can still be typed where it came empty. */
  const known = reactive({ applyName: form.applyName, applyPhone: form.applyPhone })
  /** Nobody could call back a number that came masked with a contract. */
  const asAsking = ({ name, phone }: Person) => ({ applyName: name, applyPhone: wholePhone(phone) })
  const askedBy = (person: Person) => update(form, update(known, asAsking(person)))
  const followRole = () => askedBy(requesterOf(form, about.signer))
  const clearSlot = () => update(form, form.visitEndTime && noSlot)

  if (house) {
    const { houseId, housePid, fullAddress, bizSceneId = '' } = house
    update(
      form,
      { houseId, housePid },
      namesContract && { bizSceneId },
      bizSceneId && form.sourceType && { sourceType: OrderSource.company },
    )
    // A job for a tenant still needs the tenant's contract.
    if (!isForTenant() || !namesContract) form.fullAddress = fullAddress
    if (!namesContract) askedBy(about.signer)
  }

  // After a reload the employee comes later than the screen.
  watch(
    me,
    employee => {
      if (order || !employee || form.deptId) return
      const { empId, name, deptId, deptName } = employee
      update(form, { maintainerId: empId, maintainerName: name, deptId, deptName })
      if (!isForTenant()) askedBy(employee)
    },
    { immediate: true },
  )

  /** Called once the source is the other one. What was filled in for it before is there again. */
  function followSource(_: OrderEntry, before: unknown) {
    const { sourceType } = form
    const asking = asAsking(isForTenant() ? signer : (staff ?? me.value ?? nobody))
    const place = house && {
      houseId: house.houseId,
      housePid: house.housePid,
      fullAddress: isForTenant() ? '' : house.fullAddress,
    }
    const blank = { ...asking, ...(place ?? nowhere), ...(namesContract && { ...noContract, ...noSlot }) }
    turnTo<OrderEntry>(form, before, sourceType, blank)
    turnTo(known, before, sourceType, asking)
    turnTo(about, before, sourceType, { deptId: house?.deptId ?? order?.deptId, signer })
  }

  function takeHouse(row: FoundHouse) {
    const { fullAddress, houseId, housePid, bizId = '', subBizId = '', contractMainId = '', constituteType } = row
    update(form, { fullAddress, houseId, housePid })
    about.deptId = row.deptId
    if (kind === 'distribution') return
    update(form, { bizId, subBizId })
    if (namesContract) update(form, { contractMainId, constituteType, together: firstOccupant(row.together) })
    about.signer = { name: row.name ?? '', phone: row.phone || (row.managerPhone ?? '') }
    if (isForTenant()) followRole()
  }

  /** Its address may only have been confirmed. A house may have several tenants, and so several rows. */
  function isPresent(chosen: ChosenHouse): boolean {
    if (chosen.fullAddress !== form.fullAddress) return false
    if (chosen.chooseType === ChooseType.typed) return true
    const { houseId, bizId = '', subBizId = '' } = chosen
    return houseId === form.houseId && (!isForTenant() || (bizId === form.bizId && subBizId === form.subBizId))
  }

  async function chooseAddress() {
    const { fullAddress, sourceType } = form
    const houseOnOff = Number(needsHouse.value)
    const within = isForTenant() && house && { houseId: house.houseId, getList: searchTenants }
    const chosen = await (kind === 'distribution'
      ? open('pages/workorder/distribution/houseAddress', { houseOnOff }, { fullAddress })
      : selectHouse({ ...addressSearch(kind, sourceType), ...within, houseOnOff, keyWord: fullAddress }))
    // The present one again leaves the visit, and whoever was typed in as asking for it.
    if (!chosen || isPresent(chosen)) return
    if (chosen.chooseType === ChooseType.picked) takeHouse(chosen)
    else {
      // Who rents one place doesn't ask for another.
      if (isForTenant() && form.bizId) askedBy(nobody)
      update(form, kind !== 'distribution' && noContract, nowhere, { fullAddress: chosen.fullAddress })
      about.deptId = order?.deptId
    }
    clearSlot()
  }

  return {
    kind,
    form,
    known,
    about,
    isNew: !order,
    config,
    settings,
    needsHouse,
    deptId,
    /** An inspection and a cleaning period raise orders for the company, and but for general ones that stays. */
    isSourceFixed: (!!form.bizSceneId && !isGeneral) || order?.isPeriodAutoGen === 1,
    isAddressFixed: () => isGeneral && !!house && !isForTenant(),
    followSource,
    followRole,
    chooseAddress,
  }
}
