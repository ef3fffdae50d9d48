import type { Plain } from '@/core/navigation'
import type { EquityChange } from './api/equity'
import type { AppealPlatform, EquityType } from './codes'

declare module '@/core/navigation' {
  interface Screens {
    'pages/marketing/index': Plain
    'pages/marketing/houseDropOffList': { query: { houseId: string; fullAddress: string; isLocked?: 1 } }
    'pages/marketing/account': Plain
    'pages/marketing/detailList': { query: { equityType?: EquityType } }
    'pages/marketing/detail': { query: { id: string; equityType: EquityType } }
    'pages/marketing/declarationRecord': Plain
    'pages/marketing/declarationRecordDetail': { query: { id: string } }
    /** It takes those that are open. */
    'pages/marketing/addAbnormal': { input: AppealPlatform[]; result: true }
    'pages/marketing/recordingList': { result: EquityChange }
  }
}
