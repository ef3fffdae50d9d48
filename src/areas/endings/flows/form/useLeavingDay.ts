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
  { variant, entry, record, config, has }: QuitState,
  { stored, application, type, day }: Sources,
) {
  const begin = () => formatDate(record.data?.beginTime)
  const lastDay = () => formatDate(record.data?.endTime)
  const window = computed(() =>
    quitDateWindow((!variant.hasLeft && config.fieldsObj.quiteDate) || {}, {
      ...{ today: getNowDay(), begin: begin() },
      applied: formatDate(application.value?.quitTime),
    }),
  )
  const endsOnLastDay = () => variant.endsOnLastDay || Boolean(record.data?.breakDateAllowEqual)

  function refusesNormal(): boolean {
    if (!endsOnLastDay()) return false
    if (!variant.hasLeft) return !isInWindow(lastDay(), window.value)
    const { canLaterDay } = record.data!
    return Boolean(canLaterDay) && addDays(getNowDay(), canLaterDay!) < lastDay()
  }

  /** The day that is known beforehand, with the type of quit that it makes. */
  const known = computed(() => {
    const wished = application.value?.quitTime ?? (has('application') ? entry.quitTime : undefined)
    if (wished && !stored.value) {
      const quiteDate = later(formatDate(wished), begin())
      return { quiteDate, terminateType: quiteDate === lastDay() ? QuitType.normal : QuitType.breach }
    }
    const { quiteDate, terminateType } = stored.value ?? entry.start ?? {}
    // The day of a room change gives way to the company's rules. One that was agreed on is for staff to change.
    const first = entry.nextBegin ? window.value.min : begin()
    return { quiteDate: quiteDate && later(quiteDate, first), terminateType }
  })

  function proposedType(): QuitType {
    const { terminateType } = (has('dayOfType') ? known.value : stored.value) ?? {}
    const before = buildSettings.isAffordableHousing && has('type') ? record.data?.stored?.terminateType : undefined
    const usual = variant.startsAs ?? (entry.type || refusesNormal() ? QuitType.breach : QuitType.normal)
    return terminateType ?? before ?? usual
  }

  const isOnLastDay = (kind: number | undefined) => has('dayOfType') && kind === QuitType.normal && endsOnLastDay()

  function proposedDay(): string {
    const { quiteDate, terminateType } = known.value
    if (quiteDate && isOnLastDay(terminateType) === isOnLastDay(type())) return quiteDate
    // Whoever has left already did so no later by breaking the term.
    if (!isOnLastDay(type())) return later(earlier(getNowDay(), quiteDate), begin())
    return formatDate((buildSettings.isHavePredictEndTime && record.data?.predictEndTime) || record.data?.endTime)
  }

  return {
    ...{ window, refusesNormal, proposedType, proposedDay },
    /** A company may bind a normal quit to the last day of the term. */
    isDayFixed: () => type() === QuitType.normal && Boolean(record.data?.breakDateAllowEqual),
    proposedPayDay(): string {
      const { quiteDate, predictTime } = stored.value ?? entry.start ?? {}
      // Nobody chose a pay day that is just the leaving day.
      const isOwn = predictTime && predictTime !== quiteDate && (stored.value || day() === known.value.quiteDate)
      return isOwn ? predictTime : day()
    },
  }
}
