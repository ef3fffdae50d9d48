import { reactive, ref, shallowRef } from 'vue'
import type { RentStage } from '@/areas/billPlan/api'
import { FreePosition, PAID_AT_ONCE } from '@/areas/billPlan/codes'
import { addDays, freeLength, lengthOf, lengthUnits, ownEnd, type Length } from '@/areas/billPlan/rules/dates'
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
import { PeriodMode, scatteredAgain, sideFields, sidesOf, whyNoPeriods } from '@/areas/billPlan/rules/periods'
import type { Payment } from '@/areas/billPlan/rules/payment'
import { isSameContractMonth } from '@/areas/billPlan/rules/rentalPeriod'
import { NO_RENT_FREE } from '@/areas/tenantContracts/rules/term'
import { askDecision } from '@/components/configured/useDecision'
import { turnTo } from '@/components/form/turnTo'
import type { Latest } from '@/components/form/useLatest'
import { pick, update } from '@/core/copy'
import { addMonthsWithinMonth, formatDate } from '@/core/date'
import { toast, withLoading } from '@/core/feedback'
import { isLocked } from '@/core/fieldConfig'
import { toYuan, type Fen } from '@/core/money'
import { open } from '@/core/navigation'
import { okReply } from '@/core/request'
import { calcFreePeriodTerm, getOwnerContractDuration, makeOwnerStages } from '../../api/drafting'
import type { OwnerMode } from '../../codes'
import { monthsHaveThirtyDays } from '../../rules/decisions'
import type { OwnerFields } from '../../rules/fields'
import type { DraftForm } from '../../rules/proposals'
import { endAfterYears, EVEN_RENT, freeTimeIn, isShared, setTerm, wholeYears, type OwnerForm } from '../../rules/form'
import { followEnds, followTerm } from '../../rules/split'

/** The back end leaves out where the rent-free time of its stages lies. */
const wholeStages = (stages: readonly RentStage[], terms: StageTerms): Stage[] =>
  stages.map(stage => (stage.periodBeginTime ? { freeMonth: 0, freeDays: 0, ...stage } : computeStage(stage, terms)))

/** The term, the rent, and the stages or scattered periods that have to follow both. */
export function useOwnerRent(form: DraftForm, fields: () => OwnerFields, latest: Latest) {
  const quickYear = ref<number>()
  /** Of the term, as the back end counts it. */
  const length = shallowRef<Length>()
  const stagesSetting = () => fields().contractMode.contractMode1.customizePaymentPeriod

  /** What the periods follow from, at that rent. */
  function termsAt(price: Fen | undefined) {
    const { beginTime, endTime, periodMonth, isStaged } = form
    return [beginTime, endTime, price, periodMonth, isStaged, lengthUnits(freeLength(form))].join()
  }

  /** The periods that stand there are for the present terms. */
  function note() {
    const { price } = form
    const terms = termsAt(price)
    form.laidOut = { price, terms }
    return terms
  }

  /** Those of the present terms didn't come. Without them, the contract would be saved at one rent throughout. */
  const lacksStages = () => form.laidOut?.terms === ''
  /** What rent-free days come to depends on it. Undefined, and the user is told, when the answer didn't come. */
  const hasThirtyDays = () => askDecision(monthsHaveThirtyDays, rulingDepartment(form.deptId)).catch(() => undefined)

  /** Rents that were agreed for some of them don't go in silence. */
  function dropStages() {
    const lost = lostRentsText(form.stagedList, '取消')
    if (lost) toast(lost, 3000)
    form.stagedList = []
  }

  /** The terms have no room for scattered periods, which come back with others. */
  let isEven = false

  /** Makes the periods anew. Income that is shared has none of its own, and they wait until it no longer is. */
  function refreshPeriods() {
    if (isShared(form)) return
    const { price = 0, periodMonth } = form
    const hadStages = form.stagedList.length > 0
    // What an earlier change has cost is still to be told where its reply never came.
    const lost = lostRentsText(form.stagedList) || form.laidOut?.lost
    note()
    latest.drop('periods')
    const wasEven = isEven
    isEven = periodMonth === PAID_AT_ONCE || isSameContractMonth(form)
    if (isEven !== wasEven) turnTo<OwnerForm>(form, wasEven, isEven, EVEN_RENT)
    if (isEven || whyNoPeriods(form)) return dropStages()
    // Neither stages nor amounts of other terms must be saved with these.
    form.stagedList = []
    const sides = scatteredAgain(form)
    for (const { field, record } of sides) form[field] = record
    if (sides.length)
      return latest.run('periods', Promise.all(sides.map(({ record }) => withAmount(record, price))), worked =>
        sides.forEach(({ field }, index) => (form[field] = worked[index])),
      )
    if (!form.isStaged) return void (hadStages && toast('该门店不支持自定义付款周期，已取消', 3000))
    const terms = pick(form, ['beginTime', 'endTime', 'periodMonth', 'freeYear', 'freeMonth', 'freeDays', 'deptId'])
    form.laidOut = { ...form.laidOut!, lost }
    const request = makeOwnerStages({ ...terms, price: toYuan(price) })
    return latest.run('periods', okReply(request), reply => {
      form.stagedList = reply?.data ?? []
      form.laidOut = reply ? { ...form.laidOut!, lost: '' } : { price, terms: '', lost }
      if (hadStages || lost)
        toast(reply ? lost || '自定义付款周期已同步更改' : '请重新设置自定义付款周期', lost ? 3000 : undefined)
    })
  }

  /** A term of whole years keeps its length when its first day moves. */
  function measure(own = lengthOf(form.beginTime, form.endTime)) {
    length.value = own
    quickYear.value = wholeYears(own)
  }

  function moveTerm(beginTime: string, endTime: string) {
    if (beginTime === form.beginTime && endTime === form.endTime) return
    latest.drop('term')
    if (lengthUnits(freeLength(form))) toast(FREE_TIME_LOST)
    setTerm(form, beginTime, endTime)
    if (!form.endTime) return refreshPeriods()
    measure()
    const request = getOwnerContractDuration({ beginDate: beginTime, endDate: endTime, deptId: form.deptId })
    return latest.run('term', okReply(request), reply => {
      if (reply?.data) {
        const { endDate, year = 0, mon: month = 0, day = 0, prompt } = reply.data
        const counted = formatDate(endDate) || endTime
        if (counted !== endTime) setTerm(form, beginTime, counted)
        const {
          isMultiCycle,
          allocationDetailList: [period],
        } = form.ownerContractAllocationConfig
        // Rent-free time may have lengthened the term meanwhile.
        if (form.endTime === counted) {
          if (period && !isMultiCycle) update(period, { year, mon: month, day })
          measure({ year, month, day })
        }
        if (prompt) toast(prompt, 2000)
      }
      return refreshPeriods()
    })
  }

  /** Rent-free time outside the term lengthens it. */
  function takeFreeTime({ freeMonth, freeDays }: FreeTime, freePeriodPosition: FreePosition) {
    const free = { freeYear: 0, freeMonth, freeDays, freePeriodPosition }
    const own = { beginTime: form.beginTime, endTime: ownEnd(form) }
    const lengthens = freePeriodPosition === FreePosition.after && lengthUnits(freeLength(free)) > 0
    const answer: Promise<Record<keyof typeof own, string | number> | undefined> = lengthens
      ? okReply(calcFreePeriodTerm({ ...free, ...own })).then(reply => reply?.data)
      : Promise.resolve(own)
    return latest.run('free', answer, moved => {
      const endTime = formatDate(moved?.endTime)
      if (!endTime) return
      // The income may be shared by now.
      const isOther = isShared(form) || form.beginTime !== own.beginTime || ownEnd(form) !== own.endTime
      if (isOther) return toast(FREE_TIME_LOST)
      if (endTime !== form.endTime) toast('合同周期发生了变化')
      const beginTime = formatDate(moved?.beginTime) || own.beginTime
      followEnds(form.ownerContractAllocationConfig, form, { beginTime, endTime })
      update(form, free, { beginTime, endTime, lengthened: { from: own.endTime, to: endTime } })
      measure()
      return refreshPeriods()
    })
  }

  /** Waits for the periods that are being made; false, and the user is told, while there can be none. */
  async function mayLayOut(what: string) {
    const refusal = whyNoPeriods(form, what)
    if (refusal) toast(refusal)
    await latest.settled()
    return !refusal
  }

  /** Stages with rents of their own are kept: what was agreed for later years doesn't go with a touched digit. */
  function finishTyping() {
    const { price, stagedList, laidOut } = form
    if (price === undefined || price === laidOut?.price) return
    const agreed = laidOut?.agreed ?? { price: laidOut?.price, stages: stagedList }
    if (isShared(form) || agreed.stages.every(stage => stage.price === agreed.price)) return refreshPeriods()
    return latest.run('periods', hasThirtyDays(), thirtyDays => {
      // Whoever leaves the field next asks again, at the latest the save.
      if (thirtyDays === undefined || form.price !== price) return
      form.laidOut = { price, terms: note(), agreed }
      const { beginTime, endTime, periodMonth } = form
      const terms = { beginTime, endTime, price, periodMonth, thirtyDays }
      form.stagedList = changeRent(wholeStages(agreed.stages, terms), agreed.price, price, terms)
      toast('各阶段租金已按新租金更改，另行约定的保持不变', 3000)
    })
  }

  /** Makes them anew where the terms have changed since. */
  const keepUp = () => (isShared(form) || termsAt(form.price) === form.laidOut?.terms ? undefined : refreshPeriods())

  return reactive({
    quickYear,
    length,
    refreshPeriods,
    keepUp,

    /** A shared income knows no rent-free time, nor a term that one has lengthened. Both come back with a fixed rent. */
    switchMode(contractMode: OwnerMode) {
      const { beginTime, endTime: former } = form
      const endTime = ownEnd(form)
      const kindOf = (mode: OwnerMode) => [mode, beginTime, endTime].join()
      const blank = { ...NO_RENT_FREE, endTime, lengthened: undefined }
      turnTo<DraftForm>(form, kindOf(form.contractMode), kindOf(contractMode), blank)
      form.contractMode = contractMode
      if (form.endTime !== former) {
        toast('合同周期发生了变化')
        followEnds(form.ownerContractAllocationConfig, { beginTime, endTime: former }, form)
        measure()
      }
      followTerm(form.ownerContractAllocationConfig, form)
      void keepUp()
    },

    /** For a form that was filled from elsewhere: its periods stand as they are. */
    adopt() {
      if (form.endTime) measure()
      note()
    },

    /** For one that comes back as it was left: the session may have ended before its periods had followed the last change. */
    resume() {
      if (form.endTime) measure()
      const { laidOut, isStaged, stagedList, zeroRentPeriod } = form
      const haveFollowed =
        laidOut?.terms === termsAt(laidOut?.price) &&
        (!isStaged || stagedList.length > 0) &&
        sidesOf(zeroRentPeriod).every(side => form[sideFields[side]]?.amount)
      // A rent that was still being typed is all that may be left.
      return haveFollowed ? finishTyping() : refreshPeriods()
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
      quickYear.value = years
      return form.beginTime
        ? moveTerm(form.beginTime, endAfterYears(form.beginTime, years))
        : toast('请先选择一个开始日期')
    },

    pickFreeTime(free: FreeTime, position = form.freePeriodPosition) {
      const present = freeTimeIn(form)
      const isSame = free.freeMonth === present.freeMonth && free.freeDays === present.freeDays
      if (isSame && position === form.freePeriodPosition) return
      if (addDays(addMonthsWithinMonth(form.beginTime, free.freeMonth), free.freeDays) > ownEnd(form))
        return toast('免租期不能超过合同周期')
      return takeFreeTime(free, position)
    },

    typeRent(price: Fen | null | undefined) {
      form.price = price ?? undefined
    },
    finishTyping,
    /** Why the contract can't be saved with its stages. */
    checkStages: () =>
      lacksStages() || (form.stagedList.length && form.laidOut?.price !== form.price) ? '请重新设置自定义付款周期' : '',

    pickPayment(payment: Payment) {
      const { periodMonth } = form
      update(form, payment)
      return payment.periodMonth !== periodMonth && refreshPeriods()
    },

    async editScattered() {
      if (!(await mayLayOut('零散租期'))) return
      const terms = { ...form, rentalPeriodMode: PeriodMode.scattered, customizeInfoList: [] }
      const layout = await open('pages/ownerContract/gradingTenant', {}, { terms })
      if (!layout) return
      const { zeroRentPeriod, scatteredInfoBefore, scatteredInfoAfter } = layout
      update(form, { zeroRentPeriod, scatteredInfoBefore, scatteredInfoAfter })
      // Where the company prescribes stages, they are back once nothing is scattered.
      if (!sidesOf(zeroRentPeriod).length)
        return form.isStaged && !form.stagedList.length ? refreshPeriods() : undefined
      dropStages()
      form.isStaged = false
      note()
    },

    async editStages() {
      if (!(await mayLayOut('自定义付款周期'))) return
      // The stages may still be those of the rent before, where a reply was lost.
      await withLoading(Promise.resolve(finishTyping()))
      if (lacksStages()) await withLoading(Promise.resolve(refreshPeriods()))
      const thirtyDays = await withLoading(hasThirtyDays())
      if (thirtyDays === undefined) return
      const { beginTime, endTime, price = 0, periodMonth } = form
      const terms = {
        beginTime,
        endTime,
        price,
        periodMonth,
        thirtyDays,
      }
      const stages = await open(
        'pages/ownerContract/hierarchical',
        {},
        {
          terms,
          stages: wholeStages(form.stagedList, terms),
          free: freeTimeIn(form),
          isStaged: form.isStaged,
          isLocked: isLocked(stagesSetting()),
        },
      )
      if (!stages) return
      update(form, { stagedList: stages, isStaged: stages.length > 0 })
      const free = { freeYear: 0, ...freeTimeOf(stages) }
      // What the stages are the first to grant lies within the term, wherever the department usually puts it.
      if (lengthUnits(freeLength(free)) && !lengthUnits(freeLength(form))) form.freePeriodPosition = FreePosition.inside
      // The stages have the rent-free time from now on, unless it has lengthened the term.
      if (stages.length) update(form, EVEN_RENT, form.freePeriodPosition === FreePosition.inside && free)
      note()
    },
  })
}
