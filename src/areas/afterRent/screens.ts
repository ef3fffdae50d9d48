import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'
import type { RoomChangeInput } from '@/areas/tenantContracts/flows/begin'

declare module '@/core/navigation' {
  interface Screens {
    'pages/contractSubcontract/cancelroom/index': Plain
    'pages/contractSubcontract/cancelroom/detail': { query: { id: string } & FromMessage }
    'pages/contractSubcontract/changeroom/index': Plain
    'pages/contractSubcontract/changeroom/detail': { query: { id: string } & FromMessage }
    'pages/contractSubcontract/extendroom/index': Plain
    'pages/contractSubcontract/extendroom/detail': { query: { id: string } & FromMessage }
    'pages/contractSubcontract/changeroom/contract/contractAdd': { input: RoomChangeInput }
    'pages/workorder/subletApply/index': Plain
    'pages/workorder/subletApply/detail': { query: { id: string } }
  }
}
