/**
 * Lists the marks of the lock area and adds their type to the shared marks module; `as const`
 * keeps each one a literal type instead of a plain `string`.
 */
export const marks = [
  'mk_smartDevices_doorLoc_bd',
  'mk_smartDevices_doorLoc_ck',
  'mk_smartDevices_doorLoc_djsqmm',
  'mk_smartDevices_doorLoc_hqlsmm',
  'mk_smartDevices_doorLoc_jb',
  'mk_smartDevices_doorLoc_jdsqmm',
  'mk_smartDevices_doorLoc_mmyc',
  'mk_smartDevices_doorLoc_rlrl',
  'mk_smartDevices_doorLoc_scsqmm',
  'mk_smartDevices_doorLoc_seemm',
  'mk_smartDevices_doorLoc_set',
  'mk_smartDevices_doorLoc_sqmm',
  'mk_smartDevices_doorLoc_szsblwtbpl',
  'mk_smartDevices_doorLoc_txrlrl',
  'mk_smartDevices_doorLoc_xgglymm',
  'mk_smartDevices_doorLoc_xgmm',
  'mk_smartDevices_doorLoc_xgmsxy',
  'mk_smartDevices_doorLoc_yckm',
  'mk_smartdevice_doorlock',
] as const

/**
 * Merges into the interface declared there. This concerns types only and adds nothing at run time.
 */
declare module '@/core/marks' {
  interface AreaMarks {
    locks: typeof marks
  }
}
