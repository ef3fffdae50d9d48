export const marks = [
  'mk_contract_renter',
  'mk_contract_tenant_chtzqrd',
  'mk_contract_tenant_ck',
  'mk_contract_tenant_ckgrxx',
  'mk_contract_tenant_cxzzhcz',
  'mk_contract_tenant_cz',
  'mk_contract_tenant_glfy',
  'mk_contract_tenant_hf',
  'mk_contract_tenant_htyq',
  'mk_contract_tenant_moretjdfyht',
  'mk_contract_tenant_sc',
  'mk_contract_tenant_scbrgjjl',
  'mk_contract_tenant_scfj',
  'mk_contract_tenant_sdzzhcz',
  'mk_contract_tenant_sdzzhql',
  'mk_contract_tenant_tjbcxy',
  'mk_contract_tenant_tjdfyht',
  'mk_contract_tenant_tjfj',
  'mk_contract_tenant_tz_btn',
  'mk_contract_tenant_tzbjz',
  'mk_contract_tenant_tzhy',
  'mk_contract_tenant_tzrtf',
  'mk_contract_tenant_xgtzxx',
  'mk_contract_tenant_xq',
  'mk_contract_tenant_xtzhxjz',
  'mk_contract_tenant_xz',
  'mk_contract_tenant_yl',
  'mk_contract_tenant_yldy',
  'mk_contract_tenant_yqqr',
  'mk_contract_tenant_yqqz',
  'mk_contract_tenant_zf',
  'mk_contract_tenant_zfbsc',
  'mk_contract_tenant_zkdh',
  'mk_contract_tenant_zkht_txrlyz',
  'mk_contract_tenant_zkzz',
  'mk_contract_tenant_znsbkh',
] as const

declare module '@/core/marks' {
  interface AreaMarks {
    tenantContracts: typeof marks
  }
}
