/*
 * Mounts the timeline with hand-made nodes or outside rows and compares the text it renders. The
 * cases cover the time limit for taking back a comment, the wording of undecided nodes and the
 * history of an outside platform.
 */
import { mount } from '@vue/test-utils'
import { expect, it, onTestFinished, vi } from 'vitest'
import { session, type Employee } from '@/core/session'
import type { ApprovalCommentView, AuditNode } from '../api'
import ApprovalTimeline from './ApprovalTimeline.vue'

it('offers its author to take a comment back until it is two minutes old', async () => {
  // Has to come before `Date.now()` and the mount, so that the comment's age and the component's
  // timers follow the same faked clock.
  vi.useFakeTimers()
  // Runs after a failed expectation too, so later tests get the real clock back.
  onTestFinished(() => void vi.useRealTimers())
  session.setEmployee({ empId: 'me' } as Employee)
  const commentBy = (createrId: string) =>
    ({ id: createrId, createrId, createTime: Date.now() - 119_000, isRevoke: 0, content: '好' }) as ApprovalCommentView
  const node: AuditNode = { id: 'n', type: 1, isCompleted: 0, commentsList: [commentBy('me'), commentBy('other')] }
  const timeline = mount(ApprovalTimeline, { props: { nodeList: [node] } })
  expect(timeline.findAll('.comment').map(comment => comment.text().includes('撤销'))).toEqual([true, false])
  // The comments start 119 seconds old; another 1.5 seconds make 120.5, just past the limit of
  // 120.
  await vi.advanceTimersByTimeAsync(1500)
  expect(timeline.text()).not.toContain('撤销')
})

it('leaves a node open until somebody has decided', () => {
  const waiting: AuditNode = { id: 'n', type: 1, isCompleted: 0, auditEmpIdNameList: [{ name: '周敏' }] }
  // The empty `auditOneOfPassNode` is the point: its presence without a `completedTask` must not
  // count as a decision.
  const timeline = mount(ApprovalTimeline, { props: { nodeList: [{ ...waiting, auditOneOfPassNode: {} }] } })
  expect(timeline.get('.who').text()).toBe('周敏(审批中)')
})

it('says of nobody that their turn has come once the approval was refused', () => {
  const nodeList: AuditNode[] = [
    { id: 'a', type: 1, isCompleted: 1, auditOneOfPassNode: { completedTask: { personName: '周敏', auditResult: 2 } } },
    { id: 'b', type: 1, isCompleted: 0, auditEmpIdNameList: [{ name: '林晓' }] },
  ]
  // The same nodes are told under both statuses, so only `status` can change the wording for the
  // waiting approver.
  const told = (status: number) => mount(ApprovalTimeline, { props: { nodeList, status } }).text()
  // Sent back to an earlier approver, it goes on.
  expect([1, 5].map(told)).toEqual([expect.stringContaining('(审批中)'), expect.stringContaining('(未审批)')])
})

it("tells an outside platform's history, with the reasons of rejections only", () => {
  const outsideRows = [
    { auditType: 1, operatorName: '方圆' },
    { auditType: 2, auditResult: 1, operatorName: '周敏', auditReason: '可以' },
    { auditType: 2, auditResult: 2, operatorName: '林晓', auditReason: '太低' },
    { auditType: 3, operatorName: '' },
  ] as const
  // The passing row has a reason as well, 可以, which must not appear; the rejection's 太低 follows
  // the name directly.
  const steps = mount(ApprovalTimeline, { props: { outsideRows } }).findAll('li')
  expect(steps.map(step => step.text())).toEqual(['发起申请-方圆', '审批通过-周敏', '审批驳回-林晓太低', '审批流结束-'])
})
