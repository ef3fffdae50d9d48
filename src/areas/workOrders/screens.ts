import type { Plain } from '@/core/navigation'
import type { FromMessage } from '@/areas/messages/screens'

/** `isApprove` 1 opens the order from its approval, under the title `tit`. */
type OrderQuery = { id: string; goType?: string; isApprove?: 1; tit?: string; bizScene?: number } & FromMessage

declare module '@/core/navigation' {
  interface Screens {
    'pages/plugin/repairIndex': Plain
    'pages/plugin/cleaningIndex': Plain
    'pages/workorder/complaint/index': Plain
    'pages/workorder/distribution/index': Plain
    'pages/workorder/universal/index': Plain
    'pages/plugin/repairDetail': { query: OrderQuery }
    'pages/plugin/cleaningDetail': { query: OrderQuery }
    'pages/workorder/complaint/detail': { query: OrderQuery }
    'pages/workorder/distribution/detail': { query: OrderQuery }
    'pages/workorder/universal/detail': { query: OrderQuery }
    'pages/workorder/repair/add': { query: { id?: string; deptId?: string; isResubmit?: true } }
    'pages/workorder/cleaning/add': { query: { id?: string; deptId?: string; isResubmit?: true } }
    'pages/workorder/universal/add': { query: { id?: string; deptId?: string; isResubmit?: true } }
    'pages/workorder/distribution/add': {
      query: { id?: string; returnPageNum?: number; addType?: 'again'; deptId?: string }
    }
  }
}
