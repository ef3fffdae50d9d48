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
import { pick, update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { isLocked } from '@/core/fieldConfig'
import { open } from '@/core/navigation'
import { isGoodPhone, wholePhone } from '@/core/phone'
import { session } from '@/core/session'

const nobody: Person = { name: '', phone: '' }
const noRequester = { applyName: '', applyPhone: '' }
const nowhere = { houseId: '', housePid: '', fullAddress: '' }

/** A house offers its own tenants at once. Whoever types looks among all: what rooms share has no tenant of its own. */
const searchTenants = ({ houseId, ...query }: HouseSearch) =>
  searchContractHouses({ ...query, houseId: query.fuzzyKeyword ? undefined : houseId })

const fieldsOfSource = [
  ...(['houseId', 'housePid', 'fullAddress', 'applyName', 'applyPhone'] as const),
  ...(Object.keys({ ...noContract, ...noSlot }) as (keyof typeof noContract | keyof typeof noSlot)[]),
]

export type Entry = ReturnType<typeof useEntry>

/** The record of the entry form, and how its source, house and requester follow each other. */
export function useEntry(kind: OrderKind, order?: WorkOrder, house?: OrderHouse) {
  const form = reactive<OrderEntry>(order ? storedEntry(kind, order) : newEntry(kind, getNowDay()))
  const me = session.employee
  const isForTenant = () => form.sourceType === OrderSource.tenant
  /** A complaint is about a house alone, and made by whoever came with it. */
  const namesContract = kind !== 'complaint'

  const stored = order && { name: order.applyName, phone: order.applyPhone }
  /** What came with the house. */
  const about = reactive({
    deptId: order?.deptId ?? house?.deptId,
    signer: (isForTenant() && stored) || { name: house?.renterName ?? '', phone: house?.renterPhone ?? '' },
  })
  /** Whose settings count: the house's department once there is one. */
  const deptId = () => about.deptId || me.value?.deptId
  const isGeneral = kind === 'universal'
  const config = useFieldConfig<EntrySettings>(configMarkOf(kind), deptId, isGeneral ? generalSettings : {}, {
    merge: isGeneral ? 'whole' : 'entries',
    onLoad: nameWhoCame,
  })
  const settings = computed<EntrySettings>(() => ({ ...usualSettings, ...config.fieldsObj }))
  const needsHouse = useDecision(mustRelate(kind), deptId)

  const staff = (!isForTenant() && namesContract && stored) || undefined

  /** Whoever asks, as they came. What the company has locked can still be typed where it came empty. */
  const known = reactive({ applyName: form.applyName, applyPhone: form.applyPhone })
  /** Nobody could call back a number that came masked with a contract. */
  const askedBy = ({ name, phone }: Person) =>
    update(form, update(known, { applyName: name, applyPhone: wholePhone(phone) }))
  /** Where the department lets nobody else be named, it isn't who was typed under another one. */
  function nameWhoCame({ applyName, applyPhone }: EntrySettings) {
    if (isLocked(applyName) && known.applyName && form.applyName !== known.applyName) update(form, known)
    if (isLocked(applyPhone) && isGoodPhone(known.applyPhone)) form.applyPhone = known.applyPhone
  }
  const followRole = () => askedBy(requesterOf(form, about.signer))
  /** A requester who was typed in comes back with their role, as long as the order is about the same tenant. */
  function changeRole(before: unknown) {
    const keyOf = (role: unknown) => [role, form.houseId, form.bizId, form.subBizId].join('/')
    const { name, phone } = requesterOf(form, about.signer)
    update(known, { applyName: name, applyPhone: wholePhone(phone) })
    turnTo(form, keyOf(before), keyOf(form.belongType), { ...known })
  }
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

  /** What belongs to the source that was left, for whoever only slipped. */
  let left: { entry: Partial<OrderEntry>; about: typeof about; known: typeof known } | undefined

  /** Called once the source is the other one. */
  function followSource() {
    const before = left
    left = { entry: pick(form, fieldsOfSource), about: { ...about }, known: { ...known } }
    if (before) {
      update(form, before.entry)
      update(about, before.about)
      update(known, before.known)
      return
    }
    clearSlot()
    askedBy(isForTenant() ? (house ? about.signer : nobody) : (staff ?? me.value ?? nobody))
    const place = house && {
      houseId: house.houseId,
      housePid: house.housePid,
      fullAddress: isForTenant() ? '' : house.fullAddress,
    }
    update(form, namesContract && noContract, place ?? nowhere)
    about.deptId = house?.deptId ?? order?.deptId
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

  /** Who rents one place doesn't ask for another. A name that was typed over theirs stays. */
  function dropTenant() {
    update(form, form.applyName === known.applyName && noRequester)
    update(known, noRequester)
  }

  /** A house may have several tenants, and so several rows. */
  function isPresent(chosen: ChosenHouse): boolean {
    const { fullAddress, houseId = '', bizId = '', subBizId = '' }: Partial<FoundHouse> = chosen
    const isSameTenant = bizId === form.bizId && subBizId === form.subBizId
    return fullAddress === form.fullAddress && houseId === form.houseId && (isSameTenant || !isForTenant())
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
      if (isForTenant() && form.bizId) dropTenant()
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
    changeRole,
    chooseAddress,
  }
}
