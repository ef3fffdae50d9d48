export const marks = [
  'mk_smartDevices_electric_bdms',
  'mk_smartDevices_electric_cb',
  'mk_smartDevices_electric_ck',
  'mk_smartDevices_electric_cxcz',
  'mk_smartDevices_electric_czdl',
  'mk_smartDevices_electric_dbql',
  'mk_smartDevices_electric_dd',
  'mk_smartDevices_electric_jbdb',
  'mk_smartDevices_electric_qdgd',
  'mk_smartDevices_electric_tzffms',
  'mk_smartDevices_electric_tzftms',
  'mk_smartDevices_electric_xgdbxx',
  'mk_smartDevices_electric_xgdfdj',
  'mk_smartDevices_electric_xgtzed',
  'mk_smartdevice_electricmeter',

  'mk_smartDevices_water_cb',
  'mk_smartDevices_water_ck',
  'mk_smartDevices_water_cxcz',
  'mk_smartDevices_water_cz',
  'mk_smartDevices_water_ds',
  'mk_smartDevices_water_jb',
  'mk_smartDevices_water_qdgs',
  'mk_smartDevices_water_ql',
  'mk_smartDevices_water_tzffms',
  'mk_smartDevices_water_xgsfdj',
  'mk_smartDevices_water_xgtzed',
  'mk_smartdevice_watermeter',
] as const

declare module '@/core/marks' {
  interface AreaMarks {
    meters: typeof marks
  }
}
