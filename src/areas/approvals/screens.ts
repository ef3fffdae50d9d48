import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'

/** What the detail of an approval is opened with; `listType` names the list of the centre that it stands in. */
export type ApprovalQuery = { id: string; auditInstanceId?: string; bizScene?: number; listType?: number } & FromMessage

declare module '@/core/navigation' {
  interface Screens {
    'pages/approve/index': Plain
    'pages/approve/tenantDetail': { query: ApprovalQuery }
    'pages/approve/ownerDetail': { query: ApprovalQuery }
    'pages/approve/checkInDetail': { query: ApprovalQuery }
    'pages/approve/houseBookDetail': { query: ApprovalQuery }
    'pages/approve/billDetail': { query: ApprovalQuery }
    'pages/approve/billDetailNew': { query: ApprovalQuery }
    'pages/approve/recordDetail': { query: ApprovalQuery }
    'pages/approve/receiptDetail': { query: ApprovalQuery }
    'pages/approve/reimbursementDetail': { query: ApprovalQuery }
    'pages/approve/priceAdjustmentDetail': { query: ApprovalQuery }
    'pages/approve/distribution': { query: ApprovalQuery }
    'pages/approve/couponDetail': { query: ApprovalQuery }
  }
}
