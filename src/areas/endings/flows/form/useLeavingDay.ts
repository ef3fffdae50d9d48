import { computed } from 'vue'
import { addDays, later } from '@/areas/billPlan/rules/dates'
import { update } from '@/core/copy'
import { formatDate, getNowDay } from '@/core/date'
import { buildSettings } from '@/core/settings'
import { QuitType } from '../../codes'
import { isInWindow, quitDateWindow } from '../../rules/days'
import type { QuitState } from './state'

/** When somebody leaves, and whether that ends the term or breaks it. */
export function useLeavingDay({ variant, isOfStored, form, record, config, application }: QuitState) {
  const { holder, isStored } = variant
  const window = computed(() =>
    quitDateWindow((!isStored && config.fieldsObj.quiteDate) || {}, {
      today: getNowDay(),
      begin: formatDate(record.data?.beginTime),
      applied: formatDate(application.value?.quitTime),
    }),
  )
  const endsOnLastDay = () => holder === 'ownerContract' || Boolean(record.data!.breakDateAllowEqual)
  const lastDay = () => formatDate(record.data!.endTime)
  const normalDay = () => formatDate((buildSettings.isHavePredictEndTime && record.data!.predictEndTime) || lastDay())
  const notBeforeBegin = (day: string) => later(day, formatDate(record.data!.beginTime))

  function refusesNormal(): boolean {
    if (!endsOnLastDay()) return false
    if (!isStored) return !isInWindow(lastDay(), window.value)
    const { canLaterDay } = record.data!
    return Boolean(canLaterDay) && addDays(getNowDay(), canLaterDay!) < lastDay()
  }

  const daysLeft: Record<number, string> = {}

  /**
   * Moves the day along, but not that of somebody who has left already, unless a normal quit is bound to the last day.
   * Whoever goes back to the type before finds the day that stood there.
   */
  function setType(terminateType: number): void {
    daysLeft[form.terminateType] = form.quiteDate
    const isOnLastDay = terminateType === QuitType.normal && endsOnLastDay()
    const usualDay = isOnLastDay ? normalDay() : notBeforeBegin(getNowDay())
    const staysAsItIs = isOfStored && !endsOnLastDay()
    const day = (staysAsItIs && form.quiteDate) || daysLeft[terminateType] || usualDay
    update(form, { terminateType, quiteDate: day, predictTime: day })
  }

  return { window, lastDay, notBeforeBegin, refusesNormal, setType }
}
