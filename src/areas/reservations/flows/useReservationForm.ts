/*
 * Holds a reservation while it is filled in and proposes whatever the user hasn't chosen. The
 * user's choices live in `chosen`, which is also the draft; proposals come from the department's
 * fields and decisions, a refused reservation and the house's rent. `form` joins the two, while
 * `holder` and `terms` do the same for their parts. `start` has to run first, because there is no
 * department to go by until `isBegun` is set. `choose` then changes the house, and `whole` gathers
 * everything for sending.
 */
import { computed, reactive } from 'vue'
import type { ContractFee } from '@/areas/billPlan/api'
import { paymentOf } from '@/areas/fees/flows/paymentOf'
import { listPayPeriodOtherFee, type HouseEntry } from '@/areas/houses/api/houses'
import { ChooseType } from '@/areas/houses/codes'
import type { ChosenHouse } from '@/areas/houses/rules/houseSearch'
import { checkBlackMember } from '@/areas/people/api/customers'
import type { Held } from '@/areas/people/flows/usePerson'
import { listEContractTemplates } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import type { ContractHouse } from '@/areas/tenantContracts/api/record'
import { loadHouse } from '@/areas/tenantContracts/flows/houseSearch'
import { isHouseTaken } from '@/areas/tenantContracts/flows/checks'
import { careOf, ownPlace, ownSignature, rulingDepartment } from '@/areas/people/flows/ownStaff'
import { leadMonths } from '@/areas/tenantContracts/rules/entry'
import { lettingRefusal } from '@/areas/tenantContracts/rules/houses'
import { listedPrice } from '@/areas/tenantContracts/rules/rentChoice'
import { useDecision } from '@/components/configured/useDecision'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { useChoices, type Choices } from '@/components/form/useChoices'
import { isRestored, useKeptDraft } from '@/components/form/useDraft'
import { useLookup } from '@/components/form/useLookup'
import { useRecord } from '@/components/frame/useRecord'
import type { Change } from '@/core/changes'
import { pick, update } from '@/core/copy'
import { formatDate } from '@/core/date'
import { mention, toast, withLoading } from '@/core/feedback'
import { isLocked, presetCode } from '@/core/fieldConfig'
import { toFen } from '@/core/money'
import { isValidPhone } from '@/core/phone'
import type { Envelope } from '@/core/request'
import { listHouseReservations, viewReservation, type BookRecord } from '../api'
import { BookType, PaySignOrder } from '../codes'
import { bookingRule, minutesToPay, needsHouse, overdueIsBreach, paySignOrder } from '../rules/decisions'
import { BOOK_MODULE, usualFields, validFields } from '../rules/fields'
import {
  emptyForm,
  fromRecord,
  sentFields,
  termsFields,
  termsFormOf,
  type BookForm,
  type Holder,
  type HolderProposals,
} from '../rules/form'
import type { BookFormInput, BookFormQuery } from '../screens'
import { agreedFees, feeChanges } from './fees'
import { useHolder } from './useHolder'
import { useTerms, type TermsChoices } from './useTerms'

/**
 * `entered` and `terms` are handed to `useHolder` and `useTerms` as objects, so they have to be
 * changed in place to stay part of the draft.
 */
interface Acts extends ReturnType<typeof emptyForm> {
  entered: Held<Holder>
  terms: TermsChoices
  feeChanges: Change<ContractFee>[]
  /** The house as it was picked. */
  picked?: Pick<Partial<HouseEntry>, 'lockedType' | 'actualPrice'>
}

/** A reservation while it is drawn up: it follows its house's department, and what that has set and decided. */
export function useReservationForm(
  query: Omit<BookFormQuery, 'isResubmit' | 'returnPageNum'>,
  input: BookFormInput = {},
) {
  const { house, prospect } = input
  const chosen = reactive<Acts & Partial<HolderProposals>>({
    ...emptyForm(),
    ...{ entered: { typed: {} }, terms: {}, feeChanges: [] },
  })
  // The first id that exists names the draft: with `reserveId` `b1` and `houseId` `h1` the key is
  // `booking/b1`. Without any id the key is just `booking/`.
  const keep = useKeptDraft(
    // By what outlasts a reload: the phone may end the app behind its own camera.
    `booking/${query.reserveId ?? query.houseId ?? prospect?.id ?? ''}`,
    chosen,
    // With its house, and all that came with that.
    { isWhole: true },
  )
  keep()
  const state = reactive({ isBegun: false })
  // Undefined until `begin` has filled in the form, because before that `chosen.deptId` may not be
  // the department that counts.
  const deptId = () => (state.isBegun ? rulingDepartment(chosen.deptId) : undefined)

  const config = useFieldConfig(BOOK_MODULE, deptId, usualFields, { merge: 'entries' })
  const fields = computed(() => validFields(config.fieldsObj))
  const decided = reactive({
    order: useDecision(paySignOrder, deptId),
    needsHouse: useDecision(needsHouse, deptId),
    rule: useDecision(bookingRule, deptId),
    minutesToPay: useDecision(minutesToPay),
    overdueIsBreach: useDecision(overdueIsBreach, deptId),
  })
  /** A refused reservation says by itself what the department would propose. */
  const stored = computed(() => chosen.refused && fromRecord(chosen.refused))

  const holder = useHolder(
    chosen.entered,
    () => fields.value,
    () => stored.value?.holder,
  )

  const listed = useLookup(
    () => deptId() ?? '',
    (id, options) => listEContractTemplates({ deptId: id, type: TemplateType.reservation }, options),
  )
  const templates = computed(() => listed.value?.data ?? [])
  // An id counts only while the department offers that template, so a stored or default one from
  // elsewhere finds nothing.
  const templateOf = (wanted: string | null | undefined) => templates.value.find(({ id }) => id === wanted)
  const usualTemplate = computed(() => templateOf(fields.value.templateId?.default))

  // The fees of a refused reservation are taken as they are. Configured prices go through `toFen`
  // first, so 10 yuan become 1000.
  const usualFees = computed(
    () =>
      stored.value?.otherExpenseList ?? fields.value.otherExpenses.map(fee => ({ ...fee, price: toFen(fee.price) })),
  )

  const isSignedFirst = () => decided.order === PaySignOrder.signFirst
  /** What nobody may choose, whatever was chosen before. */
  function isFixed(field: keyof HolderProposals): boolean {
    // Signing first goes with payment online, so this order fixes the way of paying as well as a
    // locked field does.
    if (field === 'bookType') return isSignedFirst() || isLocked(fields.value.bookType)
    if (field === 'invites') return decided.order !== PaySignOrder.any || isLocked(fields.value.inviteSign)
    // One that another department had offered mustn't go out.
    return field === 'templateId' && !templateOf(chosen.templateId)
  }
  const { form, isChosen }: Choices<Acts, HolderProposals> = useChoices(
    chosen,
    {
      // A default of 0 becomes undefined and so proposes no amount, whereas a refused
      // reservation's amount counts even when it is 0.
      money: () => (stored.value ? stored.value.money : toFen(fields.value.money.default) || undefined),
      bookType: () =>
        isSignedFirst()
          ? BookType.online
          : (stored.value?.bookType ?? presetCode(fields.value.bookType) ?? BookType.offline),
      holder: () => holder.form,
      // A set order always includes the invitation. `Number` is needed because `Boolean('0')`
      // would be true.
      invites: () =>
        decided.order !== PaySignOrder.any ||
        (stored.value?.invites ?? Boolean(Number(fields.value.inviteSign?.default))),
      // The refused reservation's template comes first if it is still on offer, then the
      // department's usual one, then the first in the list.
      templateId: () => (templateOf(stored.value?.templateId) ?? usualTemplate.value ?? templates.value[0])?.id ?? '',
      // Worked out from the recorded changes, so another department brings its own usual fees and
      // the user's changes still apply.
      otherExpenseList: () => agreedFees(usualFees.value, chosen.feeChanges),
    },
    { isFixed },
  )
  /** The house may cost less for those who pay several months at once. */
  const schemes = useLookup(
    () => (chosen.picked ? chosen.houseId : ''),
    (id, options) => (id ? listPayPeriodOtherFee({ id }, options) : undefined),
  )
  // 14 months become 1 year, 2 months and 0 days in `wishedStay`; 0 leaves it undefined.
  const months = prospect?.leasePeriod ? leadMonths(prospect) : 0
  /** An address alone has no rent, and changes none that was agreed. */
  const isElsewhere = () => !!chosen.picked && chosen.houseId !== chosen.refused?.houseId
  const terms = useTerms(chosen.terms, {
    fields: () => fields.value,
    storeId: () => deptId() ?? '',
    houseId: () => chosen.houseId,
    // Rent and deposit were agreed for the former house, so they are dropped once another one is
    // picked; the other terms stay.
    agreed: () =>
      chosen.refused &&
      update(termsFormOf(chosen.refused), isElsewhere() && { agreePrice: undefined, agreeDeposit: undefined }),
    wishedDay: formatDate(prospect?.predictCheckinTime),
    wishedStay: months ? { rentYear: Math.floor(months / 12), rentMonth: months % 12, rentDay: 0 } : undefined,
    // Undefined while the house is the refused reservation's own, so that what was agreed there
    // stands. Otherwise the price goes by the months paid at once, with 0 for a period not chosen
    // yet.
    price() {
      if (!isElsewhere()) return undefined
      const prices = { schemes: schemes.value?.data ?? [], regular: chosen.picked?.actualPrice }
      return listedPrice(prices, terms.form.agreePeriodMonth ?? 0)
    },
  })

  const screening = useLookup(
    () => holder.form.phone,
    (phone, options) => (isValidPhone(phone) ? checkBlackMember({ phone }, options) : undefined),
  )
  // False too while the number is incomplete or the answer is still out; only a reply of 1 counts.
  const isBlacklisted = computed(() => screening.value?.data?.isBlack === 1)
  const held = useLookup(
    () => form.houseId,
    (houseId, options) => (houseId ? listHouseReservations({ houseId }, options) : undefined),
  )
  // The reservation in `originalBookId` isn't a rival to the one that follows it.
  const rivals = computed(() => (held.value?.data ?? []).filter(({ id }) => id !== form.originalBookId))

  // Sets every part of the place, with blanks for what is missing, so `setPlace({})` clears the
  // house.
  function setPlace({ houseId = '', housePid = '', fullAddress = '', lockedType, actualPrice }: Partial<HouseEntry>) {
    const isAgreed = terms.isChosen('agreePrice') || terms.isChosen('agreeDeposit')
    // Has to come before the update, which overwrites the id it compares with.
    if (isAgreed && houseId !== form.houseId) mention('约定租金和押金已随房源更新，请核对')
    update(form, { houseId, housePid, fullAddress, picked: houseId ? { lockedType, actualPrice } : undefined })
  }

  async function takeHouse(entry: ContractHouse) {
    const { houseId } = entry
    const refusal = lettingRefusal(entry, '预定')
    if (refusal) toast(refusal)
    // A house that is refused or taken clears the place instead of leaving the former one. The
    // server is asked only when the entry itself gives no reason to refuse.
    if (refusal || (await isHouseTaken('reserveAdd', { houseId }))) return setPlace({})
    // Whoever was chosen to look after it stays when its house is picked again.
    if (houseId !== form.houseId) update(form, ownPlace(), careOf(entry))
    // Comes last, since the comparison above needs the id of the house before.
    setPlace(entry)
  }

  // `chosen` is the picked entry here and hides the draft of that name. An address alone is
  // accepted only where no house is required, and the one already shown changes nothing.
  async function choose(chosen: ChosenHouse) {
    // Covered, so that nobody chooses another house before this one's checks are through.
    if (chosen.chooseType === ChooseType.picked) await withLoading(takeHouse(chosen))
    else if (!decided.needsHouse && chosen.fullAddress !== form.fullAddress) setPlace(chosen)
  }

  // Later steps overwrite earlier ones: first the user's own place and signature, then the
  // prospect, then the house.
  async function startNew() {
    update(form, ownPlace(), ownSignature(), { fullAddress: query.fullAddress ?? prospect?.fullAddress ?? '' })
    const isOnline = query.type === 'onlineResDetail'
    if (prospect) {
      const { id, name, phone, gender } = prospect
      update(form, { bizId: id, bizType: isOnline ? 2 : 1 })
      update(holder.form, { name, phone }, gender && { gender })
    }
    const houseId = query.houseId ?? prospect?.houseId
    // A house handed over by the caller needs no loading; otherwise the query's id goes before the
    // prospect's.
    const given = house ?? (houseId ? await loadHouse(houseId, { fullAddress: form.fullAddress }) : undefined)
    if (given) await takeHouse(given)
    if (!isOnline) return
    // Whoever takes up a viewing looks after it, in the department where it was booked.
    const { deptId, deptName = '' } = prospect ?? {}
    // After `takeHouse`, which may have set the place by the house; any earlier and this would be
    // overwritten.
    update(form, ownPlace(), deptId && { deptId, deptName })
  }

  // A restored draft isn't filled in again, as that would overwrite what the user had entered.
  // `isBegun` is set before the wait, because the configuration has no department until then.
  async function begin(stored?: BookRecord) {
    if (!isRestored(chosen)) {
      if (stored) update(form, pick(fromRecord(stored), sentFields))
      else await startNew()
      keep()
    }
    state.isBegun = true
    await config.loaded()
  }

  // Can run again: the record is read anew each time, but `begin` is skipped once `isBegun` is
  // set, so a reload leaves the entries alone. Without a `reserveId` a plain success stands in for
  // the reply, and a reply without a record is passed on as it came.
  const start = useRecord(async (): Promise<Envelope<true>> => {
    const { data: stored, ...reply } = query.reserveId ? await viewReservation({ id: query.reserveId }) : { code: 200 }
    if (query.reserveId && !stored) return reply
    if (!state.isBegun) await begin(stored)
    return { ...reply, data: true }
  })

  return {
    ...{ form, terms, fields, decided, templates, usualTemplate },
    ...{ isBlacklisted, rivals, start, choose, isFixed },
    isMoneyFixed: computed(() => isLocked(fields.value.money) && !isChosen('money') && !!form.money),
    // Measured against the usual fees on top of earlier changes, so fees struck out under another
    // department stay out.
    changeFees: (lines: ContractFee[]) => (form.feeChanges = feeChanges(usualFees.value, lines, form.feeChanges)),
    /** As it goes out. */
    whole(): BookForm {
      // The names with an underscore only keep the form's own bookkeeping out of `rest`. The terms
      // are read from `terms.form`, which holds the proposals as well as the choices.
      const { terms: _terms, feeChanges: _changes, picked: _house, entered: _entered, ...rest } = form
      return { ...rest, ...pick(terms.form, termsFields), payment: paymentOf(form.payment) }
    },
  }
}
