export const marks = [
  'mk_contract_owner',
  'mk_contract_owner_bg',
  'mk_contract_owner_ck',
  'mk_contract_owner_ckgrxx',
  'mk_contract_owner_cz',
  'mk_contract_owner_glfy',
  'mk_contract_owner_sc',
  'mk_contract_owner_scbrgjjl',
  'mk_contract_owner_tjbcxy',
  'mk_contract_owner_tjht',
  'mk_contract_owner_tz',
  'mk_contract_owner_tzhy',
  'mk_contract_owner_xgtzxx',
  'mk_contract_owner_xq',
  'mk_contract_owner_xz',
  'mk_contract_owner_yl',
  'mk_contract_owner_yldy',
  'mk_contract_owner_yqqr',
  'mk_contract_owner_yqqz',
  'mk_contract_owner_yqtzqr',
  'mk_contract_owner_yzdh',
  'mk_contract_owner_zf',
  'mk_contract_owner_zfbsc',
] as const

declare module '@/core/marks' {
  interface AreaMarks {
    ownerContracts: typeof marks
  }
}
