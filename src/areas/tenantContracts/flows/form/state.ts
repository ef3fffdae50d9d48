import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import type { ContractFee } from '@/areas/billPlan/api'
import { PAID_AT_ONCE, usualFreePosition, AMOUNT_OF_ITS_OWN } from '@/areas/billPlan/codes'
import { later } from '@/areas/billPlan/rules/dates'
import { isBillTermFixed } from '@/areas/billPlan/rules/fixedTerms'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import { CustomerType } from '@/areas/people/codes'
import { TemplateType } from '@/areas/signing/codes'
import { useMedium } from '@/areas/signing/flows/useMedium'
import { useDecision } from '@/components/configured/useDecision'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useLatest } from '@/components/form/useLatest'
import { useLookup } from '@/components/form/useLookup'
import { bizNumberConfigVerifyIsOn } from '@/core/api/configuration'
import { pick } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { isOutOfReach, isPrescribed, isShown, presetOf } from '@/core/fieldConfig'
import type { Fen } from '@/core/money'
import { flag } from '@/core/number'
import type { ContractRecord, ContractView } from '../../api/record'
import { CONTRACT_NUMBER, ContractModel } from '../../codes'
import { emptyForm, type ContractForm } from '../../rules/convert'
import { deductsReservation, tenantsAskForInvoices } from '../../rules/decisions'
import { carriedDeposits, markDeposits } from '../../rules/fees'
import { feeLikeness, followsHouses } from '@/areas/billPlan/rules/fees'
import { fieldDefaults, frameworkFields, moduleMarkOf, presetTexts, type ContractFields } from '../../rules/fields'
import { nobodyEntered, ofContract } from '../../rules/people'
import {
  offeredPayments,
  proposedBearer,
  proposedFees,
  proposedLayout,
  proposedPayday,
  proposedPayment,
  proposedTexts,
  usualFirstBill,
  withoutProposed,
  type DraftForm,
  type ProposedTerms,
  type TermSources,
} from '../../rules/proposedTerms'
import { evenLayout, sidesOf } from '@/areas/billPlan/rules/periods'
import { pricesOf } from '../../rules/rent'
import { rentFields, rentOf, type RentChoice, type RentSources } from '../../rules/rentChoice'
import { isSameContractMonth } from '@/areas/billPlan/rules/rentalPeriod'
import { allowedBegin } from '../../rules/term'
import type { FormVariant } from '../../rules/variant'
import { useFeeList } from '@/areas/billPlan/flows/useFeeList'
import { useParty } from './useParty'

export type FormState = ReturnType<typeof createState>

/** What the form begins with. */
interface Origin {
  start: ContractForm
  /** The contract that is renewed, followed or made anew. */
  view?: ContractView
  /** The contract that a renewal goes on from, also where that renewal is made anew. */
  renewed?: ContractRecord
}

/** What the form has been told since. */
interface Answers extends Pick<RentSources, 'schemes' | 'discounts'> {
  /** The subjects that are deposits. */
  depositIds: readonly string[]
  /** What the houses' property fee comes to. */
  propertyFee?: Fen
}

const idsOf = (houses: readonly { houseId: string }[]) => houses.map(({ houseId }) => houseId).join()

type Plain = Omit<DraftForm, keyof ProposedTerms>

/** What all parts of the form work on. */
export function createState(variant: FormVariant) {
  const origin = shallowReactive<Origin>({ start: emptyForm('') })
  const answers = shallowReactive<Answers>({ schemes: [], depositIds: [] })
  const latest = useLatest<string>()
  /** The rent that is being typed. It is chosen once the user leaves the field. */
  const typing = shallowRef<{ price?: Fen }>()

  const isSameHouse = computed(() => {
    const { view, start } = origin
    return Boolean(view) && idsOf(start.houses) === idsOf(form.houses) && start.fullAddress === form.fullAddress
  })

  const sources = computed((): RentSources => ({
    ...answers,
    regular: pricesOf(form.houses).regular,
    stored: isSameHouse.value ? origin.start : undefined,
  }))

  /** Rent and deposit, if that settled them. */
  function rentBy(choice: RentChoice | undefined) {
    const { reservation, frameworkId, contractFeeBearerDetail, periodMonth, depositMonth } = form
    const settled = { reservation, frameworkId, contractFeeBearerDetail, periodMonth, depositMonth, rentBy: choice }
    return rentOf(settled, sources.value, {
      ...variant,
      showsDiscount: isShown(fields.value.discount),
      depositFollows: Number(fields.value.deposit?.default) !== 0,
    })
  }
  /** What holds unless somebody types another rent. */
  const untyped = computed(() => rentBy(form.rentBy?.by === 'typed' ? undefined : form.rentBy))
  /** A lock can't keep a rent that nobody knows: a house may have no price. */
  const isPriceFixed = () => isOutOfReach(fields.value.price) && untyped.value.price !== undefined
  const rent = computed(() =>
    rentBy(typing.value ? { by: 'typed', periodMonth: form.periodMonth, ...typing.value } : form.rentBy),
  )

  const terms = computed((): TermSources => {
    const { start, renewed } = origin
    const { otherExpenses } = start
    const held = () => carriedDeposits(otherExpenses, renewed?.otherExpenses ?? [], answers.depositIds)
    return {
      start,
      variant,
      isSameHouse: isSameHouse.value,
      carried: variant.carriesFees ? otherExpenses : variant.isMadeAnew ? held() : [],
      fields: fields.value,
      schemes: answers.schemes,
    }
  })

  const fees = useFeeList(
    () => markDeposits(proposedFees(form, terms.value), answers.depositIds, terms.value.carried),
    () => form.feeChanges ?? [],
    changes => (form.feeChanges = [...changes]),
  )
  /** Made anew, a contract about the same houses keeps the fee that it was signed with. */
  const signedFee = (line: ContractFee) =>
    variant.isMadeAnew && isSameHouse.value
      ? origin.start.otherExpenses.find(one => feeLikeness.isSame(one, line))?.price
      : undefined
  const withPropertyFee = (line: ContractFee): ContractFee =>
    followsHouses(line) ? { ...line, price: signedFee(line) ?? answers.propertyFee ?? line.price } : line

  const payment = computed(() => proposedPayment(form, terms.value))
  const offered = computed(() => offeredPayments(terms.value, payment.value))
  const payday = computed(() => proposedPayday(form, terms.value))
  const layout = computed(() => (hasNoRoom() ? evenLayout() : proposedLayout(form, terms.value)))

  /** What the contract says that the form began with, or where it needn't stay, what the department has set. */
  const settledOr = <Value>(field: keyof ContractForm, usual: () => Value) =>
    variant.isSettled ? (origin.start[field] as Value) : usual()

  /** Periods that the terms have no room for. Those that were chosen come back with other terms. */
  const hasNoRoom = () =>
    form.periodMonth === PAID_AT_ONCE || (sidesOf(chosen.zeroRentPeriod).length > 0 && isSameContractMonth(form))

  /** An amount of its own is for staff to fill in, and so is one that follows from nothing. */
  const isDepositFixed = () =>
    isOutOfReach(fields.value.deposit) && form.depositMonth !== AMOUNT_OF_ITS_OWN && rent.value.deposit !== undefined

  /** What nobody can choose just now, whatever was chosen before. */
  const fixed: Partial<Record<keyof ProposedTerms, () => boolean>> = {
    isProduceRentDeposit: () => form.isTmallTrade === 1 || isFramework.value,
    isAllowApplyInvoice: () => !invoices.value.isOffered,
    contractNo: () => isNumbered.value,
    rentalPeriodMode: hasNoRoom,
    zeroRentPeriod: hasNoRoom,
    transactionChannel: () => !variant.isSettled && isPrescribed(fields.value.transactionChannel),
    deposit: () => !variant.isSettled && isDepositFixed(),
  }
  /** The department has fixed, hidden or left it out. */
  const isBillTermSet = (field: keyof ProposedTerms) =>
    isBillTermFixed(
      field,
      { ...fields.value, freePeriodPosition: fields.value.freeOfRent },
      chosen,
      () => form.periodMonth,
    )

  /** What a deposit is filled in for: so many months of these houses' rent, or an amount of its own. */
  const depositKind = () => [form.depositMonth, form.depositMonth !== AMOUNT_OF_ITS_OWN && idsOf(form.houses)]

  /** The department's settings and the houses' prices have had their say. */
  const isReady = ref(false)
  const isBegun = ref(false)
  /** Undefined until the form knows what it starts from. */
  const deptId = () => (isBegun.value ? rulingDepartment(form.deptId) : undefined)
  const askedDeptId = () => (variant.editsSigner ? undefined : deptId())

  const partyOf = (type: CustomerType) =>
    computed(() => {
      const { start } = origin
      const isOfStart = start.signer.customerType === type
      return useParty(type, form.entered.parties[type], {
        // A contract that is made anew keeps its tenant's data, whatever the department has set by now.
        fields: () => (variant.goesOn && isOfStart ? undefined : fields.value),
        known: () =>
          isOfStart
            ? { ...start.signer, ...(!variant.editsSigner && pick(start, ['invoiceInfo'])) }
            : pick(start.signer, ofContract),
        facts: () => form.entered.facts,
        rent: variant.editsSigner ? undefined : () => form.price,
      })
    })
  /** The tenant as a person and as an enterprise. */
  const parties = {
    [CustomerType.person]: partyOf(CustomerType.person),
    [CustomerType.enterprise]: partyOf(CustomerType.enterprise),
  }

  const start = emptyForm(getNowDay())
  const chosen = reactive<Plain & Partial<ProposedTerms>>({
    ...withoutProposed(start),
    entered: nobodyEntered(),
  })
  const choices: Choices<Plain, ProposedTerms> = useChoices<Plain, ProposedTerms>(
    chosen,
    {
      signer: () => parties[form.entered.customerType].value.form,
      invoiceInfo: () => form.signer.invoiceInfo ?? {},
      ...proposeFrom(rentFields, () => rent.value),
      ...proposeFrom(['depositMonth', 'periodMonth'], () => payment.value),
      ...proposeFrom(['payPattern', 'payPatternValue'], () => payday.value),
      ...proposeFrom(['rentalPeriodMode', 'zeroRentPeriod'], () => layout.value),
      ...proposeFrom(presetTexts, () => (variant.isSettled ? origin.start : proposedTexts(terms.value))),
      otherExpenses: () => fees.lines().map(withPropertyFee),
      beginTime: () =>
        settledOr('beginTime', () => {
          const { beginTime } = origin.start
          const allowed = beginTime && allowedBegin(beginTime, fields.value.periodDate, getNowDay())
          // A sublet can't begin before the old tenant has left.
          return variant.keepsHouses ? later(allowed, beginTime) : allowed
        }),
      feeBearer: () => proposedBearer(form, terms.value),
      downPaymentBillDate: () =>
        variant.isSettled && form.signer.customerType === origin.start.signer.customerType
          ? origin.start.downPaymentBillDate
          : usualFirstBill(form.signer, fields.value),
      freePeriodPosition: () => settledOr('freePeriodPosition', () => usualFreePosition(fields.value.freeOfRent)),
      isProduceRentDeposit: () =>
        form.isTmallTrade
          ? 1
          : settledOr('isProduceRentDeposit', () =>
              flag(Number(presetOf(fields.value.isProduceRentDeposit, undefined) ?? 1)),
            ),
      isUseBook: () => settledOr('isUseBook', () => flag(deducts.value)),
      isAllowApplyInvoice: () =>
        invoices.value.isOffered ? settledOr('isAllowApplyInvoice', () => flag(invoices.value.isUsual)) : 0,
      ...proposeFrom(['contractMedium', 'templateId'], () => medium.proposed.value),
      ...proposeFrom(['certPlatform', 'sendFlg'], () => medium.beside.value),
    },
    {
      together: [
        ['depositMonth', 'periodMonth'],
        ['payPattern', 'payPatternValue'],
        ['rentalPeriodMode', 'zeroRentPeriod'],
      ],
      isFixed: field => fixed[field]?.() || medium.isUnoffered(field) || (!variant.isSettled && isBillTermSet(field)),
      per: { deposit: depositKind },
      byLetters: ['deposit', 'beginTime'],
    },
  )
  const form: DraftForm = choices.form

  const numbering = useLookup(
    () => askedDeptId() ?? '',
    (asked, options) =>
      asked ? bizNumberConfigVerifyIsOn({ deptId: asked, mark: CONTRACT_NUMBER }, options) : undefined,
  )
  /** The department's contracts get their numbers by themselves. */
  const isNumbered = computed(() => numbering.value?.data === 1)

  const isFramework = computed(() => form.modelType === ContractModel.framework)
  const config = useFieldConfig(
    () => moduleMarkOf(form.modelType),
    deptId,
    () => fieldDefaults(isFramework.value ? ContractModel.oneHouse : form.modelType),
  )
  const fields = computed((): ContractFields => {
    if (!isFramework.value) return config.fieldsObj
    // Once it is signed, its tenant is corrected by the fields that its detail goes by.
    return variant.editsSigner ? fieldDefaults(ContractModel.framework) : frameworkFields(config.fieldsObj)
  })
  /** The one house of a contract about one. */
  const house = computed(() => (form.modelType === ContractModel.oneHouse ? form.houses[0] : undefined))

  const deducts = useDecision(deductsReservation, askedDeptId)
  const invoices = useDecision(tenantsAskForInvoices, askedDeptId)
  const medium = useMedium({
    query() {
      const asked = askedDeptId()
      return asked === undefined
        ? undefined
        : { deptId: asked, type: TemplateType.tenantContract, tempHouseId: house.value?.houseId }
    },
    settings: () => fields.value.contractMedium,
    start: () => origin.start,
    keeps: variant.keepsMedium,
    isLocked: variant.keepsDocument,
    latest,
    form: () => form,
    chosen,
  })

  return {
    variant,
    form,
    parties,
    isChosen: choices.isChosen,
    /** Goes back to what is proposed. */
    release: choices.release,
    origin,
    answers,
    sources,
    offered,
    untyped,
    isPriceFixed,
    isDepositFixed,
    terms,
    fees,
    typing,
    isBegun,
    isReady,
    deptId,
    isFramework,
    config,
    fields,
    customFields: computed(() => (isFramework.value ? [] : config.customFieldConfigs)),
    house,
    invoices,
    isNumbered,
    templates: medium.templates,
    latest,
  }
}
