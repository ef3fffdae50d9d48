/**
 * Lists the area's mark strings as a readonly tuple of literals and registers the tuple's type
 * under `devices` in the core module's `AreaMarks` interface. The type is taken from the array
 * itself, so a string added here or removed changes both at once.
 */
export const marks = [
  'mk_smartDevices_entranceGuard_ck',
  'mk_smartDevices_entranceGuard_cksqjl',
  'mk_smartDevices_entranceGuard_cktxjl',
  'mk_smartDevices_entranceGuard_cxlrrl',
  'mk_smartDevices_entranceGuard_dj',
  'mk_smartDevices_entranceGuard_jb',
  'mk_smartDevices_entranceGuard_jd',
  'mk_smartDevices_entranceGuard_mjsq',
  'mk_smartDevices_entranceGuard_scrlsq',
  'mk_smartDevices_entranceGuard_scrlzp',
  'mk_smartDevices_entranceGuard_txlrrl',
  'mk_smartDevices_entranceGuard_xgmjwhr',
  'mk_smartDevices_entranceGuard_yckm',

  'mk_smartDevices',
  'mk_smartDevices_account_bdzh',
  'mk_smartDevices_account_jbzh',
  'mk_smartDevices_account_xgzhsm',
  'mk_smartdevice_reportingInstallation_ch',
  'mk_smartdevice_reportingInstallation_cksbht',
  'mk_smartdevice_reportingInstallation_cxtj',
  'mk_smartdevice_reportingInstallation_sc',
  'mk_smartdevice_reportingInstallation_tjbzsq',
  'mk_smartdevice_reportingInstallation_zf',
] as const

/**
 * This merging exists only for the compiler. Without `as const` above, the type would widen to
 * plain strings.
 */
declare module '@/core/marks' {
  interface AreaMarks {
    devices: typeof marks
  }
}
