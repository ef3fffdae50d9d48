/*
 * Mounts `useApproval` in a small component and checks that the scene of a refused approval is
 * found whichever source names it, since the resubmit button depends on it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it } from 'vitest'
import { useRecord } from '@/components/frame/useRecord'
import { connectEndpoints } from '@/core/endpoint'
import { provideScreen } from '@/core/navigation/screen'
import { AuditRelation, AuditScene, AuditStatus } from '../codes'
import { useApproval, type Approval } from './useApproval'

const approved = { auditInstanceId: 'a1', nodeList: [] }

// In the first case the pending entry has no scene, so the record's `auditBizScene` fills it; in
// the second nothing is pending, and the past entry is matched by its id 'a1'.
it.each([
  ['the record', { pendingAuditInstanceList: [approved] }, { auditBizScene: AuditScene.checkIn }],
  ['its past approval', { historyAuditInstanceList: [{ ...approved, bizScene: AuditScene.checkIn }] }, {}],
])('lets a refused check-in be submitted anew where only %s names the scene', async (_, approvals, named) => {
  connectEndpoints(async () => ({ code: 200, data: approvals }))
  const data = {
    ...{ id: 's1', status: 1, auditInstanceId: 'a1', auditStatus: AuditStatus.rejected },
    ...{ ...named, auditRelationType: AuditRelation.submitter },
  }
  let approval!: Approval
  const detail = {
    setup: () => void (approval = useApproval(useRecord(async () => ({ code: 200, data })))),
    render: () => null,
  }
  // The parent provides the screen because Vue's `inject` reads from ancestors, not from what a
  // component provides itself.
  mount({
    setup: () => provideScreen({ id: 'screen', query: {}, forms: new Set() } as never),
    render: () => h(detail),
  })
  // The approvals are read again once the record has come, so both loads must settle first.
  await flushPromises()
  expect(approval.buttons.map(({ name }) => name)).toContain('重新提交')
})
