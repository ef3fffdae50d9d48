import { computed, reactive } from 'vue'
import {
  formerOptions,
  normalizeOptions,
  resolveSchemeId,
  type Discount,
} from '@/areas/tenantContracts/rules/leaseDiscount'
import { paymentsIn, usualPayment } from '@/areas/billPlan/rules/deposit'
import type { Payment } from '@/areas/billPlan/rules/payment'
import { proposeFrom, useChoices, type Choices } from '@/components/form/useChoices'
import { useDictOptions } from '@/components/form/useDictOptions'
import { useLookup } from '@/components/form/useLookup'
import { update } from '@/core/copy'
import { daysBetween, getNowDay } from '@/core/date'
import { dictionary } from '@/core/dictionaries'
import { isLocked } from '@/core/fieldConfig'
import type { Fen } from '@/core/money'
import { reserveLeaseDiscountOptions, type BookTerms } from '../api'
import type { BookFields } from '../rules/fields'
import { proposedDeposit, type TermsForm } from '../rules/form'
import { stayInDays } from '../rules/record'

export type TermsChoices = Partial<TermsForm>

interface TermsSources {
  fields: () => BookFields
  storeId: () => string
  /** The one that rent and deposit are agreed for. */
  houseId?: () => string
  /** What a stored reservation says. */
  agreed: () => TermsForm | undefined
  /** What the house is offered for, where that isn't agreed. */
  price?: () => Fen | undefined
  /** When a lead wants to move in, and for how long. */
  wishedDay?: string
  wishedStay?: BookTerms
  /** A reservation that stands takes over what it lacks, but for the type only what is still on offer. */
  isEdit?: boolean
}

export type ReservedTerms = ReturnType<typeof useTerms>

const stay = ['rentYear', 'rentMonth', 'rentDay'] as const
const months = ['agreeDepositMonth', 'agreePeriodMonth'] as const
const discount = ['leaseDiscountValue', 'leaseDiscountSchemeId'] as const

/** What is agreed in a reservation for the later contract. */
export function useTerms(
  chosen: TermsChoices,
  { fields, storeId, houseId, agreed, price, wishedDay = '', wishedStay, isEdit }: TermsSources,
) {
  const types = useDictOptions(dictionary.reservationType)
  const scheme = useLookup(storeId, (id, options) =>
    id ? reserveLeaseDiscountOptions({ storeId: id }, options) : undefined,
  )
  const granted = computed(() => normalizeOptions(scheme.value?.data))
  const payments = computed(() => paymentsIn(fields().depositPeriodType))
  // What somebody has changed in a stored reservation stays, whichever department it goes to.
  const payable = () => !agreed() && JSON.stringify(payments.value.offered)
  const granting = () => !agreed() && storeId()

  /** The company's usual type may have been taken out of the list since. */
  function usualType(): string | undefined {
    return types.value.find(({ value }) => value === fields().applyTypeId?.default)?.value
  }

  function usualStay(): BookTerms {
    const stored = agreed()
    return stored && (!isEdit || stayInDays(stored)) ? stored : (wishedStay ?? fields().rentInfo)
  }

  function usualMonths(): BookTerms {
    const { depositMonth, periodMonth } = payments.value.usual ?? usualPayment
    return agreed() ?? { agreeDepositMonth: depositMonth, agreePeriodMonth: periodMonth }
  }

  function usualDiscount(): BookTerms {
    const value = scheme.value?.data?.defaultDiscountValue
    return agreed() ?? { leaseDiscountValue: value ?? '', leaseDiscountSchemeId: resolveSchemeId(value, granted.value) }
  }

  /** Staff may set a move only so many days ahead. */
  const isInReach = (day: string) =>
    day >= getNowDay() && daysBetween(getNowDay(), day) <= (Number(fields().signDate.limit?.limitKeeper) || Infinity)

  const choices: Choices<object, TermsForm> = useChoices(
    chosen,
    {
      applyTypeId: () => agreed()?.applyTypeId || usualType(),
      signDate: () => agreed()?.signDate ?? (isInReach(wishedDay) ? wishedDay : ''),
      preSignDate: () => agreed()?.preSignDate ?? '',
      agreePrice: () => agreed()?.agreePrice ?? price?.(),
      agreeDeposit: () => proposedDeposit(form, agreed()),
      ...proposeFrom(stay, usualStay),
      ...proposeFrom(months, usualMonths),
      ...proposeFrom(discount, usualDiscount),
    },
    {
      together: [stay, months, discount],
      per: {
        agreePrice: houseId,
        agreeDeposit: () => [form.agreeDepositMonth, houseId?.()],
        // Another department may offer other payments, and grants its own discounts.
        ...{ agreeDepositMonth: payable, agreePeriodMonth: payable },
        ...{ leaseDiscountValue: granting, leaseDiscountSchemeId: granting },
      },
    },
  )
  const { form, isChosen } = choices

  const discounts = computed(() => {
    const { leaseDiscountValue: discount, leaseDiscountSchemeId } = agreed() ?? {}
    return [...formerOptions(granted.value, [{ discount, leaseDiscountSchemeId }]), ...granted.value]
  })

  return reactive({
    form,
    isChosen,
    types,
    discounts,
    /** Undefined where any pair may be chosen. */
    payments: () => payments.value.offered,
    /** What the company has locked is filled in all the same where there is nothing to keep. */
    isFixed: (field: 'applyTypeId' | 'agreePrice' | 'agreeDeposit') =>
      isLocked(fields()[field]) && !isChosen(field) && !!form[field],
    pickDiscount(value: Discount) {
      update(form, {
        leaseDiscountValue: value ?? '',
        leaseDiscountSchemeId: resolveSchemeId(value, discounts.value),
      })
    },
    pickPayment({ depositMonth, periodMonth }: Payment) {
      update(form, { agreeDepositMonth: depositMonth, agreePeriodMonth: periodMonth })
    },
  })
}
