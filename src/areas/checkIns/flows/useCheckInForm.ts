import { computed, reactive, shallowRef } from 'vue'
import { dayAfterLeaving, later } from '@/areas/billPlan/rules/dates'
import type { CheckInFee } from '@/areas/fees/api'
import { isDeposit, subjectsOf, type FeeSubject } from '@/areas/fees/rules/subjects'
import type { PropertyDelivery } from '@/areas/handover/api'
import { getOtherExpenses, type HouseEntry } from '@/areas/houses/api/houses'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { verifyIdCard } from '@/areas/people/flows/identity'
import type { Held } from '@/areas/people/flows/usePerson'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import { feesAgreedIn } from '@/areas/reservations/rules/record'
import { listEContractTemplates } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { loadHouse } from '@/areas/tenantContracts/flows/houseSearch'
import { reservedTerms } from '@/areas/tenantContracts/rules/rentChoice'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useDraft } from '@/components/form/useDraft'
import { useLookup } from '@/components/form/useLookup'
import { STILL_LOADING } from '@/components/form/useSubmit'
import { forHolders, useRecord } from '@/components/frame/useRecord'
import { listFeeSubjectWithoutRentalFee } from '@/core/api/dictionaries'
import { pick } from '@/core/copy'
import { formatDate, getNowDay } from '@/core/date'
import { toast, withLoading } from '@/core/feedback'
import { isLocked, isRequired } from '@/core/fieldConfig'
import type { Envelope } from '@/core/request'
import { session } from '@/core/session'
import { viewCheckIn, type CheckInPayload, type CheckInRecord } from '../api'
import { MONTHLY } from '../codes'
import { contractOf, newForm, reservedBy, type CheckInForm, type Reserved, type Typed } from '../rules/form'
import { toPayload } from '../rules/payload'
import type { Person } from '../rules/person'
import type { CheckInFormInput } from '../screens'
import { useRegistrationFields } from './fields'
import { askHolders } from './holders'
import { checkInVariants, type CheckInVariant, type CheckInVariantName } from './variants'
import { useOccupant } from './useOccupant'
import { useStayFees, type FeeChanges } from './useStayFees'

export type CheckInDraft = ReturnType<typeof useCheckInForm>

export interface CheckInStart extends CheckInFormInput {
  deptId?: string
  /** The check-in that is submitted anew, or that moves. */
  checkInId?: string
}

/** What people do in the form besides writing into its fields. */
interface Acts {
  /** The house that was picked, with the reservation that the stay takes up. */
  place: { house: HouseEntry; reservation?: Reserved } | undefined
  /** As what they move in, where that was chosen. */
  type: CustomerType | undefined
  /** Who moves in: each type has its own data. */
  people: Record<CustomerType, Held<Person>>
  fees: FeeChanges | undefined
  delivery: PropertyDelivery | undefined
}
type Proposed = Omit<CheckInForm, 'delivery'>

const carriedFields = [
  ...(['id', 'refused', 'coResidents', 'periodMonth', 'settlementDay', 'settlementMonth', 'prePayDays'] as const),
  ...(['followRentPrice', 'isAutoSettlement', 'addExplanation', 'attachments'] as const),
  ...(['signEmpId', 'signEmpName', 'signTime'] as const),
]

/** A registration with what follows from each choice; `CheckInSections` draws it. */
export function useCheckInForm(name: CheckInVariantName, start: CheckInStart) {
  const variant: CheckInVariant = checkInVariants[name]
  const holder = start.reservation && reservedBy(start.reservation)
  const chosen = reactive<Acts & Partial<Proposed>>({
    ...{ place: undefined, type: undefined, fees: undefined, delivery: undefined },
    people: { [CustomerType.person]: { typed: {}, holder }, [CustomerType.enterprise]: { typed: {} } },
  })
  const about = [start.house?.houseId, start.reservation?.id, start.deptId, start.checkInId]
  useDraft(`registration/${name}/${about.join('/')}`, chosen)

  const { fields, loaded } = useRegistrationFields(
    start.deptId,
    variant.isApplied && (() => chosen.place?.house.deptId),
  )
  /** The check-in that is sent anew, or left. */
  const saved = shallowRef<CheckInRecord>()
  /** Deposits are paid back with the old stay, and due again with the new one. */
  const deposits = shallowRef<FeeSubject[]>([])
  const isDue = (fee: CheckInFee) => deposits.value.some(({ id }) => id === fee.feeSubjectId)

  /** What settings and saved check-in say, whatever the house. */
  const basis = computed((): CheckInForm => {
    const { value: settings } = fields
    const usual = newForm(settings, getNowDay(), session.employee.value)
    if (!saved.value) return usual
    const beginTime = dayAfterLeaving(usual.beginTime, formatDate(saved.value.beginTime))
    return { ...usual, beginTime, ...variant.takesOver(saved.value, settings, beginTime, isDue) }
  })
  const reservation = () => start.reservation ?? chosen.place?.reservation
  const agreedTerms = computed(() => {
    const terms = reservation()
    return terms && reservedTerms(terms, form.house?.actualPrice)
  })
  const contract = computed(() => contractOf(form))

  const typeOf = () => chosen.type ?? basis.value.person.customerType ?? CustomerType.person
  function knownPerson(): Partial<Person> {
    const { person } = basis.value
    const type = typeOf()
    if (type === (person.customerType ?? CustomerType.person)) return person
    const idType = type === CustomerType.enterprise ? CertificateKind.creditCode : undefined
    return { ...pick(person, ['id', 'templateId']), customerType: type, idType }
  }
  const occupant = computed(() =>
    useOccupant(
      chosen.people[typeOf()],
      () => ({ identity: fields.value.checkInInfo, details: fields.value.checkInMoreInfo }),
      knownPerson,
      typeOf(),
    ),
  )

  function proposedHouse(): HouseEntry | undefined {
    const { house, reservation: reserved } = start
    return house ?? (reserved?.houseId ? { ...reserved, fullAddress: reserved.houseAddress } : basis.value.house)
  }
  function proposedContract(): string {
    const { contractId: former } = basis.value
    if (form.contracts.some(({ bizId }) => bizId === former)) return former
    const [only, another] = form.contracts
    return only && !another && !only.disabled ? only.bizId : ''
  }
  /** The days of a check-in go with its contract, and its share of the rent. */
  const keepsContract = () => !contract.value || contract.value.bizId === saved.value?.contractId
  function proposedBegin(): string {
    const { refused, beginTime } = basis.value
    if (!contract.value) return formatDate(reservation()?.signDate) || beginTime
    return later(refused && !keepsContract() ? getNowDay() : beginTime, formatDate(contract.value.beginTime))
  }
  /** Under a contract, 0 says that its lessee pays, which tells nothing of a house without it. */
  const agreed = (amount: Typed) => amount || (form.contractId === (saved.value?.contractId ?? '') ? amount : undefined)
  /** What the house costs where no contract says so. What is paid at once is the price of these very days, and no list has it. */
  const listedPrice = computed(() =>
    form.periodMonth === MONTHLY && !form.contracts.length ? form.house?.actualPrice : undefined,
  )
  function proposedPrice(): Typed {
    const { price, periodMonth } = basis.value
    const reserved = form.periodMonth === MONTHLY && agreedTerms.value?.price
    // 0: none was agreed
    return reserved || ((periodMonth === form.periodMonth ? agreed(price) : undefined) ?? listedPrice.value)
  }

  const choices: Choices<Acts, Proposed> = useChoices<Acts, Proposed>(
    chosen,
    {
      ...proposeFrom(carriedFields, () => basis.value),
      house: () => chosen.place?.house ?? proposedHouse(),
      contracts: () => holders.value?.data?.contracts ?? [],
      contractId: proposedContract,
      reservationId: () => reservation()?.id,
      person: () => occupant.value.form,
      beginTime: proposedBegin,
      endTime: () => (keepsContract() ? basis.value.endTime : ''),
      price: proposedPrice,
      deposit: () => agreedTerms.value?.deposit || agreed(basis.value.deposit),
      priceBearPercent: () => fees.rentShare() ?? (keepsContract() ? basis.value.priceBearPercent : undefined),
      otherFeeList: () => fees.lines.value,
      templateId: () => (isOffered(basis.value.templateId) ? basis.value.templateId : ''),
    },
    {
      together: [['signEmpId', 'signEmpName']],
      per: {
        // A month's rent isn't the price of a whole stay.
        price: () => form.periodMonth,
        contractId: () => form.house?.houseId,
      },
      isFixed: field => field === 'templateId' && !isOffered(chosen.templateId),
    },
  )
  const { form } = choices
  /** Who holds the house; undefined until that is known. */
  const holders = useLookup(
    () => form.house?.houseId ?? '',
    (houseId, options) => (houseId ? askHolders(houseId, start.checkInId, options) : undefined),
  )
  const templates = useLookup(
    () => form.house?.deptId ?? '',
    (deptId, options) => listEContractTemplates({ deptId, type: TemplateType.checkIn }, options),
  )
  /** Those of the house's department, which needn't have the one that the settings name. */
  const conventions = computed(() => {
    const listed = templates.value?.data ?? []
    return !templates.value || isRequired(fields.value.convention) ? listed : [{ id: '', name: '无需签署' }, ...listed]
  })
  const isOffered = (wanted: string | null | undefined) =>
    !conventions.value.length || conventions.value.some(({ id }) => id === wanted)

  const houseFees = useLookup(
    () => (variant.isApplied && form.house?.houseId) || '',
    (houseId, options) => (houseId ? getOtherExpenses({ houseId }, options) : undefined),
  )
  const fees = useStayFees(chosen, {
    stay: () => form,
    own: () => basis.value,
    ofHouse() {
      const reserved = reservation()
      return reserved?.otherExpenseList ? feesAgreedIn(reserved) : (houseFees.value?.data?.otherExpenses ?? [])
    },
  })

  async function load(): Promise<Envelope<true>> {
    const { checkInId } = start
    const [{ data, ...reply }, subjects] = await Promise.all([
      checkInId ? viewCheckIn({ id: checkInId }) : { code: 200, data: undefined },
      variant.isMove ? listFeeSubjectWithoutRentalFee(undefined, { silent: true }) : undefined,
      loaded(),
    ])
    if (checkInId && !data) return reply
    saved.value = data
    deposits.value = subjectsOf(subjects?.data ?? []).filter(isDeposit)
    return { ...reply, data: true }
  }
  const record = useRecord(forHolders(variant.marks, variant.title, load))

  /** Whether to go on with somebody who has a home already, while that is open. */
  let question: Promise<boolean> | undefined

  /** Answers the request once `check` lets it. */
  async function finish(check: () => boolean): Promise<CheckInPayload | undefined> {
    if (question && !(await question)) return undefined
    // The connection was lost: the stay might belong to a contract, which bears a share.
    if (form.house && !(holders.value && fees.haveShares())) return void toast(STILL_LOADING)
    if (!check()) return undefined
    const payload = toPayload(form, getNowDay())
    const { idType, idNo } = payload
    const { terms, checkInInfo } = fields.value
    const isAsked = terms && isRequired(checkInInfo.idNo) && Number(idType) === CertificateKind.identityCard
    return isAsked && !(await withLoading(verifyIdCard(idNo))) ? undefined : payload
  }

  return {
    ...{ variant, form, fields, record, conventions, listedPrice, fees, finish },
    isHouseFixed: computed(() => !!proposedHouse()),
    isConventionLocked: computed(() => isLocked(fields.value.convention) && isOffered(basis.value.templateId)),
    obstacle: computed(() => holders.value?.data?.obstacle),
    person: computed(() => occupant.value.form),
    takePerson: (chosen: Partial<Person>) => occupant.value.take(chosen),
    waitFor: (asked: Promise<boolean>) => void (question = asked.finally(() => (question = undefined))),
    /** Whoever moves in usually acts for the enterprise too, until another number is entered. */
    switchType(type: CustomerType) {
      const { phone } = form.person
      chosen.type = type
      form.person.phone ||= phone
    },
    /** A house that the user picks may be held by a reservation, which the stay then takes up. */
    async chooseHouse(picked: HouseEntry) {
      // Its row may tell no more than who rents it.
      const house = picked.deptId ? picked : ((await withLoading(loadHouse(picked.houseId, picked))) ?? picked)
      const asks = !variant.isMove && !start.reservation
      const reservation = asks ? await pickReservation(house, 'moveIn') : null
      if (reservation === undefined) return
      const former = form.house ?? saved.value
      const { price, followRentPrice } = form
      // Whoever holds a reservation leaves the form with it.
      if (chosen.place?.reservation) chosen.people[CustomerType.person] = { typed: {} }
      chosen.place = { house, reservation: reservation ?? undefined }
      const isOther = former && former.houseId !== house.houseId
      if (isOther && price && price === form.price && price !== house.actualPrice && !followRentPrice)
        toast('入住租金仍是之前填写的金额，请按新房源核对', 3000)
      if (!reservation) return
      // Only people reserve.
      chosen.type = CustomerType.person
      occupant.value.takeHolder(reservedBy(reservation))
    },
  }
}
