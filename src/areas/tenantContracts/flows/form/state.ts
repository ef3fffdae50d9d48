import { computed, reactive, ref, shallowReactive } from 'vue'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import { useFieldConfig } from '@/components/configured/useFieldConfig'
import { useLatest } from '@/components/form/useLatest'
import { getNowDay } from '@/core/date'
import type { ContractView } from '../../api/record'
import { ContractModel } from '../../codes'
import { emptyForm, type ContractForm } from '../../rules/convert'
import type { FormMode, SignedReservation } from '../../rules/entry'
import { fieldDefaults, moduleMarkOf } from '../../rules/fields'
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

/** What all parts of the form work on. */
export function createState(setup: FormSetup) {
  const form = reactive(emptyForm(getNowDay())) as ContractForm
  /** The contract that is renewed or made anew, and the reservation that is taken up. */
  const origin = shallowReactive<{ view?: ContractView; reservation?: SignedReservation }>({})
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
    isStored: setup.mode !== 'new',
    form,
    origin,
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
