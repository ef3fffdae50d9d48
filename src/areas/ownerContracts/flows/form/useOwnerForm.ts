import { flag } from '@/core/number'
import { careOf, ownPlace, ownSignature, rulingDepartment } from '@/areas/people/flows/ownStaff'
import { computed, nextTick, reactive, ref, watch } from 'vue'
import { loadEmployee } from '@/areas/accounts/flows/employee'
import { defaultPayday } from '@/areas/billPlan/rules/payday'
import { listBuildingsForPicker, listFloorsForPicker } from '@/areas/houses/api/floors'
import { getPropertyInfo, type HouseEntry } from '@/areas/houses/api/houses'
import { nothingOf, toggleRoom } from '@/areas/houses/rules/buildingChoice'
import { blankProperty } from '@/areas/houses/rules/records'
import { AMOUNT_OF_ITS_OWN, ResetType } from '@/areas/tenantContracts/codes'
import { withCustomDefaults } from '@/areas/tenantContracts/rules/customFields'
import { configuredFees } from '@/areas/tenantContracts/rules/fees'
import { filledOf } from '@/areas/tenantContracts/rules/people'
import { depositFor } from '@/areas/tenantContracts/rules/rent'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { useLatest } from '@/components/form/useLatest'
import { useLookup } from '@/components/form/useLookup'
import { update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { toFen } from '@/core/money'
import { okReply } from '@/core/request'
import { session } from '@/core/session'
import { verifyPeriodConflict } from '../../api/drafting'
import { viewOwnerRenewal } from '../../api/record'
import { HouseScope, type OwnerMode } from '../../codes'
import { OWNER_MODULE, paymentsOf, usualOwnerFields, type OwnerFields } from '../../rules/fields'
import {
  blankForm,
  formFromView,
  isShared,
  onlyHouseOf,
  renewalOf,
  roomsToWire,
  toPayload,
  yearsWished,
  type Origin,
  type OwnerForm,
} from '../../rules/form'
import { fillPayee } from '../../rules/owner'
import { DELAYED_FOR_ENTERPRISES, delayForEnterprise, followTerm } from '../../rules/split'
import type { OwnerFormInput } from '../../screens'
import { useOwnerRent } from './useOwnerRent'

/** What a department proposes for a new contract. */
const settings = ['mode', 'payment', 'payday', 'fees', 'bills', 'split'] as const

export type OwnerContractDraft = ReturnType<typeof useOwnerForm>

/** An owner contract while it is drawn up, and what follows from each change. */
export function useOwnerForm(origin: Origin) {
  const form = reactive(blankForm(getNowDay())) as OwnerForm
  const isStored = origin.mode !== 'new'
  const isRemade = origin.mode === 'reset' || origin.mode === 'resubmission'
  const keepsDocument = isRemade && origin.resetType === ResetType.keepDocument
  const isBegun = ref(false)
  const latest = useLatest<string>()
  /** What the user has settled, so that another department's defaults leave it alone. */
  const chosen = new Set<(typeof settings)[number]>()

  const config = useFieldConfig(
    OWNER_MODULE,
    () => (isBegun.value ? rulingDepartment(form.deptId) : undefined),
    usualOwnerFields,
    {
      onLoad: applyDefaults,
    },
  )
  const fields = computed(() => config.fieldsObj)
  const rent = useOwnerRent(form, () => fields.value, latest)
  const usualFees = () => (isShared(form) ? [] : configuredFees(fields.value.contractMode.contractMode1.otherExpenses))

  function applyDefaults(own: OwnerFields) {
    const { contractMode1: fixed, contractMode2: shared } = own.contractMode
    form.customValues = withCustomDefaults(form.customValues, config.customFieldConfigs, isStored)
    if (!form.payPattern || !(isStored || chosen.has('payday')))
      update(form, defaultPayday(fixed.payPattern.payPatternList))
    if (isStored) return
    const { usual, offered } = paymentsOf(own)
    const isOffered =
      offered?.some(
        ({ depositMonth, periodMonth }) => depositMonth === form.depositMonth && periodMonth === form.periodMonth,
      ) ?? true
    if (usual && !(chosen.has('payment') && isOffered)) void rent.pickPayment(usual)
    if (!chosen.has('mode')) form.contractMode = Number(own.contractMode.default) as OwnerMode
    if (!chosen.has('fees')) form.otherExpenses = usualFees()
    if (!form.freeMonth && !form.freeDays) form.freePeriodPosition = Number(fixed.freePeriodPosition.default)
    if (!chosen.has('bills')) form.isProduceRentDeposit = flag(Number(fixed.isProduceRentDeposit.default))
    if (chosen.has('split')) return
    update(form, {
      isWholeAllocation: shared.isWholeAllocation,
      wholeAllocationPercent: shared.wholeAllocationPercent && toFen(shared.wholeAllocationPercent),
      handlingFeeBearType: shared.handlingFeeBearType,
      costAllocation: shared.costAllocation.map(row => ({ ...row, allocationValue: toFen(row.allocationValue) })),
    })
    form.ownerContractAllocationConfig.airAllocationHandlingFeeBearType = shared.airAllocationHandlingFeeBearType
  }

  function takeHouse(house: HouseEntry) {
    const { houseId, housePid, fullAddress } = house
    update(form, { houseId, housePid, fullAddress }, careOf(house))
  }

  function takeAddress(fullAddress: string) {
    if (fullAddress === form.fullAddress) return
    // The rents were agreed for the house before.
    if (form.fullAddress) {
      update(form, { price: undefined, deposit: undefined })
      void rent.refreshPeriods()
    }
    update(form, { houseId: '', housePid: '', fullAddress }, ownPlace())
  }

  function switchScope(houseScopeType: HouseScope) {
    update(form, {
      houseScopeType,
      houseId: '',
      housePid: '',
      fullAddress: '',
      buildingFloorRoomList: [],
      handover: undefined,
    })
  }

  async function takeRoomOfBuilding(buildingInfoId: string, roomId: string) {
    const [buildings, floors] = await Promise.all([
      okReply(listBuildingsForPicker({ fuzzyKeyword: '', buildingInfoId, current: 1, size: 1 })),
      okReply(listFloorsForPicker({ id: buildingInfoId })),
    ])
    const [building, floorList = []] = [buildings?.data?.records[0], floors?.data?.floorList]
    const floor = floorList.find(({ roomList }) => roomList.some(({ id }) => id === roomId))
    if (!building || !floor) return
    switchScope(HouseScope.project)
    form.buildingFloorRoomList = [
      toggleRoom(
        nothingOf(building),
        floorList,
        floor,
        floor.roomList.find(({ id }) => id === roomId)!,
      ),
    ]
  }

  function switchMode(contractMode: OwnerMode) {
    chosen.add('mode')
    // A deposit that follows from the rent goes with it, and comes back with it.
    const worked = form.depositMonth === AMOUNT_OF_ITS_OWN ? undefined : depositFor(form, true)
    form.contractMode = contractMode
    if (isShared(form) && form.deposit === worked) form.deposit = undefined
    else if (!isShared(form)) form.deposit ??= worked
    const usual = usualFees()
    // Fees beside a fixed rent have no period of their own.
    const kept = form.otherExpenses.map(fee => ({ ...fee, beginTime: undefined, endTime: undefined }))
    form.otherExpenses = isShared(form) || usual.length ? usual : kept
    followTerm(form.ownerContractAllocationConfig, form)
    void rent.followMode()
  }

  watch(
    () => isShared(form) && [form.owner.customerType, form.ownerContractAllocationConfig.allocationMode].join(),
    key =>
      key &&
      delayForEnterprise(form.ownerContractAllocationConfig, form.owner.customerType) &&
      toast(DELAYED_FOR_ENTERPRISES),
  )

  watch(
    () => onlyHouseOf(form),
    id => {
      form.property = undefined
      if (!id) return latest.drop('property')
      void latest.run('property', okReply(getPropertyInfo({ id }, { silent: true })), reply => {
        const info = { ...blankProperty(), ...filledOf(reply?.data ?? {}) }
        if (reply) form.property = { info, originIds: info.propertyPicList.map(file => file.id) }
      })
    },
  )

  const coverage = () => {
    const { houseScopeType, houseId, buildingFloorRoomList, beginTime, endTime } = form
    const covered =
      houseScopeType === HouseScope.oneHouse
        ? { houseId }
        : { buildingFloorRoomList: roomsToWire(buildingFloorRoomList) }
    return { houseScopeType, ...covered, beginTime, endTime, id: isRemade ? origin.id : undefined }
  }
  const conflict = useLookup(
    () => JSON.stringify(coverage()),
    () =>
      form.endTime && (form.houseId || form.buildingFloorRoomList.length)
        ? verifyPeriodConflict(coverage())
        : undefined,
  )

  /** False when the contract to begin with couldn't be loaded. */
  async function begin({ house, lead }: OwnerFormInput = {}): Promise<boolean> {
    if (!session.employee.value) await loadEmployee()
    if (origin.id) {
      const view = (await okReply(viewOwnerRenewal({ id: origin.id })))?.data
      if (!view) return false
      update(form, isRemade ? formFromView(view) : renewalOf(view, getNowDay()))
      rent.adopt()
    } else update(form, ownPlace())
    if (!isRemade) update(form, ownSignature())
    if (house) takeHouse(house)
    if (house?.buildingInfoId) await takeRoomOfBuilding(house.buildingInfoId, house.housePid)
    if (lead) {
      update(form.owner, filledOf({ name: lead.name, phone: lead.originPhone, gender: lead.gender }))
      fillPayee(form.owner)
      if (lead.deptId && lead.deptId !== form.deptId)
        update(form, { deptId: lead.deptId, deptName: lead.deptName ?? '' })
      rent.quickYear = yearsWished(lead)
    }
    isBegun.value = true
    await config.loaded()
    return true
  }

  return {
    ...{ form, origin, config, fields, rent, chosen, isStored, isRemade, keepsDocument },
    ...{ begin, takeHouse, takeAddress, switchScope, switchMode },
    /** What was typed before the session ended has just been filled in, and no default or calculation replaces it. */
    async keepAsLeft() {
      for (const setting of settings) chosen.add(setting)
      rent.adopt()
      const { property } = form
      // The house has come with the rest, so what is on record of it is being asked for.
      await nextTick()
      if (!property) return
      latest.drop('property')
      form.property = property
    },
    hasConflict: computed(() => conflict.value?.data === 1),
    async settled() {
      await rent.finishTyping()
      await Promise.all([latest.settled(), config.loaded()])
    },
    payload: () => toPayload(form, config.customFieldConfigs, origin),
  }
}
