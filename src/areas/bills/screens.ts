import type { Plain } from '@/core/navigation'
import type { ApprovalQuery } from '@/areas/approvals/screens'
import type { BusinessInput } from '@/areas/houses/screens'
import type { FromMessage } from '@/areas/messages/screens'

declare module '@/core/navigation' {
  interface Screens {
    'pages/bill/index': Plain
    'pages/bill/billDetail': { query: { id: string; goType?: string } & FromMessage }
    'pages/bill/billDetailView': { query: ApprovalQuery & { fromFlowId?: string } }
    'pages/bill/addBill': { query: { houseId?: string }; input?: Pick<BusinessInput, 'house'> }
    'pages/bill/billwater/index': Plain
    'pages/bill/billwater/detail': { query: { id: string } }
    'pages/collectionCode/index': Plain
    'pages/bill/editBill': { query: { id: string; editType?: 'resubmit' } }
  }
}
