import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/contractExd/rechargeRecord': { query: { contractId: string } }
    'pages/contractExd/consumptionRecord': { query: { contractId: string; uniqueId?: string } }
    /** `price` is the balance of that account, in fen. */
    'pages/contractExd/rechargeFee': {
      query: { contractId: string; accountType: number; deptId: string; price?: number; contractSigner: string }
    }
    'pages/smart-meter/index': Plain
    'pages/smart-meter/detail': { query: { id: string } & FromMessage }
    'pages/smart-meter/singleMeter': {
      query: { houseId: string; fullAddress: string; isPubArea?: number; source?: string }
    }
    'pages/smart-meter/smartWater/index': Plain
    'pages/smart-meter/smartWater/detail': { query: { id: string; meterType?: number } & FromMessage }
    'pages/smart-meter/smartWater/singleWater': {
      query: { houseId: string; fullAddress: string; meterType: number; source?: string }
    }
  }
}
