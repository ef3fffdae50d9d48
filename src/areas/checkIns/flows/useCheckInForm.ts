import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { dayAfterLeaving, later } from '@/areas/billPlan/rules/dates'
import type { CheckInFee } from '@/areas/fees/api'
import { isDeposit, subjectsOf } from '@/areas/fees/rules/subjects'
import type { PropertyDelivery } from '@/areas/handover/api'
import { getOtherExpenses, type HouseEntry } from '@/areas/houses/api/houses'
import type { ContractHouseEntry } from '@/areas/houses/api/links'
import type { HouseFee } from '@/areas/houses/rules/prices'
import { CertificateKind, CustomerType } from '@/areas/people/codes'
import { verifyIdCard } from '@/areas/people/flows/identity'
import type { Held } from '@/areas/people/flows/usePerson'
import { pickReservation } from '@/areas/reservations/flows/pickReservation'
import { feesAgreedIn } from '@/areas/reservations/rules/record'
import { listEContractTemplates } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { isHouseFull } from '@/areas/tenantContracts/flows/checks'
import { loadHouse } from '@/areas/tenantContracts/flows/houseSearch'
import { reservedTerms } from '@/areas/tenantContracts/rules/rentChoice'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useKeptDraft } from '@/components/form/useDraft'
import { useLatest } from '@/components/form/useLatest'
import { useLookup } from '@/components/form/useLookup'
import { listFeeSubjectWithoutRentalFee } from '@/core/api/dictionaries'
import { copyOf, pick } from '@/core/copy'
import { formatDate, getNowDay } from '@/core/date'
import { depositGroup } from '@/core/dictionaries'
import { toast, withLoading } from '@/core/feedback'
import { isLocked, isPrescribed, isRequired, presetCode } from '@/core/fieldConfig'
import { isOk, okReply } from '@/core/request'
import { session } from '@/core/session'
import { viewCheckIn, type CheckInPayload, type CheckInRecord } from '../api'
import { MONTHLY } from '../codes'
import { fromStayFields, usualFields } from '../rules/fields'
import {
  attachmentsOf,
  carriedFees,
  carriedOver,
  contractOf,
  endFrom,
  fromRecord,
  newForm,
  reservedBy,
  settledBy,
  type CheckInForm,
  type Days,
  type Reserved,
  type Typed,
} from '../rules/form'
import { toPayload } from '../rules/payload'
import { isEnterprise, type Person } from '../rules/person'
import type { CheckInFormInput } from '../screens'
import { loadCheckInFields, loadStayFields } from './fields'
import { askHolders, obstacleOf, type Holders } from './holders'
import { useOccupant } from './useOccupant'
import { useStayFees, type FeeChanges } from './useStayFees'

export type CheckInMode = 'new' | 'resubmit' | 'changeRoom'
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
  contract: string | undefined
  /** As what they move in, where that was chosen. */
  type: CustomerType | undefined
  /** Who moves in, by the reservation that names them and as what: whoever holds another one is somebody else. */
  people: Record<string, Held<Person>>
  fees: FeeChanges | undefined
  delivery: PropertyDelivery | undefined
}
type Proposed = Omit<CheckInForm, 'delivery'>

const carriedFields = [
  ...(['id', 'refused', 'coResidents', 'periodMonth', 'settlementDay', 'settlementMonth', 'prePayDays'] as const),
  ...(['followRentPrice', 'isAutoSettlement', 'addExplanation', 'signEmpId', 'signEmpName', 'signTime'] as const),
]

/** A registration with what follows from each choice; `CheckInSections` draws it. `isApplied`: it carries out an application. */
export function useCheckInForm(mode: CheckInMode, start: CheckInStart, { isApplied = false } = {}) {
  const chosen = reactive<Acts & Partial<Proposed>>({
    ...{ place: undefined, contract: undefined, type: undefined, people: {}, fees: undefined, delivery: undefined },
  })
  // The records may have changed since the form was left.
  const about = [start.house?.houseId, start.reservation?.id, start.deptId, start.checkInId]
  const restore = useKeptDraft(`stay/${mode}/${about.join('/')}`, chosen)
  const latest = useLatest<'contracts' | 'shares'>()
  const isReady = ref(false)
  const isHouseFixed = ref(false)

  const fields = shallowRef(usualFields())
  /** The check-in that is sent anew, or left. */
  const saved = shallowRef<CheckInRecord>()
  /** What the house charges to which an application leads. */
  const houseFees = shallowRef<HouseFee[]>([])
  /** Deposits are paid back with the old stay, and due again with the new one. */
  const isDue = shallowRef<(fee: CheckInFee) => boolean>(() => false)
  /** Who holds the house. */
  const holders = shallowRef<Holders>()

  /** What settings and saved check-in say, whatever the house. */
  const basis = computed((): CheckInForm => {
    const { value: settings } = fields
    const usual = newForm(settings, getNowDay(), session.employee.value)
    if (!saved.value) return usual
    const carried = (mode === 'resubmit' ? fromRecord : carriedOver)(saved.value, settings)
    return { ...usual, ...carried, ...(settings.terms && settledBy(settings.terms, saved.value)) }
  })
  const reservation = () => start.reservation ?? chosen.place?.reservation
  const agreedTerms = computed(() => {
    const terms = reservation()
    return terms && reservedTerms(terms, form.house?.actualPrice)
  })
  const contract = computed(() => contractOf(form))

  const typeOf = () => chosen.type ?? basis.value.person.customerType ?? CustomerType.person
  const personKey = () => [reservation()?.id, typeOf()].join('/')
  function knownPerson(): Partial<Person> {
    const { person } = basis.value
    const { customerType = CustomerType.person } = person
    const reserved = reservation()
    const type = typeOf()
    if (type === customerType) return reserved ? reservedBy(reserved) : person
    const usual = presetCode<CertificateKind>(fields.value.checkInInfo.idType) ?? CertificateKind.identityCard
    const idType = type === CustomerType.enterprise ? CertificateKind.creditCode : usual
    return { ...pick(person, ['id', 'templateId']), customerType: type, idType }
  }
  const occupant = computed(() =>
    useOccupant(
      chosen.people[personKey()] ?? { typed: {} },
      () => ({ identity: fields.value.checkInInfo, details: fields.value.checkInMoreInfo }),
      knownPerson,
    ),
  )

  const firstDay = () =>
    mode === 'changeRoom' && saved.value ? dayAfterLeaving(getNowDay(), formatDate(saved.value.beginTime)) : getNowDay()
  /** The days of a check-in go with its contract. */
  const keepsDays = () => saved.value && (!contract.value || contract.value.bizId === saved.value.contractId)
  const isResubmitted = () => mode === 'resubmit' && saved.value

  function proposedHouse(): HouseEntry | undefined {
    const { house, reservation: reserved } = start
    return house ?? (reserved?.houseId ? { ...reserved, fullAddress: reserved.houseAddress } : basis.value.house)
  }
  function proposedContract(): string {
    const { contracts, isKnown } = holders.value ?? { contracts: [] }
    const former = basis.value.contractId
    if (!isKnown) return former
    const meant = [chosen.contract, former].find(id => id && contracts.some(({ bizId }) => bizId === id))
    const [first, second] = contracts
    return meant ?? (first && !second && !first.disabled ? first.bizId : '')
  }
  function proposedBegin(): string {
    if (isResubmitted() && keepsDays()) return basis.value.beginTime
    if (contract.value) return later(firstDay(), formatDate(contract.value.beginTime))
    return formatDate(reservation()?.signDate) || firstDay()
  }
  function proposedEnd(): string {
    if (!keepsDays()) return ''
    if (isResubmitted() || isApplied) return basis.value.endTime
    const endTime = endFrom(form.beginTime, saved.value!)
    return contract.value && endTime > formatDate(contract.value.endTime) ? '' : endTime
  }
  /** Under a contract, 0 says that its lessee pays, which tells nothing of a house without it. */
  const agreed = (amount: Typed) => amount || (form.contractId === (saved.value?.contractId ?? '') ? amount : undefined)
  function proposedPrice(): Typed {
    const { price, periodMonth } = basis.value
    const present = periodMonth === form.periodMonth ? agreed(price) : undefined
    // What is paid at once is the price of these very days, and no list has it.
    if (form.periodMonth !== MONTHLY) return isResubmitted() ? present : undefined
    const listed = holders.value && !form.contracts.length ? form.house?.actualPrice : undefined
    // 0: none was agreed
    return agreedTerms.value?.price || (present ?? listed)
  }
  /** The house's department doesn't have it. Where it has none, a required one stays: there is nothing else to choose. */
  function lacksTemplate(wanted: string | null | undefined): boolean {
    const offered = templates.value?.data
    if (!wanted || !offered || wanted === basis.value.refused?.templateId) return false
    return offered.length ? !offered.some(({ id }) => id === wanted) : !isRequired(fields.value.convention)
  }

  /** The fees with the days that they were made for. */
  const ownFees = computed((): [CheckInFee[], Days] => {
    if (mode !== 'changeRoom' || isApplied || !saved.value) return [basis.value.otherFeeList, basis.value]
    const beginTime = firstDay()
    const endTime = endFrom(beginTime, saved.value)
    return [carriedFees(saved.value, beginTime, isDue.value), { beginTime, endTime }]
  })
  /** The shares of a check-in that is sent anew hold on as long as its contract does, where its record tells them. */
  function keepsShares(): boolean {
    if (!isResubmitted() || form.contractId !== (saved.value!.contractId ?? '')) return false
    return !form.contractId || saved.value!.priceBearPercent !== undefined
  }

  /** A locked day that came empty can be chosen all the same. */
  const keepsDay = computed(() => isLocked(fields.value.terms?.settlementDay) && !!basis.value.settlementDay)

  const choices: Choices<Acts, Proposed> = useChoices<Acts, Proposed>(
    chosen,
    {
      ...proposeFrom(carriedFields, () => basis.value),
      house: () => chosen.place?.house ?? proposedHouse(),
      contracts: () => holders.value?.contracts ?? [],
      contractId: proposedContract,
      reservationId: () => reservation()?.id,
      person: () => occupant.value.form,
      beginTime: proposedBegin,
      endTime: proposedEnd,
      price: proposedPrice,
      deposit: () => agreedTerms.value?.deposit || agreed(basis.value.deposit),
      priceBearPercent: () => (keepsShares() ? saved.value!.priceBearPercent : fees.rentShare()),
      otherFeeList: () => fees.lines.value,
      attachments: () =>
        mode === 'changeRoom' && !isApplied && saved.value ? attachmentsOf(saved.value) : basis.value.attachments,
      templateId() {
        const { convention } = fields.value
        // One that is sent anew may be from before the company asked for it.
        const wanted = basis.value.templateId || (isRequired(convention) && convention.default) || ''
        return lacksTemplate(wanted) ? '' : wanted
      },
    },
    {
      together: [['signEmpId', 'signEmpName']],
      // A month's rent isn't the price of a whole stay.
      per: { price: () => form.periodMonth },
      isFixed(field) {
        if (field === 'templateId') return lacksTemplate(chosen.templateId)
        if (field === 'settlementDay') return keepsDay.value
        // What settles by itself does so month by month.
        const isOfMode = field === 'isAutoSettlement' || (field === 'periodMonth' && !!basis.value.isAutoSettlement)
        return isOfMode && isLocked(fields.value.terms?.settlementMode)
      },
    },
  )
  const { form } = choices
  const templates = useLookup(
    () => form.house?.deptId ?? '',
    (deptId, options) => listEContractTemplates({ deptId, type: TemplateType.checkIn }, options),
  )
  const conventions = computed(() => {
    const { templateId: id = '', templateName: name = '入住公约' } = form.refused ?? {}
    const listed = templates.value?.data ?? []
    // One that was chosen earlier stays, though no more are made of it.
    const offered = id && listed.length && !listed.some(one => one.id === id) ? [...listed, { id, name }] : listed
    return !offered.length || isRequired(fields.value.convention) ? offered : [{ id: '', name: '无需签署' }, ...offered]
  })
  const isConventionLocked = computed(() => {
    const { convention } = fields.value
    return isRequired(convention)
      ? isPrescribed(convention) && !lacksTemplate(convention.default)
      : isLocked(convention)
  })
  const fees = useStayFees(chosen, latest, {
    stay: () => form,
    own: () => ownFees.value,
    ofHouse() {
      const reserved = reservation()
      return reserved?.otherExpenseList ? feesAgreedIn(reserved) : houseFees.value
    },
    keepsShares,
  })

  const lookUpHolders = (houseId: string) =>
    latest.run('contracts', askHolders(houseId, start.checkInId), found => (holders.value = found))
  watch(
    () => form.house?.houseId,
    houseId => {
      holders.value = undefined
      if (houseId) void lookUpHolders(houseId)
    },
    // At once: a save waits for what is under way.
    { immediate: true, flush: 'sync' },
  )

  /** False when they didn't come: the new stay would lack its deposits. */
  async function loadDeposits(): Promise<boolean> {
    const reply = await listFeeSubjectWithoutRentalFee(undefined, { silent: true }).catch(() => undefined)
    const deposits = subjectsOf(reply?.data ?? []).filter(isDeposit)
    isDue.value = fee => fee.feeSubjectLable === depositGroup || deposits.some(({ id }) => id === fee.feeSubjectId)
    return reply !== undefined
  }

  async function loadHouseFees({ houseId }: HouseEntry) {
    const reply = await getOtherExpenses({ houseId }).catch(() => undefined)
    houseFees.value = (isOk(reply) && reply?.data?.otherExpenses) || []
    if (!isOk(reply)) toast(reply?.msg || '未能带入房源的其他费用')
  }

  /** An application may name no house. The one that is picked brings its department's terms; false when they didn't come. */
  async function followPicked(house: HouseEntry): Promise<boolean> {
    const terms = await loadStayFields(house.deptId).catch(() => undefined)
    if (!terms) return false
    fields.value = fromStayFields(terms)
    await loadHouseFees(house)
    return true
  }

  /** False when the settings, the saved check-in or what it carries over didn't come. */
  async function begin(): Promise<boolean> {
    const { checkInId, deptId } = start
    const [settings, record, knowsDeposits] = await Promise.all([
      (isApplied ? loadStayFields(deptId).then(fromStayFields) : loadCheckInFields(deptId)).catch(() => undefined),
      checkInId ? okReply(viewCheckIn({ id: checkInId })) : undefined,
      mode !== 'changeRoom' || isApplied || loadDeposits(),
      isApplied && start.house && loadHouseFees(start.house),
    ])
    if (!settings || !knowsDeposits || (checkInId && !record?.data)) return false
    fields.value = settings
    saved.value = record?.data
    isHouseFixed.value = !!proposedHouse()
    chosen.people[personKey()] ??= { typed: {} }
    restore()
    if (isApplied && chosen.place && !(await followPicked(chosen.place.house))) return false
    await latest.settled()
    return (isReady.value = true)
  }

  /** Whether to go on with somebody who has a home already, while that is open. */
  let question: Promise<boolean> | undefined

  /** Waits for what is still being asked, and answers the request unless `check` objects. */
  async function finish(check: () => boolean): Promise<CheckInPayload | undefined> {
    await latest.settled()
    if (question && !(await question)) return undefined
    if (form.house && !holders.value?.isKnown) {
      await lookUpHolders(form.house.houseId)
      await latest.settled()
      const found = holders.value
      if (!found?.isKnown) return undefined
      const news = form.contracts.length ? '已载入房源的合同，请核对后再提交' : obstacleOf(found)
      if (news) return void toast(news)
    }
    if (!(await fees.completeShares())) return undefined
    if (!check()) return undefined
    const { house, contractId, coResidents } = form
    // They may have been named before the house was chosen. Whoever is sent anew may hold places there already.
    const newcomers = mode === 'resubmit' ? 0 : coResidents.length
    const people = { houseId: house!.houseId, contractId, togetherList: newcomers }
    if (newcomers && (await withLoading(isHouseFull(people)))) return undefined
    const payload = toPayload(form, getNowDay())
    const { idType, idNo } = payload
    const { terms, checkInInfo } = fields.value
    const isAsked = terms && isRequired(checkInInfo.idNo) && Number(idType) === CertificateKind.identityCard
    if (isAsked && !(await withLoading(verifyIdCard(idNo)))) return undefined
    return payload
  }

  return {
    ...{ mode, isApplied, form, fields, isReady, isHouseFixed, conventions, isConventionLocked },
    ...{ keepsDay, fees, begin, finish },
    obstacle: computed(() => holders.value && obstacleOf(holders.value)),
    person: computed(() => occupant.value.form),
    takePerson: (...record: Parameters<typeof occupant.value.take>) => occupant.value.take(...record),
    waitFor: (asked: Promise<boolean>) => void (question = asked.finally(() => (question = undefined))),
    /** Each type has its own data. Whoever moves in usually acts for the enterprise too, until another number is entered. */
    switchType(type: CustomerType) {
      const { phone } = form.person
      chosen.type = type
      chosen.people[personKey()] ??= { typed: { phone } }
    },
    /** A house that the user picks may be held by a reservation, which the stay then takes up. */
    async chooseHouse(picked: HouseEntry) {
      // Its row may tell no more than who rents it.
      const loaded = picked.deptId ? undefined : withLoading(loadHouse(picked.houseId, picked)).catch(() => undefined)
      const house: HouseEntry = (await loaded) ?? picked
      const asks = mode === 'new' && !start.reservation
      const reserved = asks ? await pickReservation(house, '入住', '不使用预定，直接入住') : null
      if (reserved === undefined) return
      if (isApplied && !(await withLoading(followPicked(house)))) return
      // Whoever moves comes from another house, though the form has none yet.
      const isAnother = (form.house ?? saved.value) && form.house?.houseId !== house.houseId
      const { price, followRentPrice } = form
      const entered = isEnterprise(form.person) ? { typed: {} } : copyOf(chosen.people[personKey()]!)
      chosen.place = { house, reservation: reserved ?? undefined }
      // Only people reserve.
      if (reserved) chosen.type = CustomerType.person
      if (!chosen.people[personKey()]) {
        chosen.people[personKey()] = entered
        if (reserved) occupant.value.take(reservedBy(reserved))
      }
      const keepsRent = isAnother && price && price === form.price && price !== house.actualPrice
      if (keepsRent && !followRentPrice) toast('入住租金仍是之前填写的金额，请按新房源核对', 3000)
    },
    payBy: (periodMonth: number) => void (form.periodMonth = periodMonth),
    chooseContract: ({ bizId }: ContractHouseEntry) => void (chosen.contract = bizId),
  }
}
