import { change, post, type ById, type Endpoint, type Page, type PageQuery } from '@/core/endpoint'
import type { DeviceKind } from '../codes'

/** A device, or a house with its meters, in the fields of its vendor. */
export interface VendorRecord {
  isBound?: 0 | 1
  /** 0: it has one price for all hours. */
  peakValley?: number
  isHaveElectricMeter?: 0 | 1
  isHaveWaterMeter?: 0 | 1
  meterInfoList?: VendorRecord[]
  [field: string]: string | number | undefined | VendorRecord[]
}
export type VendorQuery = PageQuery & { authAccountId: string; [criterion: string]: unknown }

const pull = post<VendorQuery, Page<VendorRecord>>
// One list holds its meters of both kinds, told apart by `energyType`.
const narun = pull('/app2b/sd/electric_meter/list_pull_narun_electric_meter')

const lists = {
  lock: {
    star: pull('/app2b/sd/door_lock/list_pull_star_lock_v2'),
    yunding: pull('/app2b/sd/door_lock/list_pull_yunding_lock_v2'),
    guojia: pull('/app2b/sd/door_lock/list_pull_guojia_lock'),
    sciener: pull('/app2b/sd/sciener/device_list'),
    zhiFang: pull('/app2b/sd/door_lock/list_pull_zhifang_lock'),
    marstech: pull('/app2b/sd/door_lock/list_pull_marstech_lock'),
    weiies: pull('/app2b/sd/door_lock/list_pull_weiies_lock'),
    adel: pull('/app2b/sd/door_lock/list_pull_adel_lock'),
    sakura: pull('/app2b/sd/door_lock/list_pull_sakura_lock'),
    nation: pull('/app2b/sd/door_lock/list_pull_nation_lock'),
    ruiwei: pull('/app2b/sd/door_lock/list_pull_ruiwei_lock'),
  },
  electric: {
    star: pull('/app2b/sd/electric_meter/list_pull_star_electric_meter_v2'),
    yunding: pull('/app2b/sd/electric_meter/list_pull_yunding_electric_meter_v2'),
    powerbee: pull('/app2b/sd/electric_meter/list_pull_powerbee_electric_meter'),
    joy: pull('/app2b/sd/electric_meter/list_pull_joy_electric_meter'),
    elecwatt: pull('/app2b/sd/electric_meter/list_pull_elecwatt_electric_meter'),
    tkaio: pull('/app2b/sd/electric_meter/list_pull_tkaio_house'),
    seebest: pull('/app2b/sd/electric_meter/list_pull_seebest_electric_meter'),
    narun,
    pilot: pull('/app2b/sd/electric_meter/list_pull_pilot_electric_meter'),
    chtqdq: pull('/app2b/sd/electric_meter/list_pull_chtqdq_electric_meter'),
    ymsino: pull('/app2b/sd/electric_meter/list_pull_ymsino_electric_meter'),
    hitachi: pull('/app2b/sd/electric_meter/list_pull_hitachi_air_condition'),
    whckyb: pull('/app2b/sd/electric_meter/list_pull_whckyb_electric_meter'),
    cnyiot: pull('/app2b/sd/electric_meter/list_pull_cnyiot_electric_meter'),
  },
  water: {
    star: pull('/app2b/sd/water_meter/list_pull_star_water_meter_v2'),
    yunding: pull('/app2b/sd/water_meter/list_pull_yunding_water_meter_v2'),
    powerbee: pull('/app2b/sd/water_meter/list_pull_powerbee_water_meter'),
    joy: pull('/app2b/sd/water_meter/list_pull_joy_water_meter'),
    narun,
    xingmiao: pull('/app2b/sd/water_meter/list_pull_xingmiao_water_meter'),
    chtqdq: pull('/app2b/sd/water_meter/list_pull_chtqdq_water_meter'),
    ymsino: pull('/app2b/water_meter/list_pull_ymsino_water_meter'),
    whckyb: pull('/app2b/water_meter/list_pull_whckyb_water_meter'),
  },
}

/** The devices in an account, by the vendor's name in paths. */
export const vendorLists: Record<DeviceKind, Record<string, Endpoint<VendorQuery, Page<VendorRecord>>>> = lists
export type ListedVendor<Kind extends DeviceKind> = keyof (typeof lists)[Kind]

const sync = (path: string) => change<ById>(path, { repeatable: true })

/** These have the back end fetch an account's devices from its vendor. */
export const vendorSyncs: Record<string, Endpoint<ById, void> | undefined> = {
  star: sync('/app2b/sd/star/device_sync'),
  yunding: sync('/app2b/sd/yunding/device_sync'),
  sciener: sync('/app2b/sd/sciener/device_sync'),
  joy: sync('/app2b/sd/joy/device_sync'),
  elecwatt: sync('/app2b/sd/elecwatt/device_sync'),
  narun: sync('/app2b/sd/narun/device_sync'),
  xingmiao: sync('/app2b/sd/xingmiao/device_sync'),
  pilot: sync('/app2b/sd/pilot/device_sync'),
  ymsino: sync('/app2b/sd/ymsino/device_sync'),
  hitachi: sync('/app2b/sd/hitachi/device_sync'),
  whckyb: sync('/app2b/sd/whckyb/device_sync'),
  cnyiot: sync('/app2b/sd/cnyiot/device_sync'),
}
