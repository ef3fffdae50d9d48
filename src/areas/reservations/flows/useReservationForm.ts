import { computed, reactive, watch } from 'vue'
import type { HouseEntry } from '@/areas/houses/api/houses'
import { ChooseType } from '@/areas/houses/codes'
import type { ChosenHouse } from '@/areas/houses/rules/houseSearch'
import { checkBlackMember } from '@/areas/people/api/customers'
import { listEContractTemplates } from '@/areas/signing/api'
import { TemplateType } from '@/areas/signing/codes'
import { loadHouse } from '@/areas/tenantContracts/flows/houseSearch'
import { isHouseTaken } from '@/areas/tenantContracts/flows/checks'
import { isUnlocked } from '@/areas/tenantContracts/flows/guards'
import { careOf, ownPlace, ownSignature, rulingDepartment } from '@/areas/people/flows/ownStaff'
import { leadMonths } from '@/areas/tenantContracts/rules/entry'
import { askDecision, useDecision } from '@/components/configured/useDecision'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { putBack } from '@/components/form/putBack'
import { isRestored } from '@/components/form/useDraft'
import { useLookup } from '@/components/form/useLookup'
import { useRecord } from '@/components/frame/useRecord'
import { update } from '@/core/copy'
import { isValidPhone } from '@/core/phone'
import { listHouseReservations, viewReservation, type BookRecord } from '../api'
import { BookType, PaySignOrder } from '../codes'
import {
  bookingRule,
  minutesToPay,
  needsHouse,
  overdueIsBreach,
  paySignOrder,
  reservesLetRooms,
} from '../rules/decisions'
import { BOOK_MODULE, usualFields, validFields } from '../rules/fields'
import { depositFor, emptyForm, fromRecord, presets } from '../rules/form'
import type { BookFormInput, BookFormQuery } from '../screens'

/** A reservation while it is drawn up: it follows its house's department, and what that has set and decided. */
export function useReservationForm(
  query: Omit<BookFormQuery, 'isResubmit' | 'returnPageNum'>,
  { house, prospect }: BookFormInput = {},
) {
  const form = reactive(emptyForm())
  const state = reactive({ isBegun: false, isFirst: true })
  const deptId = () => (state.isBegun ? rulingDepartment(form.deptId) : undefined)

  const config = useFieldConfig(BOOK_MODULE, deptId, usualFields, {
    merge: 'entries',
    onLoad(fields) {
      if (form.resubmit) return
      const months = form.agreeDepositMonth
      update(form, presets(form, fields, state.isFirst))
      if (months !== form.agreeDepositMonth) form.agreeDeposit = depositFor(form)
      state.isFirst = false
    },
  })
  const fields = computed(() => validFields(config.fieldsObj))
  const decided = reactive({
    order: useDecision(paySignOrder, deptId),
    needsHouse: useDecision(needsHouse, deptId),
    rule: useDecision(bookingRule, deptId),
    minutesToPay: useDecision(minutesToPay),
    overdueIsBreach: useDecision(overdueIsBreach, deptId),
  })
  watch([() => decided.order, () => form.bookType, () => form.invites], () => {
    if (decided.order !== PaySignOrder.any) form.invites = true
    if (decided.order === PaySignOrder.signFirst) form.bookType = BookType.online
  })

  const listed = useLookup(
    () => deptId() ?? '',
    id => listEContractTemplates({ deptId: id, type: TemplateType.reservation }),
  )
  const templates = computed(() => listed.value?.data ?? [])
  const usualTemplate = computed(() => templates.value.find(({ id }) => id === fields.value.templateId?.default))
  watch([listed, usualTemplate], () => {
    const { refused, templateId, deptId } = form
    if (!listed.value || (templateId && refused?.templateId === templateId && refused.deptId === deptId)) return
    // One that another department had offered mustn't go out.
    const present = templates.value.find(({ id }) => id === form.templateId)
    const kept = form.resubmit || isRestored(form) ? (present ?? usualTemplate.value) : (usualTemplate.value ?? present)
    form.templateId = (kept ?? templates.value[0])?.id ?? ''
  })

  const screening = useLookup(
    () => form.phone,
    phone => (isValidPhone(phone) ? checkBlackMember({ phone }) : undefined),
  )
  const isBlacklisted = computed(() => screening.value?.data?.isBlack === 1)
  const held = useLookup(
    () => form.houseId,
    houseId => (houseId ? listHouseReservations({ houseId }) : undefined),
  )
  const rivals = computed(() => (held.value?.data ?? []).filter(({ id }) => id !== form.originalBookId))

  function setPlace({
    houseId = '',
    housePid = '',
    fullAddress = '',
    lockedType = 0,
    actualPrice,
  }: Partial<HouseEntry>) {
    update(form, { houseId, housePid, fullAddress, lockedType, agreePrice: actualPrice })
    form.agreeDeposit = depositFor(form)
  }

  async function takeHouse(entry: HouseEntry) {
    const { houseId } = entry
    if (!isUnlocked(entry, '预定')) return setPlace({})
    const takesLetRooms = await askDecision(reservesLetRooms, entry.deptId)
    if (!takesLetRooms && (await isHouseTaken('reserveAdd', { houseId }))) return setPlace({})
    update(form, ownPlace(), careOf(entry))
    setPlace(entry)
  }

  async function choose(chosen: ChosenHouse) {
    if (chosen.chooseType === ChooseType.picked) await takeHouse(chosen)
    else if (!decided.needsHouse && chosen.fullAddress !== form.fullAddress) setPlace(chosen)
  }

  async function startNew() {
    update(form, ownPlace(), ownSignature(), { fullAddress: query.fullAddress ?? prospect?.fullAddress ?? '' })
    const isOnline = query.type === 'onlineResDetail'
    if (prospect) {
      const { id, name, phone, gender } = prospect
      update(form, { name, phone, gender: gender || form.gender, bizId: id, bizType: isOnline ? 2 : 1 })
      if (!isOnline && prospect.leasePeriod) {
        const months = leadMonths(prospect)
        update(form, { rentYear: Math.floor(months / 12), rentMonth: months % 12, rentDay: 0 })
      }
    }
    const houseId = query.houseId ?? prospect?.houseId
    const given = house ?? (houseId ? await loadHouse(houseId, { fullAddress: form.fullAddress }) : undefined)
    if (given) await takeHouse(given)
    if (!isOnline) return
    // Whoever takes up a viewing looks after it, in the department where it was booked.
    const { deptId, deptName = '' } = prospect ?? {}
    update(form, ownPlace(), deptId && { deptId, deptName })
  }

  async function begin(stored?: BookRecord) {
    if (stored) update(form, fromRecord(stored))
    else await startNew()
    state.isBegun = true
    await config.loaded()
  }

  const start = useRecord<{ stored?: BookRecord }>(
    async () => {
      const { data: stored, ...reply } = query.reserveId
        ? await viewReservation({ id: query.reserveId })
        : { code: 200 }
      if (query.reserveId && !stored) return reply
      if (!state.isBegun) await begin(stored)
      return { ...reply, data: { stored } }
    },
    // What somebody has changed in it since then.
    ({ stored }) => stored && putBack(form, fromRecord(form.refused!), fromRecord(stored)),
  )

  return { form, fields, decided, templates, usualTemplate, isBlacklisted, rivals, start, choose }
}
