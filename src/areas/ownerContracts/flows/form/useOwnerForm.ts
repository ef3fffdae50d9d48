import { careOf, ownPlace, ownSignature, rulingDepartment } from '@/areas/people/flows/ownStaff'
import { computed, reactive, ref, shallowRef, watchEffect } from 'vue'
import { CustomerType } from '@/areas/people/codes'
import { loadEmployee } from '@/areas/accounts/flows/employee'
import type { ContractFee } from '@/areas/billPlan/api'
import { isBillTermFixed } from '@/areas/billPlan/rules/fixedTerms'
import { defaultPayday, type Payday } from '@/areas/billPlan/rules/payday'
import { TemplateType } from '@/areas/signing/codes'
import { useMedium } from '@/areas/signing/flows/useMedium'
import { Medium } from '@/areas/signing/rules/medium'
import { SigningKind } from '@/areas/tenantContracts/codes'
import { useFeeList } from '@/areas/billPlan/flows/useFeeList'
import { withCustomDefaults } from '@/areas/contracts/rules/customFields'
import { paymentsIn } from '@/areas/billPlan/rules/deposit'
import { paymentText, withAgreed } from '@/areas/billPlan/rules/payment'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useLatest } from '@/components/form/useLatest'
import { copyOf, filledOf, update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { isLocked } from '@/core/fieldConfig'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { session } from '@/core/session'
import { viewOwnerRenewal } from '../../api/record'
import type { OwnerMode } from '../../codes'
import { OWNER_MODULE, usualOwnerFields, type OwnerFields } from '../../rules/fields'
import {
  blankForm,
  formFromView,
  isShared,
  makesBills,
  onlyHouseOf,
  renewalOf,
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
import { useScope, withName } from './useScope'

export type OwnerContractDraft = ReturnType<typeof useOwnerForm>

type Plain = Omit<DraftForm, keyof ProposedTerms>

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
      property: () => scope.property(),
    },
    {
      isFixed: field => medium.isUnoffered(field) || (!isSettled && isFixedHere(field)),
      together: [
        ['depositMonth', 'periodMonth'],
        ['payPattern', 'payPatternValue'],
        ['isWholeAllocation', 'wholeAllocationPercent', 'costAllocation'],
      ],
      per: { deposit: () => form.depositMonth, property: () => onlyHouseOf(form) },
      byLetters: ['deposit', 'splitFeeBearer'],
    },
  )
  const form: DraftForm = choices.form
  const scope = useScope(form, isMadeAnew ? storedId : undefined)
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
    const { offered } = paymentsIn(own.contractMode.contractMode1.depositPeriodType)
    if (offered && !offered.some(payment => paymentText(payment) === paymentText(form))) {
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

  watchEffect(() => {
    if (isShared(form) && delayForEnterprise(form.ownerContractAllocationConfig, form.owner.customerType))
      toast(DELAYED_FOR_ENTERPRISES)
  })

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
    if (house) await scope.begin(house)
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
    ...{ form, variant, storedId, config, fields, scope, rent, templates: medium.templates },
    ...{ begin, settled, keepAsLeft: settled },
    ownerSetting,
    party: owner,
    /** Each kind of owner has data of its own. Only a name that was typed before the kind was chosen is the same. */
    switchOwner(type: CustomerType) {
      const { name } = form.owners[form.owner.customerType].typed
      form.ownerType = type
      if (name && !form.owner.name) form.owner.name = name
    },
    fees: { ...fees, edit: (lines: readonly ContractFee[]) => fees.edit(lines.map(line => charged(line, form))) },
    /** Undefined where any pair may be chosen. */
    payments() {
      const { offered } = paymentsIn(fields.value.contractMode.contractMode1.depositPeriodType)
      return offered && withAgreed(offered, terms.value)
    },
    /** The house is still that of the contract that it began with. */
    hasSameHouse: () => Boolean(form.houseId) && stored.value?.houseId === form.houseId,
    /** A deposit that was held before and is no more has to be paid back. */
    makesBills: () => makesBills(form) || Boolean(stored.value?.deposit),
    split,
    payload: () =>
      toPayload({ ...form, ownerContractAllocationConfig: split() }, fields.value, config.customFieldConfigs, variant),
  }
}
