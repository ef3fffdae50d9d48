/*
 * Exercises the day check of the first column that useVisit returns. The settings are a ref
 * changed in place between calls, and the helper builds the columns anew each time, then gives two
 * messages: for the day in the form and for nextDays(3).
 */
import { reactive, ref } from 'vue'
import { expect, it } from 'vitest'
import { VisitWindow } from '@/areas/workOrders/rules/visits'
import { getNowDay, nextDays } from '@/core/date'
import type { Entry } from './useEntry'
import { useVisit } from './useVisit'

it('asks for another day where the department of a later house takes no visit so soon', () => {
  const settings = ref({ visitDateNew: { type: VisitWindow.any as number, value3: 3 as number | undefined } })
  const form = reactive({ visitDate: getNowDay() })
  const problems = (isNew: boolean) => {
    const { columns } = useVisit({ kind: 'repair', form, settings, isNew } as unknown as Entry)
    return [form.visitDate, nextDays(3)].map(day => columns.value[0]!.check!(day, form as never))
  }
  expect(problems(true)).toEqual(['', ''])
  settings.value.visitDateNew.type = VisitWindow.afterDays
  expect(problems(true)).toEqual(['请选择其他日期!', ''])
  expect(problems(false), 'as it was agreed before').toEqual(['', ''])
  // Without value3 the window has no length, so even the form's own day passes.
  settings.value.visitDateNew.value3 = undefined
  expect(problems(true), 'without a number of days').toEqual(['', ''])
})
