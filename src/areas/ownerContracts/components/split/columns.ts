import { pickFeeSubject } from '@/areas/fees/flows/subjects'
import type { SubjectChoice } from '@/areas/fees/flows/subjectSource'
import type { Column, FieldOf } from '@/components/configured/columns'
import { turning } from '@/components/form/turnTo'
import { update } from '@/core/copy'
import type { OfSubject } from '../../api/split'
import { ShareType } from '../../codes'
import { INCOMPLETE, shareTypes } from '../../rules/split'

// The rows that the screens of the split are made of. What is required and empty fails with one message.

export const needed = (message = INCOMPLETE) => ({ required: true, message })

export const subjectColumn = <Model extends OfSubject>(
  choice: (model: Model) => SubjectChoice = () => ({}),
  message?: string,
): Column<Model> => ({
  ...needed(message),
  prop: 'feeSubjectId',
  name: '费用科目',
  type: 'link',
  text: model => model.feeSubjectName,
  async click(model) {
    const subject = await pickFeeSubject(model.feeSubjectId, choice(model))
    if (subject)
      update<OfSubject>(model, { feeSubjectId: subject.id, feeSubjectName: subject.name, feeSubjectPid: subject.bigId })
  },
})

/** The subjects that the other rows have. */
export const takenBy = (rows: readonly OfSubject[], own: OfSubject): SubjectChoice => ({
  disabled: rows.flatMap(row => (row === own ? [] : (row.feeSubjectId ?? []))),
})

export const percentColumn = <Model>(prop: FieldOf<Model>, name: string, message?: string): Column<Model> => ({
  ...needed(message),
  prop,
  name,
  type: 'number',
  unit: '%',
  limits: { max: 100, scale: 100, tooLarge: '百分比只能在1-100之间' },
})

/** An amount or a percentage, with the choice between the two; each has its own figure. */
export function shareColumns<Model extends object>(
  model: Model,
  [kind, value]: [FieldOf<Model>, FieldOf<Model>],
  [kindName, name]: [string, string],
  message?: string,
): Column<Model>[] {
  return [
    {
      prop: kind,
      name: kindName,
      type: 'choice',
      options: shareTypes,
      cb: turning(kind, { [value]: undefined } as Partial<Model>),
    },
    model[kind] === ShareType.amount
      ? { ...needed(message), prop: value, name, type: 'money' }
      : percentColumn(value, name, message),
  ]
}

export const monthsColumn = <Model extends { month?: number }>(name: string): Column<Model> => ({
  ...needed(),
  prop: 'month',
  name,
  type: 'number',
  unit: '个月',
  limits: { dot: 0, max: 120 },
  getVal: ({ month }) => month || undefined,
})
