import type { Plain } from '@/core/navigation'
import type { Goals } from './rules/targets'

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
    'pages/dataAnalysis/inOutRoom': { query: { customerNature?: number; houseType?: number } }
    'pages/dataAnalysis/tenantContract': Plain
    'pages/dataAnalysis/userProfile': Plain
    'pages/dataAnalysis/vacancyRateStatistics': Plain
    'pages/dataAnalysis/workOrderRank': Plain
    'pages/dataAnalysis/workOrderRankDetail': { query: { employeeId: string; titleName: string; beginTime: string } }
    'pages/dataBoard/index': Plain
    /** `yearMonth`: the month's first day. It opens narrowed as the ranking was, so that it lists what the row has counted. */
    'pages/exitTarget/detail': {
      query: {
        listType: number
        deptId?: string
        deptName?: string
        empId?: string
        empName?: string
        yearMonth?: string
        houseType?: number
        signType?: number
      }
    }
    'pages/exitTarget/index': { query: { exitIndex?: number } }
    'pages/exitTarget/inOutRoomTarget': { query: { customerNature?: number } }
    /** The input is the department's own targets as they stand in the grid above, saved or not. */
    'pages/exitTarget/inOutRoomTargetSet': { query: TargetLevel; input?: Goals }
    'pages/exitTarget/inOutRoomTargetView': { query: TargetLevel }
    /** `type`: a `RankKind`. `bussinessType`: 1 contracts with tenants, 2 with owners. */
    'pages/exitTarget/roomRanking': { query: { signTimeType?: number; type?: number; bussinessType?: number } }
    'pages/operationalAnalysis/configuration': Plain
    'pages/operationalAnalysis/index': Plain
  }
}
