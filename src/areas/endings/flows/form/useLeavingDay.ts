import { computed, type ComputedRef } from 'vue'
import { addDays, earlier, later } from '@/areas/billPlan/rules/dates'
import { formatDate, getNowDay } from '@/core/date'
import { buildSettings } from '@/core/settings'
import type { StoredQuit } from '../../api'
import { QuitType } from '../../codes'
import { isInWindow, quitDateWindow } from '../../rules/days'
import type { Applied } from '../lookups'
import type { QuitState } from './state'

interface Sources {
  /** The quit that was entered before. */
  stored: ComputedRef<Partial<StoredQuit> | undefined>
  application: ComputedRef<Applied | undefined>
  /** As they stand in the form. */
  type: () => number
  day: () => string
}

/** When somebody leaves, whether that ends the term or breaks it, and when their bill is due. */
export function useLeavingDay(
  { variant, entry, record, chosen, config, has }: QuitState,
  { stored, application, type, day }: Sources,
) {
  /** Left open overnight, the form keeps the day that its lines are for, and its type. */
  const opened = getNowDay()
  const begin = () => formatDate(record.data?.beginTime)
  const lastDay = () => formatDate(record.data?.endTime)
  const notBeforeBegin = (one: string) => later(one, begin())
  const windowOn = (today: string) =>
    quitDateWindow((!variant.hasLeft && config.fieldsObj.quiteDate) || {}, {
      ...{ today, begin: begin() },
      applied: formatDate(application.value?.quitTime),
    })
  const window = computed(() => windowOn(getNowDay()))
  const endsOnLastDay = () => variant.endsOnLastDay || Boolean(record.data?.breakDateAllowEqual)

  function refusesNormal(today = getNowDay()): boolean {
    if (!endsOnLastDay()) return false
    if (!variant.hasLeft) return !isInWindow(lastDay(), windowOn(today))
    const { canLaterDay } = record.data!
    return Boolean(canLaterDay) && addDays(today, canLaterDay!) < lastDay()
  }

  /** The day that is known beforehand, with the type of quit that it makes. */
  const known = computed(() => {
    const { terminateType, quiteDate } = stored.value ?? {}
    // The day of a room change gives way to the company's rules. One that was agreed on is for staff to change.
    const least = entry.nextBegin ? windowOn(opened).min : begin()
    if (quiteDate) return { quiteDate: later(quiteDate, least), terminateType }
    const wished = application.value?.quitTime ?? (has('application') ? entry.quitTime : undefined)
    if (!wished) return { quiteDate: entry.start?.quiteDate && later(entry.start.quiteDate, least) }
    const quitDay = notBeforeBegin(formatDate(wished))
    return { quiteDate: quitDay, terminateType: quitDay === lastDay() ? QuitType.normal : QuitType.breach }
  })

  function usualType(): QuitType {
    const before = buildSettings.isAffordableHousing && has('type') ? record.data?.stored?.terminateType : undefined
    const usual = variant.startsAs ?? (entry.type ? QuitType.breach : QuitType.normal)
    return before ?? (usual === QuitType.normal && refusesNormal(opened) ? QuitType.breach : usual)
  }
  const proposedType = () =>
    stored.value?.terminateType ?? (has('dayOfType') ? known.value.terminateType : undefined) ?? usualType()

  /** A company may bind a normal quit to the last day of the term. Any other day goes with either type. */
  const isBound = (kind: number | undefined) => has('dayOfType') && kind === QuitType.normal && endsOnLastDay()

  function proposedDay(): string {
    const { quiteDate, terminateType } = known.value
    const typed = chosen.days[isBound(type()) ? 'bound' : 'free']
    if (typed) return typed
    if (quiteDate && isBound(terminateType) === isBound(type())) return quiteDate
    // A quit that was entered as a normal one moves to no later day by becoming a breach.
    if (!isBound(type())) return notBeforeBegin(earlier(opened, stored.value && quiteDate))
    return formatDate((buildSettings.isHavePredictEndTime && record.data?.predictEndTime) || record.data?.endTime)
  }

  return {
    ...{ window, refusesNormal, proposedType, proposedDay },
    proposedPayDay(): string {
      const { quiteDate, predictTime } = stored.value ?? entry.start ?? {}
      // Nobody chose a pay day that is just the leaving day.
      const isOwn = predictTime && predictTime !== quiteDate && (stored.value || day() === known.value.quiteDate)
      return isOwn ? predictTime : day()
    },
    chooseDay: (quitDay: string) =>
      void (chosen.days = { free: quitDay, bound: isBound(type()) ? quitDay : chosen.days.bound }),
  }
}
