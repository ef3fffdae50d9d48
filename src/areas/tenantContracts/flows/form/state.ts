import { computed, ref, shallowReactive, shallowRef } from 'vue'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useLatest } from '@/components/form/useLatest'
import { getNowDay } from '@/core/date'
import { isShown } from '@/core/fieldConfig'
import type { Fen } from '@/core/money'
import type { ContractView } from '../../api/record'
import { ContractModel } from '../../codes'
import { emptyForm, type ContractForm } from '../../rules/convert'
import type { FormMode } from '../../rules/entry'
import { fieldDefaults, moduleMarkOf } from '../../rules/fields'
import { pricesOf } from '../../rules/rent'
import {
  rentFields,
  rentOf,
  withoutRent,
  type DraftForm,
  type RentSources,
  type RentTerms,
} from '../../rules/rentChoice'
import type { FormVariant } from '../../rules/variant'

export interface FormSetup {
  variant: FormVariant
  mode: FormMode
  /** The houses are given and can't be changed. */
  keepsHouses?: boolean
  /** The same of the tenant. */
  keepsTenant?: boolean
  /** Only the tenant's own data is corrected: it stays the same customer, with the same people and invoices. */
  editsSigner?: boolean
  /** The contract is made anew under the document that was signed. */
  keepsDocument?: boolean
}

export type FormState = ReturnType<typeof createState>

const idsOf = (houses: readonly { houseId: string }[]) => houses.map(({ houseId }) => houseId).join()

type Plain = Omit<DraftForm, keyof RentTerms>

/** What all parts of the form work on. */
export function createState(setup: FormSetup) {
  const { variant, mode } = setup
  /** The contract that is renewed or made anew, and the terms that the form began with. */
  const origin = shallowReactive<{ view?: ContractView; terms?: ContractForm }>({})
  /** The newest answers about the rent. */
  const offers = shallowReactive<Pick<RentSources, 'schemes' | 'discounts'>>({ schemes: [] })
  /** The rent that is being typed. It is chosen once the user leaves the field. */
  const typing = shallowRef<{ price?: Fen }>()

  const sources = computed((): RentSources => {
    const { view, terms } = origin
    const ids = idsOf(form.houses)
    const total = view && idsOf(view.renterContractViewDTOList) === ids ? view.totalActualPrice : undefined
    const isSame = terms && idsOf(terms.houses) === ids && terms.fullAddress === form.fullAddress
    return { ...offers, regular: total || pricesOf(form.houses).regular, stored: isSame ? terms : undefined }
  })

  const rent = computed(() => {
    const { rentBy, reservation, frameworkId, contractFeeBearerDetail, periodMonth, depositMonth } = form
    const settled = {
      ...{ reservation, frameworkId, contractFeeBearerDetail, periodMonth, depositMonth },
      rentBy: typing.value ? ({ by: 'typed', periodMonth, ...typing.value } as const) : rentBy,
    }
    return rentOf(settled, sources.value, {
      showsDiscount: isShown(fields.value.discount),
      discountsAgreed: variant.discountBase === 'primeval',
      depositFollows: Number(fields.value.deposit?.default) !== 0,
      depositIsRent: variant.claim === 'changeRoom',
      renewsScheme: mode === 'new',
    })
  })

  const choices: Choices<Plain, RentTerms> = useChoices<Plain, RentTerms>(
    withoutRent(emptyForm(getNowDay())),
    proposeFrom(rentFields, () => rent.value),
  )
  const form: DraftForm = choices.form

  const isBegun = ref(false)
  /** Undefined until the form knows what it starts from. */
  const deptId = () => (isBegun.value ? rulingDepartment(form.deptId) : undefined)
  const isFramework = computed(() => form.modelType === ContractModel.framework)

  const config = useFieldConfig(
    () => moduleMarkOf(form.modelType),
    deptId,
    () => fieldDefaults(isFramework.value ? ContractModel.oneHouse : form.modelType),
  )
  // Of a framework contract the company sets nothing but its templates.
  const fields = computed(() =>
    isFramework.value
      ? { ...fieldDefaults(ContractModel.framework), contractMedium: config.fieldsObj.contractMedium }
      : config.fieldsObj,
  )

  return {
    ...setup,
    /** The form was filled from a contract, whose values no default replaces. */
    isStored: mode !== 'new',
    form,
    /** Goes back to what is proposed. */
    release: choices.release,
    origin,
    offers,
    sources,
    typing,
    isBegun,
    deptId,
    isFramework,
    config,
    fields,
    customFields: computed(() => (isFramework.value ? [] : config.customFieldConfigs)),
    /** The one house of a contract about one. */
    house: computed(() => (form.modelType === ContractModel.oneHouse ? form.houses[0] : undefined)),
    /** What the user has chosen by hand, and another department's default leaves alone. */
    chosen: new Set<'begin' | 'payday' | 'payment' | 'feeBearer' | 'invoices' | 'template'>(),
    latest: useLatest<string>(),
  }
}
