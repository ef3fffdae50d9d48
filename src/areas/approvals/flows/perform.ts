import { ref } from 'vue'
import { lazy } from '@/components/common/lazy'
import { confirm, openPopup } from '@/components/overlay/dialogs'
import { toast } from '@/core/feedback'
import { openPlace, showRecordAgain, topScreen, type Place } from '@/core/navigation'
import { okReply, type Envelope } from '@/core/request'
import { settings } from '@/core/settings'
import { operationRevoke } from '../api'
import { ApprovalAction, AuditResult } from '../codes'
import { withdrawalWarnings } from '../rules/scenes'
import { openResubmission } from './resubmission'
import { newOpinion, type OpinionValues } from './useOpinion'

const OpinionPopup = lazy(() => import('../components/OpinionPopup.vue'))
const AddSignPanel = lazy(() => import('../components/AddSignPanel.vue'))
const CommentPopup = lazy(() => import('../components/CommentPopup.vue'))
const NoticePopup = lazy(() => import('../components/NoticePopup.vue'))

/** The approval that is acted on. */
export interface ApprovalTarget {
  auditInstanceId: string
  bizScene?: number
  auditEmpNameList?: string[]
}

/**
 * changed: it has to be read anew · refused: it went back to its submitter, and has ended · left: it is out of the user's
 * hands as well · undefined: nothing happened.
 */
export type ApprovalChange = 'changed' | 'refused' | 'left' | undefined

/** A reply that refuses by its data alone may still carry the gateway's word for success. */
const reasonIn = ({ msg = '' }: Envelope) => (/成功|success|^ok$/i.test(msg) ? '' : msg)

const changedIf = (isDone: unknown): ApprovalChange => (isDone ? 'changed' : undefined)

async function withdraw({ auditInstanceId, bizScene }: ApprovalTarget, isRow: boolean): Promise<ApprovalChange> {
  async function submit() {
    const reply = await okReply(operationRevoke({ auditInstanceId }))
    const isDone = reply?.data?.successFlag === 1
    if (reply) toast(isDone ? '撤销成功' : (isRow && reasonIn(reply)) || '操作失败')
    // Somebody may have decided meanwhile.
    if (reply && !isDone) showRecordAgain()
    return isDone
  }
  const tips = withdrawalWarnings(bizScene, isRow).join('\n') || undefined
  return (await confirm({ title: '你确定要撤销申请吗？', icon: 'warning', tips, danger: '撤销', submit }))
    ? 'left'
    : undefined
}

/**
 * Carries out what belongs to an approval itself, for the action bar, a record's own menu and the rows of the centre
 * alike. Whether an urging goes by SMS too is remembered from one to the next.
 */
export function createPerformer({ isRow = false } = {}) {
  const bySms = ref(settings.isOpenApproveSmsRemind)
  const opinions = new Map<string, OpinionValues>()

  return async function perform(action: ApprovalAction, target: ApprovalTarget): Promise<ApprovalChange> {
    const { auditInstanceId, bizScene, auditEmpNameList = [] } = target
    switch (action) {
      case ApprovalAction.agree:
      case ApprovalAction.reject: {
        const result = action === ApprovalAction.agree ? AuditResult.pass : AuditResult.reject
        const key = `${auditInstanceId}/${result}`
        const values = opinions.get(key) ?? newOpinion()
        opinions.set(key, values)
        const change = await openPopup(OpinionPopup, { subject: { result, auditInstanceId, bizScene, values } })
        if (change) opinions.delete(key)
        return change
      }
      case ApprovalAction.addApprover:
        return openPopup(AddSignPanel, { auditInstanceId })
      case ApprovalAction.comment:
        return changedIf(await openPopup(CommentPopup, { auditInstanceId }))
      case ApprovalAction.urge:
        await openPopup(NoticePopup, {
          auditInstanceId,
          auditEmpNameList,
          bySms: bySms.value,
          onTick: isTicked => (bySms.value = isTicked),
        })
        return undefined
      case ApprovalAction.withdraw:
        return withdraw(target, isRow)
      default:
        return undefined
    }
  }
}

const performers = new WeakMap<object, ReturnType<typeof createPerformer>>()

/** For a record's own menu, which is built anew for each tap: what was typed stays with the screen on top. */
export function performHere(action: ApprovalAction, target: ApprovalTarget): Promise<ApprovalChange> {
  const screen = topScreen.value!
  const perform = performers.get(screen) ?? createPerformer()
  performers.set(screen, perform)
  return perform(action, target)
}

/** One decision on several approvals, on those that are still `chosen` when it is sent. */
export const decideBatch = (result: AuditResult, chosen: () => string[], values: OpinionValues) =>
  openPopup(OpinionPopup, {
    subject: {
      result,
      values,
      get idList() {
        return chosen()
      },
    },
  })

/** Opens the form of a refused approval, which marks it as resubmitted after its save. */
export async function beginResubmission(auditInstanceId: string, form: Place | undefined): Promise<void> {
  if (!form) return toast('暂不支持重新提交')
  await openResubmission(auditInstanceId, () => openPlace(form))
}
