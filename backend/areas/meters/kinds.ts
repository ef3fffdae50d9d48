import type { MeterKind } from '@/areas/meters/codes'
import { meterMarks } from '@/areas/meters/rules/operations'
import type { Answer } from '../../context'

/** The handlers of both kinds of meter, each with its own rights. */
export const forEachKind = (answers: (kind: MeterKind, marks: (typeof meterMarks)[MeterKind]) => Answer[]): Answer[] =>
  (['electric', 'water'] as const).flatMap(kind => answers(kind, meterMarks[kind]))
