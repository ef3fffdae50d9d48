/**
 * Lists the area's marks as literals, from which the declaration below types them for core.
 */
export const marks = [
  'mk_bulletin',
  'mk_bulletin_bj',
  'mk_bulletin_ch',
  'mk_bulletin_cxfb',
  'mk_bulletin_fb',
  'mk_bulletin_sc',

  'mk_aiChat_ck',
  'mk_sys_problem_hf',
  'mk_sys_problem_scbrgjjl',
  'mk_sys_problem_tjfk',
] as const

declare module '@/core/marks' {
  interface AreaMarks {
    office: typeof marks
  }
}
