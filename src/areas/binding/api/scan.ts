// Lumio meters are bound by the code that is printed on them, and learn their network over Bluetooth.
import type { ExtraFee } from '@/areas/meters/api/detail'
import type { MeterModel, PaymentMode } from '@/areas/meters/codes'
import { change, post } from '@/core/endpoint'
import type { Yuan } from '@/core/money'

export interface MeterCode {
  deviceNo: string
  commProviderCode?: string
  deviceCode?: string | null
  /** Where the code doesn't tell it. */
  type?: MeterModel
}

export interface MeterAnalysis extends Partial<MeterCode> {
  meterType?: number
  commProvider?: string
  firmwareProvider?: string
  funcSupportList?: string[]
  supportedCommProtocols?: string
}

/** Without the account where the user has said what the code doesn't tell. */
type Analyse = MeterCode & { authAccountId?: string }

export const analyzeStarMeterInfo = {
  electric: post<Analyse, MeterAnalysis>('/app2b/sd/electric_meter/star_info_analysis'),
  water: post<Analyse, MeterAnalysis>('/app2b/sd/water_meter/star_info_analysis'),
}

export interface MeterRegistration {
  authAccountId: string
  brand: number
  deviceNo: string
  paymentMode: PaymentMode
  overdraft?: Yuan
  /** Where it is installed. */
  name: string
  unitPrice?: Yuan
  extraFeeSettingList: ExtraFee[]
  extraInfo: Pick<MeterCode, 'commProviderCode' | 'deviceCode'>
}

/** Answers the meter's id; the same one however often it is registered. */
export const registerMeter = {
  electric: change<MeterRegistration, string>('/app2b/sd/electric_meter/register', { repeatable: true }),
  water: change<MeterRegistration, string>('/app2b/sd/water_meter/register', { repeatable: true }),
}

export interface MeterNetwork {
  meterId: string
  ssid: string
  pwd: string
}

/** The meter's answers to the frames with the network's name and password, as hex text. */
export interface WifiAnswers {
  ssidResCmd: string
  pwdResCmd: string
  /** The number of the command that they answer. */
  seq?: string
}

/** 1 when the meter has joined the network. */
export const checkStarWifi = change<MeterNetwork & WifiAnswers, number>(
  '/app2b/sd/electric_meter/check_star_wifi_suc',
  { repeatable: true },
)
