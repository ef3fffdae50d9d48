/*
 * Adds comments to an approval and lets their authors withdraw them. Adding settles who is really
 * mentioned, sends the notices and then stores the comment. Withdrawing keeps the stored comment
 * and only stamps withdrawnAt.
 */
import { COMMENT_WITHDRAWAL_TIME, mentionOf } from '@/areas/approvals/rules/comments'
import { fail } from '../../context'
import type { Store } from '../../store'
import { colleagues } from '../accounts/departments'
import { staffOf } from '../houses/staff'
import type { ApprovalInstance, Comment } from './model'
import { tell } from './notices'
import { awaitedIds, currentNode } from './state'

export type NewComment = Pick<Comment, 'empId' | 'content'> & Partial<Pick<Comment, 'mentionedIds' | 'fileIds'>>

export function addComment(store: Store, instance: ApprovalInstance, comment: NewComment): Comment {
  const { empId, content, fileIds = [] } = comment
  // A mention needs both the id in the request and the colleague's mention text in the content, so
  // a name deleted from the text before sending notifies nobody.
  const mentionedIds = colleagues(store, instance.tenantId)
    .filter(colleague => comment.mentionedIds?.includes(colleague.empId) && content.includes(mentionOf(colleague)))
    .map(colleague => colleague.empId)

  const { name } = staffOf(store, empId)
  const text = `${name}评论了${instance.title}：${content}`
  // Leaves out the author and the people who already got the mention notice, so that one comment
  // doesn't reach anybody twice.
  const others = (empIds: string[]) => empIds.filter(id => id !== empId && !mentionedIds.includes(id))
  tell(store, instance, 'mention', mentionedIds, [`${name}在审批评论中提到了您`, text])
  // The submitter's words go to those who have to decide now; anybody else's go to the submitter.
  if (empId === instance.submitterId) tell(store, instance, 'task', others(awaitedIds(instance)), ['审批评论', text])
  else tell(store, instance, 'progress', others([instance.submitterId]), ['审批评论', text])

  // When no node has its turn any more, the comment hangs on the last one, so an instance needs at
  // least one node.
  return store.approvalComments.add({
    id: store.newId(),
    instanceId: instance.id,
    nodeId: (currentNode(instance) ?? instance.nodes.at(-1)!).id,
    empId,
    content,
    mentionedIds,
    fileIds,
    createTime: store.now(),
  })
}

export function withdrawComment(store: Store, comment: Comment, empId: string): void {
  if (comment.empId !== empId) fail('只能撤销自己的评论')
  if (comment.withdrawnAt) fail('该评论已撤回')
  // A comment exactly COMMENT_WITHDRAWAL_TIME old can still be withdrawn.
  if (store.now() - comment.createTime > COMMENT_WITHDRAWAL_TIME) fail('评论超过2分钟，不可撤销')
  comment.withdrawnAt = store.now()
}
