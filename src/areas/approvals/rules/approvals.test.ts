/*
 * Checks the approval rules as plain functions: the buttons of the bar and of list rows, the
 * targets of a rejection, the warnings of a withdrawal and the handling of mentions. The two
 * tables lay each case over a default record, so a case names only what differs.
 */
import { expect, it } from 'vitest'
import { allMarks, noMarks } from '@/core/menu.fixtures'
import type { ApprovalRow, AuditInstance, AuditNode } from '../api'
import { approvalButtons, listApprovalOperations, type BarOffers } from './actions'
import { markMentions, stillMentioned, withMentions } from './comments'
import { rejectTargets } from './nodes'
import { offersRepeat, withdrawalWarnings } from './scenes'

/**
 * Joined in order, so a wrong sequence fails as well as a missing button.
 */
const names = (buttons: { name: string }[]) => buttons.map(({ name }) => name).join(' ')
const submitted: AuditNode = { type: 1, isCompleted: 1, submitNode: { submitter: '方圆', occurTime: 0 } }
/**
 * The second node is the first unfinished one, which makes it the current node; `more` shapes that
 * node alone.
 */
const turn = (more: Partial<AuditNode> = {}): AuditNode[] => [submitted, { id: 'n', type: 1, isCompleted: 0, ...more }]

it.each<[Partial<AuditInstance>, BarOffers, string]>([
  [{ auditRelationType: 0 }, {}, '评论'],
  [{ auditRelationType: 1 }, {}, '评论 催办 撤销'],
  [{ auditRelationType: 2, nodeList: turn({ isEditable: 1 }) }, { canEdit: true }, '同意 加签 驳回 评论 编辑'],
  [{ auditRelationType: 2, nodeList: turn({ addNode: { occurTime: 0 } }) }, { canEdit: true }, '同意 驳回 评论'],
  [{ auditRelationType: 2, nodeList: [] }, {}, '同意 驳回 评论'],
  [{ auditRelationType: 5 }, {}, '同意 加签 驳回 评论 撤销 催办'],
  [{ auditStatus: 5 }, { canResubmit: true }, '评论 重新提交'],
  [{ auditStatus: 5 }, {}, '评论'],
  [{ auditStatus: 6, isResubmit: 1 }, { canResubmit: true }, '评论'],
  [{ auditStatus: 6, isReSubmit: 0, isResubmit: 1 }, { canResubmit: true }, '评论 重新提交'],
  [{ auditStatus: 5, bizScene: 14 }, { canResubmit: true }, '评论'],
  [{ auditStatus: 9, newBizId: 'c2' }, { showsContracts: true }, '评论 查看新房合同'],
])('the bar of %o with %o offers %s', (state, offers, expected) => {
  // By default the approval is running and the user is its submitter. `state` comes last so that a
  // case can override any of it.
  const instance: AuditInstance = {
    auditInstanceId: 'i',
    bizScene: 10,
    auditStatus: 1,
    auditRelationType: 1,
    nodeList: turn(),
    ...state,
  }
  expect(names(approvalButtons(instance, offers))).toBe(expected)
})

/**
 * Sets `bizStatus` and no `auditStatus`, so these rows take the fallback. An explicit undefined in
 * `more` still overwrites: `auditBizScene: undefined` removes the 10, and the row then counts as
 * being in its own scene, while 13 does not.
 */
const rowOf = (more: Partial<ApprovalRow>) =>
  ({
    auditInstanceId: 'i',
    bizScene: 10,
    auditBizScene: 10,
    bizStatus: 5,
    auditRelationType: 1,
    ...more,
  }) as ApprovalRow

it.each<[number, Partial<ApprovalRow>, string]>([
  [1, { bizStatus: 1 }, '驳回 通过'],
  [2, { bizStatus: 1 }, '评论'],
  [4, {}, '评论'],
  [3, { bizStatus: 1 }, '撤销 催办'],
  [3, { status: 2 }, '重新提交'],
  [3, { status: 8 }, ''],
  [3, { auditBizScene: 13 }, ''],
  [3, { auditBizScene: undefined }, '重新提交'],
  [3, { bizStatus: 6, isResubmit: 1 }, ''],
  [3, { bizScene: 20, status: 7 }, ''],
  [3, { bizScene: 41 }, ''],
  [3, { bizScene: 32, status: 5 }, '重新提交'],
  [3, { bizScene: 42, bookStatus: 3 }, ''],
  [3, { bizScene: 101, auditBizScene: undefined }, '重新提交'],
  [3, { bizScene: 101, auditBizScene: 101, isSameAudit: '0' }, ''],
])('in list %i the row %o offers "%s"', (listType, row, expected) => {
  expect(names(listApprovalOperations(rowOf(row), listType, allMarks))).toBe(expected)
})

it('asks for the right to repeat a payment application', () => {
  // The same row offers 重新提交 in the table above, where only the marks differ.
  expect(listApprovalOperations(rowOf({ bizScene: 32, status: 5 }), 3, noMarks)).toEqual([])
})

it('names the finished nodes that a rejection can go back to', () => {
  // Five names exceed the three that are shown, so the label ends in 等5人.
  const five = [...'ABCDE'].map(name => ({ name }))
  // `slice(1)` drops the submitter's node, which already stands first. The pending node that
  // remains must not appear among the targets.
  const nodes = [submitted, { id: 'a', type: 2, isCompleted: 1, auditEmpIdNameList: five } as const, ...turn().slice(1)]
  expect(rejectTargets(nodes)).toEqual([
    { id: '', name: '发起人： 方圆' },
    { id: 'a', name: '审批人：A、B、C（等5人会签）' },
  ])
  // Scene 33 is refused only while the node id is empty; any id settles the answer before the
  // scene is looked at.
  expect([offersRepeat(33, ''), offersRepeat(33, 'a'), offersRepeat(41, '')]).toEqual([false, true, true])
  // Scene 15 warns in the detail but not as a row, which holds for a sublet and not for a room
  // change.
  expect([withdrawalWarnings(15).length, withdrawalWarnings(15, true).length]).toEqual([2, 0])
})

it('writes, finds and marks mentions, whatever the names hold', () => {
  // One name is the beginning of another, and the third holds characters with a meaning in regular
  // expressions.
  const people = [{ name: '林晓' }, { name: '林晓东' }, { name: 'Li (A+)' }]
  expect(withMentions('请@', people.slice(0, 2))).toBe('请@林晓 @林晓东 ')
  // The third mention is cut short, so its person drops out.
  expect(stillMentioned('@林晓 @Li (A', people)).toEqual([{ name: '林晓' }])
  expect(stillMentioned('@林晓东', people)).toEqual([{ name: '林晓东' }])
  // The text ends with a mention, so the split leaves an empty last piece, which is filtered out.
  expect(markMentions('<b>@林晓东</b>@Li (A+)', people)).toEqual([
    { text: '<b>', isMarked: false },
    { text: '@林晓东', isMarked: true },
    { text: '</b>', isMarked: false },
    { text: '@Li (A+)', isMarked: true },
  ])
})
