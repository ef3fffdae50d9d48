import type { FromMessage } from '@/areas/messages/screens'

/** What the detail of an approval is opened with; `listType` names the list of the centre that it stands in. */
export type ApprovalQuery = { id: string; auditInstanceId?: string; bizScene?: number; listType?: number } & FromMessage

declare module '@/core/navigation' {
  interface Screens {
    'pages/approve/index': { query: { listType?: number } }
    'pages/approve/search': { query: { listType: number; id?: string } }
    /** One approval by its `id`, or those of `idList` together. `deleteFlag`: the new contract of a room change is gone. */
    'pages/approve/operating': {
      query: { type: 'turnDown' | 'passedOk'; id?: string; bizScene?: number }
      input?: { idList: string[] }
      result: { isStillTaskPerson?: number; deleteFlag: boolean }
    }
    /** `q` is the secret of a link into one approval. */
    'pages/approve/partner': { query: { q: string } }
    'pages/approve/comment': { query: { id: string }; result: true }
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
