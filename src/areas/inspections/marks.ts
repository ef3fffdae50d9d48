/**
 * Names the inspection marks once; `as const` keeps them literal, so `AreaMarks` gets the exact
 * strings.
 */
export const marks = [
  'mk_inspection_index',
  'mk_inspection_index_pzxjd',
  'mk_inspection_record',
  'mk_inspection_record_bj',
  'mk_inspection_record_fsxjjj',
  'mk_inspection_record_sc',
  'mk_inspection_record_zwwx',
  'mk_inspection_task',
  'mk_inspection_task_ckqxyy',
] as const

declare module '@/core/marks' {
  interface AreaMarks {
    inspections: typeof marks
  }
}
