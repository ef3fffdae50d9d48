import { careOf, ownPlace, ownSignature, rulingDepartment } from '@/areas/people/flows/ownStaff'
import { computed, reactive, ref, shallowRef, watchEffect } from 'vue'
import { CustomerType } from '@/areas/people/codes'
import { loadEmployee } from '@/areas/accounts/flows/employee'
import type { ContractFee } from '@/areas/billPlan/api'
import { isBillTermFixed } from '@/areas/billPlan/rules/fixedTerms'
import { defaultPayday, type Payday } from '@/areas/billPlan/rules/payday'
import { listBuildingsForPicker, listFloorsForPicker, type ChosenBuilding } from '@/areas/houses/api/floors'
import { getPropertyInfo, type HouseEntry } from '@/areas/houses/api/houses'
import type { RoomPlace } from '@/areas/houses/api/records'
import { buildingName, nothingOf, toggleRoom } from '@/areas/houses/rules/buildingChoice'
import { isCentralized } from '@/areas/houses/rules/identity'
import { blankProperty } from '@/areas/houses/rules/records'
import { TemplateType } from '@/areas/signing/codes'
import { useMedium } from '@/areas/signing/flows/useMedium'
import { Medium } from '@/areas/signing/rules/medium'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { useFeeList } from '@/areas/billPlan/flows/useFeeList'
import { withCustomDefaults } from '@/areas/contracts/rules/customFields'
import { withAgreed } from '@/areas/billPlan/rules/payment'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { turnTo } from '@/components/form/turnTo'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useLatest } from '@/components/form/useLatest'
import { useLookup } from '@/components/form/useLookup'
import { copyOf, filledOf, update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { isLocked } from '@/core/fieldConfig'
import { toast } from '@/core/feedback'
import { isOk, okReply, type CallOptions } from '@/core/request'
import { session } from '@/core/session'
import { verifyPeriodConflict } from '../../api/drafting'
import { viewOwnerRenewal } from '../../api/record'
import { HouseScope, type OwnerMode } from '../../codes'
import { OWNER_MODULE, paymentsOf, usualOwnerFields, type OwnerFields } from '../../rules/fields'
import {
  blankForm,
  formFromView,
  isShared,
  makesBills,
  NO_HOUSE,
  onlyHouseOf,
  renewalOf,
  roomsToWire,
  toPayload,
  yearsWished,
  type OwnerForm,
} from '../../rules/form'
import {
  charged,
  proposedDeposit,
  proposedFees,
  settledTerms,
  usualTerms,
  withoutProposed,
  withPeriod,
  type DraftForm,
  type ProposedTerms,
} from '../../rules/proposals'
import { DELAYED_FOR_ENTERPRISES, delayForEnterprise } from '../../rules/split'
import type { OwnerVariant } from '../../rules/variant'
import type { OwnerFormInput } from '../../screens'
import { useOwner, type OwnerSetting } from './useOwner'
import { useOwnerRent } from './useOwnerRent'

export type OwnerContractDraft = ReturnType<typeof useOwnerForm>

type Plain = Omit<DraftForm, keyof ProposedTerms>

const findBuilding = async (buildingInfoId: string) =>
  (await okReply(listBuildingsForPicker({ fuzzyKeyword: '', buildingInfoId, current: 1, size: 1 })))?.data?.records[0]

/** A contract tells which buildings it covers, and may leave out what they are called. */
async function withName(choice: ChosenBuilding): Promise<ChosenBuilding> {
  const building = choice.address ? undefined : await findBuilding(choice.buildingInfoId)
  return building ? { ...choice, address: buildingName(building) } : choice
}

/** What is on record of a house's certificate. Without it there is nothing to change, or somebody may not see it. */
async function askProperty(id: string, options: CallOptions) {
  const reply = await getPropertyInfo({ id }, { silent: true, ...options })
  return { ...reply, data: isOk(reply) ? { ...blankProperty(), ...filledOf(reply.data ?? {}) } : undefined }
}

/** An owner contract while it is drawn up, and what follows from each change. `storedId`: the contract that it begins with. */
export function useOwnerForm(variant: OwnerVariant, storedId?: string) {
  const { isSettled, isMadeAnew, keepsDocument } = variant
  const isBegun = ref(false)
  const latest = useLatest<string>()
  /** The contract that is renewed or made anew. */
  const stored = shallowRef<OwnerForm>()
  /** That contract, where its rent is of the kind that is chosen now. */
  const alike = () => (stored.value?.contractMode === form.contractMode ? stored.value : undefined)
  /** What that contract says, and for a new one or another kind of rent what the department has set. */
  const terms = computed(() => {
    const before = alike()
    if (!before) return usualTerms(fields.value)
    const splitFeeBearer = before.ownerContractAllocationConfig.airAllocationHandlingFeeBearType
    return { ...before, splitFeeBearer, isStaged: before.stagedList.length > 0 }
  })
  const fixed = () => fields.value.contractMode.contractMode1

  const payday = computed((): Payday =>
    stored.value?.payPattern ? stored.value : defaultPayday(fixed().payPattern.payPatternList),
  )
  const fees = useFeeList(
    () => proposedFees(form, fields.value, stored.value),
    () => form.feeChanges[form.contractMode] ?? [],
    changes => (form.feeChanges[form.contractMode] = [...changes]),
  )

  const ownerSetting = computed((): OwnerSetting => ({
    fields: fields.value,
    isShared: isShared(form),
    isElectronic: form.contractMedium === Medium.electronic,
  }))
  const owner = computed(() => {
    const type = form.ownerType ?? stored.value?.owner.customerType ?? CustomerType.person
    const known = stored.value?.owner.customerType === type ? stored.value.owner : undefined
    return useOwner(
      type,
      form.owners[type],
      () => ownerSetting.value,
      () => known,
    )
  })

  const chosen = reactive<Plain & Partial<ProposedTerms>>({
    ...withoutProposed(blankForm(getNowDay())),
    owners: { [CustomerType.person]: { typed: {} }, [CustomerType.enterprise]: { typed: {} } },
    feeChanges: {},
  })
  /** What was chosen under another department doesn't hold where this one has fixed, hidden or left it out. */
  const isFixedHere = (field: keyof ProposedTerms) =>
    (field === 'isStaged' && isLocked(fixed().customizePaymentPeriod)) ||
    isBillTermFixed(field, fixed(), chosen, () => form.periodMonth)

  const choices: Choices<Plain, ProposedTerms> = useChoices<Plain, ProposedTerms>(
    chosen,
    {
      contractMode: () => stored.value?.contractMode ?? (Number(fields.value.contractMode.default) as OwnerMode),
      ...proposeFrom(settledTerms, () => terms.value),
      deposit: () => proposedDeposit(form, stored.value),
      ...proposeFrom(['payPattern', 'payPatternValue'], () => payday.value),
      otherExpenses: () => fees.lines().map(line => withPeriod(line, form)),
      ...proposeFrom(['contractMedium', 'templateId'], () => medium.proposed.value),
      ...proposeFrom(['certPlatform', 'sendFlg'], () => medium.beside.value),
      owner: () => owner.value.form,
      property() {
        const info = propertyInfo.value?.data
        return info && { info, originIds: info.propertyPicList.map(({ id }) => id) }
      },
    },
    {
      isFixed: field => medium.isUnoffered(field) || (!isSettled && isFixedHere(field)),
      together: [
        ['depositMonth', 'periodMonth'],
        ['payPattern', 'payPatternValue'],
        ['isWholeAllocation', 'wholeAllocationPercent', 'costAllocation'],
      ],
      per: { deposit: () => form.depositMonth, property: () => onlyHouseOf(form) },
      typed: ['deposit', 'splitFeeBearer'],
    },
  )
  const form: DraftForm = choices.form
  const propertyInfo = useLookup(
    () => onlyHouseOf(form),
    (id, options) => (id ? askProperty(id, options) : undefined),
  )
  const deptId = () => (isBegun.value ? rulingDepartment(form.deptId) : undefined)

  const config = useFieldConfig(OWNER_MODULE, deptId, usualOwnerFields, { onLoad: applySettings })
  const fields = computed(() => config.fieldsObj)
  const rent = useOwnerRent(form, () => fields.value, latest)
  const medium = useMedium({
    query() {
      const asked = deptId()
      return asked === undefined ? undefined : { deptId: asked, type: TemplateType.ownerContract }
    },
    settings: () => fields.value.contractMedium,
    start: () => stored.value ?? { contractMedium: Medium.paper, sendFlg: 0 },
    keeps: variant.keepsMedium,
    isLocked: keepsDocument,
    latest,
    form: () => form,
    chosen,
  })

  function applySettings(own: OwnerFields) {
    update(form, withCustomDefaults(form, config.customFieldConfigs, isSettled))
    if (isLocked(own.signType)) form.signType = stored.value?.signType ?? SigningKind.fresh
    if (alike()) return
    const isOffered = paymentsOf(own).offered?.some(
      ({ depositMonth, periodMonth }) => depositMonth === form.depositMonth && periodMonth === form.periodMonth,
    )
    if (isOffered === false) {
      choices.release('periodMonth')
      if (!isShared(form)) toast('付款方式已随门店更新，请核对', 3000)
    }
    void rent.keepUp()
  }
  /** The setting is edited as a whole, but who bears its costs is proposed. */
  const split = () => ({
    ...form.ownerContractAllocationConfig,
    airAllocationHandlingFeeBearType: form.splitFeeBearer,
  })

  function takeHouse(house: HouseEntry) {
    const { houseId, housePid, fullAddress } = house
    update(form, form.houseId && ownPlace(), { houseId, housePid, fullAddress }, careOf(house))
  }

  function takeAddress(fullAddress: string) {
    if (fullAddress === form.fullAddress) return
    // Department and steward were those of the house before.
    update(form, form.houseId && ownPlace(), { houseId: '', housePid: '', fullAddress })
  }

  const noHouses = () => ({ ...NO_HOUSE, buildingFloorRoomList: [], handover: undefined })
  function switchScope(houseScopeType: HouseScope) {
    turnTo(form, form.houseScopeType, houseScopeType, noHouses())
    form.houseScopeType = houseScopeType
  }

  /** A centralized room is signed for as a part of its building. Where it isn't found there, staff choose it themselves. */
  async function takeRoomOfBuilding({ buildingInfoId, houseId, housePid }: RoomPlace) {
    update(form, noHouses(), { houseScopeType: HouseScope.project })
    if (!buildingInfoId) return
    const [building, floors] = await Promise.all([
      findBuilding(buildingInfoId),
      okReply(listFloorsForPicker({ id: buildingInfoId })),
    ])
    const floorList = floors?.data?.floorList ?? []
    // A room that is let by parts is listed as a whole, and one that is let whole needn't name any other.
    const places = floorList.flatMap(floor => floor.roomList.map(room => ({ floor, room })))
    const place = places.find(({ room: { id } }) => id === houseId || id === housePid)
    if (building && place)
      form.buildingFloorRoomList = [toggleRoom(nothingOf(building), floorList, place.floor, place.room)]
  }

  watchEffect(() => {
    if (isShared(form) && delayForEnterprise(form.ownerContractAllocationConfig, form.owner.customerType))
      toast(DELAYED_FOR_ENTERPRISES)
  })

  const coverage = () => {
    const { houseScopeType, houseId, buildingFloorRoomList, beginTime, endTime } = form
    const covered =
      houseScopeType === HouseScope.oneHouse
        ? { houseId }
        : { buildingFloorRoomList: roomsToWire(buildingFloorRoomList) }
    return { houseScopeType, ...covered, beginTime, endTime, id: isMadeAnew ? storedId : undefined }
  }
  const conflict = useLookup(
    () => JSON.stringify(coverage()),
    (_, options) =>
      form.endTime && (form.houseId || form.buildingFloorRoomList.length)
        ? verifyPeriodConflict(coverage(), options)
        : undefined,
  )

  /** False when the contract to begin with couldn't be loaded. */
  async function begin({ house, lead }: OwnerFormInput = {}): Promise<boolean> {
    if (!session.employee.value) await loadEmployee()
    if (storedId) {
      const view = (await okReply(viewOwnerRenewal({ id: storedId })))?.data
      if (!view) return false
      const start = isMadeAnew ? formFromView(view) : renewalOf(view, getNowDay())
      start.buildingFloorRoomList = await Promise.all(start.buildingFloorRoomList.map(withName))
      stored.value = copyOf(start)
      update(form, withoutProposed(start))
      rent.adopt()
    } else update(form, ownPlace())
    if (!isMadeAnew) update(form, ownSignature())
    if (house) takeHouse(house)
    if (house && isCentralized(house)) await takeRoomOfBuilding(house)
    if (lead) {
      update(form.owner, filledOf({ name: lead.name, phone: lead.originPhone, gender: lead.gender }))
      update(form, careOf(lead))
      rent.wishedYears = yearsWished(lead)
    }
    isBegun.value = true
    await config.loaded()
    return true
  }

  /** Once all has followed what was chosen or typed last. */
  async function settled() {
    await config.loaded()
    await rent.keepUp()
    await latest.settled()
  }

  return {
    ...{ form, variant, storedId, config, fields, rent, templates: medium.templates },
    ownerSetting,
    party: owner,
    /** Each kind of owner has data of its own. Only a name that was typed before the kind was chosen is the same. */
    switchOwner(type: CustomerType) {
      const { name } = form.owners[form.owner.customerType].typed
      form.owners[type].typed.name ??= name
      form.ownerType = type
    },
    ...{ begin, takeHouse, takeAddress, switchScope, switchMode: rent.switchMode },
    fees: { ...fees, edit: (lines: readonly ContractFee[]) => fees.edit(lines.map(line => charged(line, form))) },
    /** Undefined where any pair may be chosen. */
    payments() {
      const { offered } = paymentsOf(fields.value)
      return offered && withAgreed(offered, terms.value)
    },
    /** The house is still that of the contract that it began with. */
    hasSameHouse: () => Boolean(form.houseId) && stored.value?.houseId === form.houseId,
    hasConflict: computed(() => conflict.value?.data === 1),
    ...{ settled, keepAsLeft: settled },
    /** A deposit that was held before and is no more has to be paid back. */
    makesBills: () => makesBills(form) || Boolean(stored.value?.deposit),
    split,
    payload: () =>
      toPayload({ ...form, ownerContractAllocationConfig: split() }, fields.value, config.customFieldConfigs, variant),
  }
}
