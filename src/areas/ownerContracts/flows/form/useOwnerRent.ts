import { computed, reactive, ref } from 'vue'
import type { RentStage } from '@/areas/billPlan/api'
import { FreePosition, PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { useTermLength } from '@/areas/billPlan/flows/useTermLength'
import { addDays, freeLength, lengthOf, lengthUnits, ownEnd } from '@/areas/billPlan/rules/dates'
import {
  changeRent,
  computeStage,
  freeTimeOf,
  lostRentsText,
  type FreeTime,
  type Stage,
  type StageTerms,
} from '@/areas/billPlan/rules/stages'
import { rulingDepartment } from '@/areas/people/flows/ownStaff'
import { withAmount } from '@/areas/tenantContracts/flows/form/usePeriods'
import { FREE_TIME_LOST } from '@/areas/tenantContracts/flows/form/useTerm'
import { PeriodMode, scatteredAgain, sidesOf, whyNoPeriods } from '@/areas/billPlan/rules/periods'
import type { Payment } from '@/areas/billPlan/rules/payment'
import { isSameContractMonth } from '@/areas/billPlan/rules/rentalPeriod'
import { NO_RENT_FREE } from '@/areas/tenantContracts/rules/term'
import { askDecision } from '@/components/configured/useDecision'
import { turnTo } from '@/components/form/turnTo'
import type { Latest } from '@/components/form/useLatest'
import { pick, update } from '@/core/copy'
import { addMonthsWithinMonth, formatDate } from '@/core/date'
import { toast } from '@/core/feedback'
import { isLocked } from '@/core/fieldConfig'
import { toYuan } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { calcFreePeriodTerm, getOwnerContractDuration, makeOwnerStages } from '../../api/drafting'
import type { OwnerMode } from '../../codes'
import { monthsHaveThirtyDays } from '../../rules/decisions'
import type { OwnerFields } from '../../rules/fields'
import type { DraftForm } from '../../rules/proposals'
import { endAfterYears, EVEN_RENT, freeTimeIn, isShared, setTerm, wholeYears } from '../../rules/form'
import { followTerm } from '../../rules/split'

/** The back end leaves out where the rent-free time of its stages lies. */
const wholeStages = (stages: readonly RentStage[], terms: StageTerms): Stage[] =>
  stages.map(stage => (stage.periodBeginTime ? { freeMonth: 0, freeDays: 0, ...stage } : computeStage(stage, terms)))

const LACKS_STAGES = '请重新设置自定义付款周期'

/** The term, the rent, and the stages or scattered periods that have to follow both. */
export function useOwnerRent(form: DraftForm, fields: () => OwnerFields, latest: Latest) {
  const { length, count } = useTermLength(form)
  /** For a term that has no first day yet. */
  const wishedYears = ref<number>()
  /** A term of whole years keeps its length when its first day moves. */
  const quickYear = computed(() => (form.endTime ? wholeYears(length.value) : wishedYears.value))

  /** What the periods follow from, beside the rent. */
  function termsNow() {
    const { beginTime, endTime, periodMonth, isStaged, zeroRentPeriod } = form
    return [beginTime, endTime, periodMonth, isStaged, zeroRentPeriod, lengthUnits(freeLength(form))].join()
  }
  /** Takes the periods that stand there for those of the present terms. */
  const adopt = (price = form.price) => void (form.laidOut = { price, terms: termsNow() })

  /** Rejects where the connection is lost: what rent-free days come to mustn't rest on a guess. */
  const stageTerms = async (): Promise<StageTerms> => ({
    ...pick(form, ['beginTime', 'endTime', 'periodMonth']),
    price: form.price ?? 0,
    thirtyDays: await askDecision(monthsHaveThirtyDays, rulingDepartment(form.deptId)),
  })

  /** There is no room for stages or scattered periods. */
  const isEven = () => form.periodMonth === PAID_AT_ONCE || isSameContractMonth(form)
  const hasStages = () => form.isStaged && !isEven() && !whyNoPeriods(form) && !sidesOf(form.zeroRentPeriod).length
  /** Without those whose reply was lost, the contract would be saved at one rent throughout. */
  const checkStages = () => (hasStages() && !form.stagedList.length ? LACKS_STAGES : '')

  /** They don't go in silence, least of all rents that were agreed for some of them. */
  function dropStages() {
    const fate = hasStages() ? '同步更改' : '取消'
    if (form.stagedList.length) toast(lostRentsText(form.stagedList, fate) || `自定义付款周期已${fate}`, 3000)
    form.stagedList = []
  }

  /** Makes the periods anew. Income that is shared has none of its own, and they wait until it no longer is. */
  function refreshPeriods() {
    if (isShared(form)) return
    latest.drop('periods')
    if (isEven()) update(form, EVEN_RENT)
    adopt()
    // Neither stages nor amounts of other terms must be saved with these.
    dropStages()
    const { price = 0 } = form
    const sides = whyNoPeriods(form) ? [] : scatteredAgain(form)
    for (const { field, record } of sides) form[field] = record
    if (sides.length)
      return latest.run('periods', Promise.all(sides.map(({ record }) => withAmount(record, price))), worked =>
        sides.forEach(({ field }, index) => (form[field] = worked[index])),
      )
    if (!hasStages()) return
    const terms = pick(form, ['beginTime', 'endTime', 'periodMonth', 'freeYear', 'freeMonth', 'freeDays', 'deptId'])
    return latest.run('periods', okReply(makeOwnerStages({ ...terms, price: toYuan(price) })), reply => {
      form.stagedList = reply?.data ?? []
      if (!reply) toast(LACKS_STAGES)
    })
  }

  /** Stages with rents of their own are kept: what was agreed for later years doesn't go with a touched digit. */
  function followRent() {
    const { price, stagedList, laidOut } = form
    if (price === undefined || price === laidOut?.price) return
    if (isShared(form) || stagedList.every(stage => stage.price === laidOut?.price)) return refreshPeriods()
    return latest.run('periods', stageTerms(), terms => {
      form.stagedList = changeRent(wholeStages(stagedList, terms), laidOut?.price, price, terms)
      adopt(price)
      toast('各阶段租金已按新租金更改，另行约定的保持不变', 3000)
    })
  }

  /** Has the periods follow what was chosen or typed last. */
  const keepUp = () => (form.laidOut?.terms === termsNow() ? followRent() : refreshPeriods())

  function moveTerm(beginTime: string, endTime: string) {
    if (beginTime === form.beginTime && endTime === form.endTime) return
    latest.drop('term')
    if (lengthUnits(freeLength(form))) toast(FREE_TIME_LOST)
    setTerm(form, beginTime, endTime)
    if (!form.endTime) return keepUp()
    const request = getOwnerContractDuration({ beginDate: beginTime, endDate: endTime, deptId: form.deptId })
    return latest.run('term', okReply(request), reply => {
      if (reply?.data) {
        const { endDate, year = 0, mon = 0, day = 0, prompt } = reply.data
        setTerm(form, beginTime, formatDate(endDate) || endTime)
        const { isMultiCycle, allocationDetailList } = form.ownerContractAllocationConfig
        if (!isMultiCycle) update(allocationDetailList[0]!, { year, mon, day })
        count({ year, mon, day })
        if (prompt) toast(prompt, 2000)
      }
      return keepUp()
    })
  }

  /** Rent-free time outside the term lengthens it. */
  function pickFreeTime({ freeMonth, freeDays }: FreeTime, freePeriodPosition = form.freePeriodPosition) {
    const free = { freeYear: 0, freeMonth, freeDays, freePeriodPosition }
    const own = { beginTime: form.beginTime, endTime: ownEnd(form) }
    if (addDays(addMonthsWithinMonth(own.beginTime, freeMonth), freeDays) > own.endTime)
      return toast('免租期不能超过合同周期')

    function accept(beginTime: string, endTime: string) {
      latest.drop('term')
      if (endTime !== form.endTime) toast('合同周期发生了变化')
      update(form, free, { beginTime, endTime, lengthened: { from: own.endTime, to: endTime } })
      return keepUp()
    }
    if (freePeriodPosition === FreePosition.inside || !lengthUnits(freeLength(free)))
      return accept(own.beginTime, own.endTime)
    return latest.run('free', okReply(calcFreePeriodTerm({ ...free, ...own })), reply => {
      if (reply?.data) return accept(formatDate(reply.data.beginTime), formatDate(reply.data.endTime))
    })
  }

  /** True once the periods have come. While there can be none, the user is told. */
  async function mayLayOut(what: string) {
    const refusal = whyNoPeriods(form, what)
    if (refusal) return toast(refusal)
    await keepUp()
    await latest.settled()
    return true
  }

  return reactive({
    length,
    wishedYears,
    quickYear,
    adopt,
    keepUp,
    pickFreeTime,

    /** A shared income knows no rent-free time, nor a term that one has lengthened. Both come back with a fixed rent. */
    switchMode(contractMode: OwnerMode) {
      const { beginTime, endTime: former } = form
      const endTime = ownEnd(form)
      const kindOf = (mode: OwnerMode) => [mode, beginTime, endTime].join()
      const blank = { ...NO_RENT_FREE, endTime, lengthened: undefined }
      turnTo<DraftForm>(form, kindOf(form.contractMode), kindOf(contractMode), blank)
      form.contractMode = contractMode
      if (form.endTime !== former) toast('合同周期发生了变化')
      followTerm(form.ownerContractAllocationConfig, form)
      void keepUp()
    },

    /** Rent-free time goes with another first day, and what it had lengthened the term by too. */
    pickBegin(day: string) {
      if (day === form.beginTime) return
      const end = ownEnd(form)
      const years = end === form.endTime ? quickYear.value : wholeYears(lengthOf(form.beginTime, end))
      return moveTerm(day, years ? endAfterYears(day, years) : end)
    },
    pickEnd: (day: string) => moveTerm(form.beginTime, day),

    pickYears(years: number) {
      wishedYears.value = years
      return form.beginTime
        ? moveTerm(form.beginTime, endAfterYears(form.beginTime, years))
        : toast('请先选择一个开始日期')
    },

    checkStages,

    pickPayment(payment: Payment) {
      update(form, payment)
      return keepUp()
    },

    async editScattered() {
      if (!(await mayLayOut('零散租期'))) return
      const terms = { ...form, rentalPeriodMode: PeriodMode.scattered, customizeInfoList: [] }
      const layout = await open('pages/ownerContract/gradingTenant', {}, { terms })
      if (!layout) return
      const { zeroRentPeriod, scatteredInfoBefore, scatteredInfoAfter } = layout
      update(form, { zeroRentPeriod, scatteredInfoBefore, scatteredInfoAfter })
      // Where the company prescribes stages, they are back once nothing is scattered.
      if (!sidesOf(zeroRentPeriod).length) return keepUp()
      dropStages()
      form.isStaged = false
      adopt()
    },

    async editStages() {
      if (!(await mayLayOut('自定义付款周期'))) return
      const terms = await stageTerms()
      const stages = await open(
        'pages/ownerContract/hierarchical',
        {},
        {
          terms,
          stages: wholeStages(form.stagedList, terms),
          free: freeTimeIn(form),
          isStaged: form.isStaged,
          isLocked: isLocked(fields().contractMode.contractMode1.customizePaymentPeriod),
        },
      )
      if (!stages) return
      update(form, { stagedList: stages, isStaged: stages.length > 0 })
      const free = { freeYear: 0, ...freeTimeOf(stages) }
      // What the stages are the first to grant lies within the term, wherever the department usually puts it.
      if (lengthUnits(freeLength(free)) && !lengthUnits(freeLength(form))) form.freePeriodPosition = FreePosition.inside
      // The stages have the rent-free time from now on, unless it has lengthened the term.
      if (stages.length) update(form, EVEN_RENT, form.freePeriodPosition === FreePosition.inside && free)
      adopt()
    },
  })
}
