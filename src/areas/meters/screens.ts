import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { SubMeter } from './api/detail'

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
    /** Without `from` it answers the sub meters that were ticked, beginning with those of its input. */
    'pages/smart-meter/selectSubMetercy': {
      query: { authAccountId: string; from?: 'detail'; meterId?: string }
      input?: SubMeter[]
      result: SubMeter[]
    }
    'pages/smart-meter/smartWater/index': Plain
    'pages/smart-meter/smartWater/detail': { query: { id: string; meterType?: number } & FromMessage }
  }
}
