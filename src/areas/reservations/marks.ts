/**
 * Names the marks of this area once as a readonly tuple of literals and registers the tuple's type
 * under `reservations` in `AreaMarks`.
 */
export const marks = [
  'mk_contract_reserve_bgydfy',
  'mk_contract_reserve_ck',
  'mk_contract_reserve_glfy',
  'mk_contract_reserve_hydj',
  'mk_contract_reserve_qxqz',
  'mk_contract_reserve_sc',
  'mk_contract_reserve_td',
  'mk_contract_reserve_tjyd',
  'mk_contract_reserve_xgydxx',
  'mk_contract_reserve_yqqz',
  'mk_contract_reserve_yqzkzf',
  'mk_contract_reserve_zf',
  'mk_contract_reserve_zjdj',
  'mk_contract_reserve_zkdh',
  'mk_house_book',
] as const

declare module '@/core/marks' {
  interface AreaMarks {
    reservations: typeof marks
  }
}
