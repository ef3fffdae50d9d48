/*
 * Builds the filters of the four approval lists out of shared pieces and turns what was chosen in
 * them into query fields. Each piece names the field it fills, or a pair of fields for a period.
 * The criteria pass through toListQuery before a list is asked for, since some names and values
 * differ there.
 */
import type { ApprovalListQuery } from '@/areas/approvals/api'
import { ApprovalList, approvalSceneList, auditStates, AuditStatus } from '@/areas/approvals/codes'
import { all, custom, days, thisMonth } from '@/components/filter/quickOptions'
import { deptEmpTab } from '@/components/filter/tabs'
import type { Criteria, FilterDefinition, OptionFilter } from '@/components/filter/types'

const { running, passed, rejected, withdrawn } = AuditStatus

const scene: OptionFilter = {
  key: 'bizScene',
  title: '审批类型',
  list: [all, ...approvalSceneList.map(({ id, name }) => ({ label: name, value: id }))],
}
const status: OptionFilter = {
  key: 'status',
  title: '审批状态',
  list: [all, ...[running, passed, rejected, withdrawn].map(value => ({ label: auditStates[value].text, value }))],
}
const viewed: OptionFilter = {
  key: 'isViewed',
  title: '查看状态',
  list: [all, { label: '未读', value: 0 }, { label: '已读', value: 1 }],
}
/**
 * Both ends count: -2 to 0 is today and the two days before it, hence three days.
 */
const begun: OptionFilter = {
  key: ['createTimeBegin', 'createTimeEnd'],
  title: '发起时间',
  list: [all, days('近3天', -2, 0), days('近7天', -6, 0), thisMonth('本月内'), custom],
}
const sentBack: OptionFilter = {
  key: 'isAuditReject',
  title: '审批子状态',
  list: [all, { label: '正常审批', value: 0 }, { label: '驳回重审', value: 1 }],
}
const submitter = { ...deptEmpTab, title: '发起人' }

/**
 * The Record type makes the compiler demand an entry for a list that is added to ApprovalList.
 */
export const centreFilters: Record<ApprovalList, FilterDefinition> = {
  [ApprovalList.toDecide]: { titleArr: [scene, submitter], moreTitleArr: [begun, sentBack] },
  [ApprovalList.decided]: { titleArr: [scene, status, submitter], moreTitleArr: [begun] },
  [ApprovalList.submitted]: { titleArr: [scene, status, submitter], moreTitleArr: [begun] },
  [ApprovalList.copied]: { titleArr: [viewed, scene, submitter], moreTitleArr: [begun, status] },
}

/** What is chosen, under the names that the lists read. */
export function toListQuery(criteria: Criteria): Partial<ApprovalListQuery> {
  // The flag is turned round under its other name: 1 becomes isProcessingNode 0, and 0 becomes 1.
  // The test for a number lets 0 through and leaves the field out when nothing definite was
  // chosen.
  const { deptId, maintainerId, isAuditReject } = criteria
  return {
    ...criteria,
    submitterDeptId: String(deptId ?? ''),
    submitterId: String(maintainerId ?? ''),
    ...(typeof isAuditReject === 'number' && { isProcessingNode: isAuditReject ? 0 : 1 }),
  }
}
