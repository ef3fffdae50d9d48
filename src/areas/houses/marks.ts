/**
 * Holds the mark names of the houses area and adds their type to the application's `AreaMarks`.
 * `as const` keeps each entry a literal type, so a misspelt mark can be told from a known one when
 * types are checked.
 */
export const marks = [
  'mk_house_centralized',
  'mk_house_centralized_add_fytp',
  'mk_house_centralized_bjfjbz',
  'mk_house_centralized_bjfyxx',
  'mk_house_centralized_bjtzhx',
  'mk_house_centralized_bjxm',
  'mk_house_centralized_ckcqxx',
  'mk_house_centralized_ckdj',
  'mk_house_centralized_del_fytp',
  'mk_house_centralized_fydjxg',
  'mk_house_centralized_fyjgplxg',
  'mk_house_centralized_gjjl',
  'mk_house_centralized_scbrgjjl',
  'mk_house_centralized_scxm',
  'mk_house_centralized_szfjtx',
  'mk_house_centralized_szgqdbft',
  'mk_house_centralized_tjxm',
  'mk_house_decentralized',
  'mk_house_index_bjfjbz',
  'mk_house_index_bjfy',
  'mk_house_index_bjtzhx',
  'mk_house_index_ckcqxx',
  'mk_house_index_ckdj',
  'mk_house_index_del_tp',
  'mk_house_index_fydjxg',
  'mk_house_index_fyjgplxg',
  'mk_house_index_gjjl',
  'mk_house_index_scbjtp',
  'mk_house_index_scbrgjjl',
  'mk_house_index_szfjtx',
  'mk_house_index_tjfy',

  'mk_house_harvestRanking_ck',
  'mk_house_harvestRanking_ckqys',
  'mk_house_houseRanking_ck',
  'mk_house_houseRanking_ckqys',
  'mk_house_vacantSearch',
  'mk_house_vacantSearch_ck',
  'mk_house_vacantSearch_ckyzdqr',
] as const

/**
 * Declaration merging adds the `houses` key without touching the core module. The type is read off
 * the array, so a new entry above needs no second edit.
 */
declare module '@/core/marks' {
  interface AreaMarks {
    houses: typeof marks
  }
}
