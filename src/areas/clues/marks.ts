/** Whoever may do one of these with the viewings that tenants have asked for sees them too. */
export const viewingMarks = [
  'mk_source_tenant_xsyy_qx',
  'mk_source_tenant_xsyy_zp',
  'mk_source_tenant_xsyy_zwgk',
  'mk_source_tenant_xsyy_zwsk',
] as const

/**
 * `as const` keeps each string as a literal type; without it they would widen to `string`, and the
 * declaration below would no longer carry the exact names. `clueMark` builds many of these from a
 * prefix and a suffix, with `gk` or `gp` for the public pool, so names here and suffixes there
 * have to change together.
 */
export const marks = [
  ...viewingMarks,
  'mk_source_tenant_bj',
  'mk_source_tenant_ck',
  'mk_source_tenant_cxjh',
  'mk_source_tenant_gb',
  'mk_source_tenant_gk_bj',
  'mk_source_tenant_gk_ck',
  'mk_source_tenant_gk_cxjh',
  'mk_source_tenant_gk_gb',
  'mk_source_tenant_gk_gxzy',
  'mk_source_tenant_gk_qd',
  'mk_source_tenant_gk_sc',
  'mk_source_tenant_gk_scbrgjjl',
  'mk_source_tenant_gk_tjtx',
  'mk_source_tenant_gk_tjzy',
  'mk_source_tenant_gk_zf',
  'mk_source_tenant_gk_zp',
  'mk_source_tenant_gxzy',
  'mk_source_tenant_sc',
  'mk_source_tenant_scbrgjjl',
  'mk_source_tenant_tjtx',
  'mk_source_tenant_tjzy',
  'mk_source_tenant_zf',
  'mk_source_tenant_zp',
  'mk_source_tenant_zwgk',

  'mk_source_owner_bj',
  'mk_source_owner_cxjh',
  'mk_source_owner_gb',
  'mk_source_owner_gp_bj',
  'mk_source_owner_gp_cxjh',
  'mk_source_owner_gp_gb',
  'mk_source_owner_gp_gxzy',
  'mk_source_owner_gp_sc',
  'mk_source_owner_gp_scbrgjjl',
  'mk_source_owner_gp_tjtx',
  'mk_source_owner_gp_tjzy',
  'mk_source_owner_gp_zf',
  'mk_source_owner_gp_zp',
  'mk_source_owner_gp_zrsp',
  'mk_source_owner_gxzy',
  'mk_source_owner_sc',
  'mk_source_owner_scbrgjjl',
  'mk_source_owner_tjtx',
  'mk_source_owner_tjzy',
  'mk_source_owner_zf',
  'mk_source_owner_zp',
  'mk_source_owner_zrgp',
] as const

/**
 * Merges this area's tuple into an interface of the core at compile time; nothing of it exists at
 * run time.
 */
declare module '@/core/marks' {
  interface AreaMarks {
    clues: typeof marks
  }
}
