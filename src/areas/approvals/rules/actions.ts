/*
 * Works out which approval buttons a user gets, for the action bar of one approval and for a row
 * of a list in the approval centre. Both paths choose action codes from the approval's status and
 * the user's relation to it, then turn them into named buttons through one table. Array order is
 * display order, and nothing is stored between calls.
 */
import type { IconName } from '@/core/icons'
import type { HeldMarks } from '@/core/marks'
import type { ApprovalRow, AuditInstance } from '../api'
import { ApprovalAction, ApprovalList } from '../codes'
import { isApprover, isRefused, isSubmitter, isUnderApproval } from './audit'
import { currentNodeOf } from './nodes'
import { allowsResubmission, isResubmitted } from './resubmission'
import { isBegunAfresh } from './scenes'

const { agree, reject, addApprover, comment, urge, withdraw, resubmit, edit, originalContract, newContract } =
  ApprovalAction

export interface ApprovalButton {
  name: string
  action: ApprovalAction
  icon?: IconName
}

/**
 * A full Record, so an action without a name and icon here fails to compile.
 */
const buttons: Record<ApprovalAction, [name: string, icon: IconName]> = {
  [agree]: ['同意', 'circle-check'],
  [reject]: ['驳回', 'circle-x'],
  [addApprover]: ['加签', 'user-round-plus'],
  [comment]: ['评论', 'message-square-text'],
  [urge]: ['催办', 'bell-ring'],
  [withdraw]: ['撤销', 'undo-2'],
  [resubmit]: ['重新提交', 'send'],
  [edit]: ['编辑', 'square-pen'],
  [originalContract]: ['查看原房合同', 'file-clock'],
  [newContract]: ['查看新房合同', 'file-text'],
}

const toButton = (action: ApprovalAction): ApprovalButton => ({
  action,
  name: buttons[action][0],
  icon: buttons[action][1],
})

/** What the screen around the bar can do with its record. */
export interface BarOffers {
  canResubmit?: boolean
  canEdit?: boolean
  showsContracts?: boolean
}

function ownActions(instance: AuditInstance, { canResubmit, canEdit }: BarOffers): ApprovalAction[] {
  const submits = isSubmitter(instance)
  if (isUnderApproval(instance) && isApprover(instance)) {
    const node = currentNodeOf(instance.nodeList)
    // Without its nodes nobody knows whether this one was added itself.
    const mayAdd = instance.nodeList.length > 0 && !node?.addNode
    return [
      agree,
      ...(mayAdd ? [addApprover] : []),
      reject,
      comment,
      ...(submits ? [withdraw, urge] : []),
      ...(canEdit && node?.isEditable === 1 ? [edit] : []),
    ]
  }
  // Reached only by those who can't approve; somebody who is both was served above and got
  // withdraw and urge there.
  if (isUnderApproval(instance) && submits) return [comment, urge, withdraw]
  const mayResubmit =
    canResubmit && submits && isRefused(instance) && !isResubmitted(instance) && !isBegunAfresh(instance.bizScene)
  return mayResubmit ? [comment, resubmit] : [comment]
}

/** The buttons of the action bar, the most important first. */
export function approvalButtons(instance: AuditInstance, offers: BarOffers = {}): ApprovalButton[] {
  return [
    ...ownActions(instance, offers),
    ...(offers.showsContracts && instance.originalBizId ? [originalContract] : []),
    ...(offers.showsContracts && instance.newBizId ? [newContract] : []),
  ].map(toButton)
}

/** The buttons of a row in the approval centre, from left to right. */
export function listApprovalOperations(row: ApprovalRow, listType: number, marks: HeldMarks): ApprovalButton[] {
  // `isUnderApproval` compares strictly, so a status of "1" has to become 1 first. `bizStatus`
  // counts only where `auditStatus` is null or undefined.
  const state = { ...row, auditStatus: Number(row.auditStatus ?? row.bizStatus) }
  // The user's relation isn't checked here: the list type stands for it. The new name must follow
  // the spread to replace the usual one.
  if (listType === ApprovalList.toDecide)
    return isUnderApproval(state) ? [toButton(reject), { ...toButton(agree), name: '通过' }] : []
  if (listType !== ApprovalList.submitted) return [toButton(comment)]
  if (isUnderApproval(state)) return [toButton(withdraw), toButton(urge)]
  // The row's business state decides too: `allowsResubmission` looks it up by scene and may ask
  // for a mark.
  const mayResubmit =
    row.auditInstanceId &&
    isRefused(state) &&
    isSubmitter(state) &&
    !isResubmitted(row) &&
    allowsResubmission(row, marks)
  return mayResubmit ? [toButton(resubmit)] : []
}
