import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { FreePosition } from '@/areas/billPlan/codes'
import { useTermLength } from '@/areas/billPlan/flows/useTermLength'
import {
  addDays,
  earlier,
  freeLength,
  later,
  lengthOf,
  lengthUnits,
  ownEnd,
  type Length,
} from '@/areas/billPlan/rules/dates'
import { useDecision } from '@/components/configured/useDecision'
import { useLookup } from '@/components/form/useLookup'
import { update } from '@/core/copy'
import { formatDate, getNowDay } from '@/core/date'
import { toast } from '@/core/feedback'
import { okReply } from '@/core/request'
import { calcTermWithFreePeriod, getContractDuration, getOwnerContractTimeLimit } from '../../api/drafting'
import { keptEnd } from '../../rules/decisions'
import { movedWith } from '../../rules/people'
import * as rules from '../../rules/term'
import type { FormState } from './state'

export const FREE_TIME_LOST = '合同期限已更改，请重新设置免租期'

/** The first and the last day and the rent-free time. */
export function useTerm(state: FormState) {
  const { form, fields, latest, variant, house, origin } = state
  /** The house whose owner's contract bounds the term. With `cuts`, a term beyond that is brought within. */
  const bound = shallowRef<{ housePid: string; cuts: boolean }>()
  const ownerLimit = useLookup(
    () => bound.value?.housePid ?? '',
    (housePid, options) => (housePid ? getOwnerContractTimeLimit({ housePid }, options) : undefined),
  )
  const limits = computed(() => rules.limitsOf(ownerLimit.value?.data, variant))
  /** The quick term that was chosen before there was a first day, in months. */
  const wanted = ref<number>()
  const { length, count } = useTermLength(form)
  /** The company's rules about the first day count from today, and in a renewal from the day after the old contract. */
  const referenceDay = () => (origin.renewed ? addDays(formatDate(origin.renewed.endTime), 1) : getNowDay())

  /** For a first day that is picked. */
  const beginRules = computed(() => {
    const { periodDate } = fields.value
    const { beforeDays, afterDays } = periodDate
    return variant.countsZeroDays
      ? { ...periodDate, beforeDays: String(beforeDays ?? ''), afterDays: String(afterDays ?? '') }
      : periodDate
  })

  const endRule = useDecision(keptEnd, () => (variant.mayKeepEnd ? state.deptId() : undefined))
  /** The old contract's last day, where a room change keeps it and it is still to come. */
  const keptDay = computed(() => {
    const day = endRule.value.isKept ? formatDate(origin.view?.renterContractViewDTO.endTime) : ''
    return day >= form.beginTime ? day : ''
  })
  const isEndLocked = computed(() => Boolean(keptDay.value) && endRule.value.isLocked)
  const isEndKept = () => Boolean(form.endTime) && form.endTime === keptDay.value
  /** Where staff may choose another last day, the one that they have handed in before stays with its house. */
  const isEndSettled = () =>
    Boolean(form.endTime) && !isEndLocked.value && variant.isSettled && state.terms.value.isSameHouse
  // The next department may leave no choice where the one before did.
  watch([keptDay, isEndLocked], ([endTime]) => {
    if (!endTime || ownEnd(form) === endTime || isEndSettled()) return
    if (form.endTime) toast('结束日期已改为原合同的结束日期')
    void change({ endTime, predictEndTime: endTime })
  })

  /** The quick term that is highlighted, in months. An end that is kept doesn't move with the first day. */
  const quickMonth = computed(() => {
    if (!form.endTime) return wanted.value
    return isEndKept() ? undefined : rules.quickTermOf(length.value)
  })

  /** The stays of co-residents begin and end with the term, unless somebody has said otherwise. */
  function moveStays(before: Pick<rules.Term, 'beginTime' | 'endTime'>) {
    const { signer } = form
    signer.togetherList = signer.togetherList.map(person => movedWith(person, before, form))
  }

  function write(patch: Partial<rules.Term>) {
    const { beginTime, endTime } = form
    update(form, patch)
    if (form.beginTime !== beginTime || form.endTime !== endTime) moveStays({ beginTime, endTime })
  }

  /** The back end's calendar has the last word on the end, by the rules of the department. */
  function askCalendar() {
    latest.drop('rentFree')
    if (!form.endTime) return latest.drop('term')
    const request = getContractDuration({ beginDate: form.beginTime, endDate: form.endTime, deptId: form.deptId })
    return latest.run('term', okReply(request), reply => {
      if (!reply?.data) return
      const { endDate, prompt } = reply.data
      const endTime = formatDate(endDate)
      // A day that nobody could put right stays, however long that calendar takes the term for.
      if (endTime && endTime !== form.endTime && !isEndKept()) write({ endTime, predictEndTime: endTime })
      count(reply.data)
      if (prompt) toast(prompt)
    })
  }

  async function change(patch: Partial<rules.Term>) {
    const { beginTime, endTime } = form
    write(patch)
    if (form.beginTime !== beginTime || form.endTime !== endTime) await askCalendar()
  }

  /** Another term has no rent-free time. */
  function changeTerm(patch: Partial<rules.Term>) {
    const isFreeLost = lengthUnits(freeLength(form)) > 0 && !lengthUnits(freeLength({ ...form, ...patch }))
    if (isFreeLost) toast(FREE_TIME_LOST)
    return change(patch)
  }

  /** The first day is proposed otherwise by now, and the rest of the term goes with it. */
  function followBegin(before: string) {
    if (form.predictBeginTime === before) form.predictBeginTime = form.beginTime
    moveStays({ beginTime: before, endTime: form.endTime })
    return askCalendar()
  }
  // One that nobody has picked follows the department's rules.
  watch(
    () => state.isBegun.value && !state.isChosen('beginTime') && form.beginTime,
    (day, before) => void (day && before && followBegin(before)),
    { flush: 'sync' },
  )

  const beginProblem = (date: string) => rules.checkBegin(date, beginRules.value, referenceDay())

  function pickBegin(date: string) {
    const refusal = beginProblem(date)
    if (refusal) return toast(refusal)
    // Rent-free time goes with another first day, and what it had lengthened the term by too.
    const endTime = ownEnd(form)
    const months = endTime === form.endTime ? quickMonth.value : rules.quickTermOf(lengthOf(form.beginTime, endTime))
    return changeTerm(rules.pickBegin({ ...form, endTime }, date, months, limits.value, variant))
  }

  function pickEnd(date: string) {
    const patch = rules.pickEnd(form, date, limits.value)
    if (!patch.endTime) toast(rules.lateEndText(limits.value))
    return changeTerm(patch)
  }

  function pickQuick(months: number) {
    if (months === quickMonth.value && form.endTime) return
    wanted.value = months
    if (!form.beginTime) return toast('请先选择一个开始日期')
    const whole = rules.pickQuick(form, months, {})
    const patch = rules.pickQuick(form, months, limits.value)
    if (patch.endTime !== whole.endTime) toast(rules.lateEndText(limits.value))
    return changeTerm(patch)
  }

  function pickRentFree(free: Length, freePeriodPosition = form.freePeriodPosition) {
    const picked = { freeYear: free.year, freeMonth: free.month, freeDays: free.day }
    const { beginTime, endTime: present } = form
    const endTime = ownEnd(form)
    latest.drop('rentFree')

    function accept(end: string) {
      const isMoved = end !== form.endTime
      if (isMoved) toast('合同周期发生了变化')
      update(form, { lengthened: { from: endTime, to: end }, freePeriodPosition })
      // Within the term it says nothing of the day on which the tenant is expected to leave.
      return change({ ...picked, ...(isMoved && { endTime: end, predictEndTime: end }) })
    }

    if (freePeriodPosition === FreePosition.inside || !lengthUnits(free)) {
      const refusal = rules.checkRentFree(free, endTime === present ? length.value : lengthOf(beginTime, endTime))
      return refusal ? toast(refusal) : accept(endTime)
    }
    const request = calcTermWithFreePeriod({ beginTime, endTime, ...picked, freePeriodPosition })
    return latest.run('rentFree', okReply(request), reply => {
      const end = formatDate(reply?.data?.endTime)
      if (limits.value.end && end > limits.value.end)
        return toast(variant.lateRentFreeText ?? rules.lateEndText(limits.value))
      return end && accept(end)
    })
  }

  function pickPredictedBegin(date: string) {
    const refusal = rules.checkPredictedBegin(date, form.beginTime)
    if (refusal) toast(refusal)
    else form.predictBeginTime = date
  }

  // The department of the new house may say only later that it keeps no last day.
  watch([bound, ownerLimit, keptDay], ([house, answer]) => {
    if (!house?.cuts || !answer) return
    // The old contract's last day holds, whatever the new house allows.
    const applied = isEndKept() ? { ...limits.value, end: undefined } : limits.value
    const { patch, notice } = rules.applyOwnerLimits(form, applied)
    if (!notice) return
    toast(notice)
    const { beginTime = form.beginTime, endTime = form.endTime } = patch
    void change(endTime && endTime < beginTime ? { ...patch, endTime: '', predictEndTime: '' } : patch)
  })

  /** With `cuts`, a term that was there before the house is held to its owner's contract and to the rules of its department. */
  function followHouse(cuts: boolean) {
    if (cuts) void askCalendar()
    bound.value = house.value && { housePid: house.value.housePid, cuts }
  }

  return reactive({
    length,
    quickMonth,
    wanted,
    isEndLocked,
    earliestBegin: computed(() => rules.earliestBegin(beginRules.value, referenceDay(), limits.value)),
    /** Before it the house isn't the company's to let. */
    ownersBegin: computed(() => limits.value.begin),
    latestBegin: computed(() => {
      const latest = rules.latestBegin(beginRules.value, referenceDay())
      return isEndLocked.value ? earlier(keptDay.value, latest) : latest
    }),
    latestEnd: computed(() => {
      const { end } = limits.value
      return end ? later(end, form.beginTime) : undefined
    }),
    followBegin,
    /** A day that was picked under another department may be none of this one's. Those that follow from another contract hold. */
    beginProblem: (date: string) =>
      variant.follows || !state.isChosen('beginTime') || date === limits.value.begin ? '' : beginProblem(date),
    pickBegin,
    pickEnd,
    pickQuick,
    pickRentFree,
    pickPredictedBegin,
    followHouse,
  })
}
