import type { Plain } from '@/core/navigation'

/** One level of a month's targets: that of the enterprise, or what lies below a department. */
interface TargetLevel {
  customerNature: number
  monthOffset: number
  deptId?: string
  deptName?: string
}

declare module '@/core/navigation' {
  interface Screens {
    'pages/dataAnalysis/cashFlowSummary': Plain
    'pages/dataAnalysis/inOutRoom': { query: { customerNature?: number } }
    'pages/dataAnalysis/tenantContract': Plain
    'pages/dataAnalysis/userProfile': Plain
    'pages/dataAnalysis/vacancyRateStatistics': Plain
    'pages/dataAnalysis/workOrderRank': Plain
    'pages/dataBoard/index': Plain
    'pages/exitTarget/index': { query: { exitIndex?: number } }
    'pages/exitTarget/inOutRoomTarget': { query: { customerNature?: number } }
    'pages/exitTarget/inOutRoomTargetView': { query: TargetLevel }
    /** `type`: a `RankKind`. `bussinessType`: 1 contracts with tenants, 2 with owners. */
    'pages/exitTarget/roomRanking': { query: { signTimeType?: number; type?: number; bussinessType?: number } }
    'pages/operationalAnalysis/index': Plain
  }
}
