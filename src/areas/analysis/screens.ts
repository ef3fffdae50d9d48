import type { Plain } from '@/core/navigation'

declare module '@/core/navigation' {
  interface Screens {
    'pages/dataAnalysis/cashFlowSummary': Plain
    'pages/dataAnalysis/tenantContract': Plain
    'pages/dataAnalysis/userProfile': Plain
    'pages/dataAnalysis/vacancyRateStatistics': Plain
    'pages/dataAnalysis/workOrderRank': Plain
    'pages/dataBoard/index': Plain
    'pages/exitTarget/index': Plain
    'pages/exitTarget/inOutRoomTarget': Plain
    'pages/operationalAnalysis/index': Plain
  }
}
