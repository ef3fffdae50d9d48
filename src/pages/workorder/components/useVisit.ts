/*
 * Turns the day and the hours of a visit into two rows of the entry form and looks up whether the
 * chosen slot is full. The form is the shared state: picking a slot writes its hours there, and
 * both the lookup's key and the rows are read from it. Kinds of work without a visit get no rows
 * and ask nothing.
 */
import { computed } from 'vue'
import { upperLimitCheck } from '@/areas/workOrders/api/orders'
import type { OrderEntry } from '@/areas/workOrders/api/records'
import { hasVisit } from '@/areas/workOrders/rules/kinds'
import { isVisitDay, slotText, usualSlots, visitWindow, wireHour } from '@/areas/workOrders/rules/visits'
import type { Column } from '@/components/configured/columns'
import { useLookup } from '@/components/form/useLookup'
import { pickRows } from '@/components/pickers/pick'
import { update } from '@/core/copy'
import { getNowDay } from '@/core/date'
import { withLoading } from '@/core/feedback'
import { isRequired } from '@/core/fieldConfig'
import type { Entry } from './useEntry'

export const SLOT_FULL = '该时段已约满'

/** The day and the slot of a visit as rows of the entry form, and whether that slot is full. */
export function useVisit({ kind, form, config, settings }: Entry) {
  const slot = () => {
    const { sourceType, houseId, bizId, subBizId = '', visitDate, visitBeginTime, visitEndTime, id = '' } = form
    return { sourceType, houseId, bizId, subBizId, visitDate, visitBeginTime, visitEndTime, workOrderId: id }
  }
  // The key is text because slot() builds a new object on each call, and equal slots must give
  // equal keys. Nothing is asked until an end time is there.
  const checked = useLookup(
    () => JSON.stringify(slot()),
    (_, options) => (hasVisit(kind) && form.visitEndTime ? upperLimitCheck[kind](slot(), options) : undefined),
  )
  // False too while no answer has come, so a slot counts as full only once the lookup says so.
  const isFull = computed(() => !!checked.value?.data)

  // Waits for the settings first, or the usual slots could be offered in place of the configured
  // ones. A dismissed picker leaves the form as it was.
  async function chooseSlot() {
    await withLoading(config.loaded())
    const slots = settings.value.visitTimeNew?.list ?? usualSlots
    // Compares whole hours: a begin time of "09:00" parses to 9 and matches a minValue of 9 or
    // "09". Without a time it is NaN, which equals nothing, so the index is -1.
    const present = slots.findIndex(({ minValue }) => Number(minValue) === parseInt(String(form.visitBeginTime)))
    const picked = await pickRows('上门时间段', [slots.map(slot => slotText(slot.minValue, slot.maxValue))], [present])
    if (!picked) return
    const { minValue, maxValue, restriction = 0, upperLimit } = slots[picked[0]!]!
    update(form, {
      visitBeginTime: wireHour(minValue),
      visitEndTime: wireHour(maxValue),
      restriction,
      upperLimit,
    })
  }

  const columns = computed<Column<OrderEntry>[]>(() => {
    const { visitDateNew = {}, visitTimeNew } = settings.value
    if (!hasVisit(kind)) return []
    return [
      {
        ...{ prop: 'visitDate', name: '上门日期', type: 'date', message: '请选择上门日期' },
        ...{ ...visitWindow(visitDateNew, getNowDay()), required: isRequired(visitDateNew) },
        // An empty text accepts the day.
        check: day => (isVisitDay(visitDateNew, day) ? '' : '请选择其他日期!'),
      },
      {
        ...{ prop: 'visitEndTime', name: '上门时间段', type: 'link', message: '请选择上门时间段' },
        note: isFull.value ? SLOT_FULL : undefined,
        required: isRequired(visitTimeNew),
        text: slotText(form.visitBeginTime, form.visitEndTime),
        click: chooseSlot,
      },
    ]
  })

  return { isFull, columns }
}
