import { computed, reactive } from 'vue'
import { useDraft } from '@/components/form/useDraft'
import { useForm } from '@/components/form/useForm'
import { useAnswer } from '@/components/form/useLookup'
import { useSubmit } from '@/components/form/useSubmit'
import { uploadedIds } from '@/components/media/files'
import type { FileRecord } from '@/core/api/files'
import { toast } from '@/core/feedback'
import { showRecordAgain } from '@/core/navigation'
import { isOk, type CallOptions, type Envelope } from '@/core/request'
import {
  auditInstanceAppView,
  batchAudit,
  getAuditInstanceView,
  listActionNode,
  operationAudit,
  type AuditDecision,
  type AuditInstance,
  type Done,
} from '../api'
import { AuditResult, AuditStatus } from '../codes'
import { rejectTargets, type RejectTarget } from '../rules/nodes'
import { offersRepeat, rejectionWarnings } from '../rules/scenes'

/** What is decided, and how: one approval, or those of `idList` together. */
export interface OpinionSubject {
  result: AuditResult
  auditInstanceId?: string
  bizScene?: number
  /** May grow shorter while the form is open. */
  readonly idList?: readonly string[]
  /** What was typed already: a tap beside its sheet loses no opinion. */
  values?: OpinionValues
}

export interface OpinionValues {
  auditReason: string
  annexes: FileRecord[]
  nodeId: string
  repeatsFlow: boolean
}

export const newOpinion = (): OpinionValues =>
  reactive({ auditReason: '', annexes: [], nodeId: '', repeatsFlow: false })

/** What the form's fields need besides its values. */
export interface OpinionLook {
  label: string
  /** Of a batch. */
  count?: number
  /** Missing unless one approval is rejected. */
  targets?: RejectTarget[]
  offersRepeat: boolean
  warnings: string[]
}

/** A sheet about one approval words a rejection a little differently from the screen and the batch. */
const rejectionWords = {
  panel: { label: '驳回原因', missing: '请输入驳回原因' },
  other: { label: '驳回意见', missing: '请输入驳回理由' },
}

/** The nodes of an approval, and its scene where the opener didn't know it. */
async function askCourse(
  { auditInstanceId = '', bizScene }: OpinionSubject,
  options: CallOptions,
): Promise<Envelope<Partial<Pick<AuditInstance, 'nodeList'>> & { bizScene?: number }>> {
  if (!bizScene) return getAuditInstanceView({ auditInstanceId }, options)
  const { data: nodeList, ...reply } = await listActionNode({ auditInstanceId }, options)
  return { ...reply, data: { bizScene, nodeList } }
}

/** The form of a decision, whether it stands in a sheet or on a screen. `close` is called where nothing is left to decide. */
export function useOpinion(
  subject: OpinionSubject,
  wording: keyof typeof rejectionWords,
  onDone: (reply: Done | undefined) => void,
  close: () => void,
) {
  const { result, auditInstanceId } = subject
  const idList = computed(() => subject.idList ?? [])
  const isRejection = result === AuditResult.reject
  const words = rejectionWords[wording]
  const form = subject.values ?? newOpinion()
  useDraft(`opinion/${auditInstanceId ?? idList.value.join()}/${result}`, form)
  const course = isRejection && auditInstanceId ? useAnswer(options => askCourse(subject, options)) : undefined
  const scene = computed(() => course?.value?.data?.bizScene ?? subject.bizScene)
  const targets = computed(() => course && rejectTargets(course.value?.data?.nodeList ?? []))

  const look = computed<OpinionLook>(() => ({
    label: isRejection ? words.label : '审批意见',
    count: auditInstanceId ? undefined : idList.value.length,
    targets: targets.value,
    offersRepeat: !!targets.value && offersRepeat(scene.value, form.nodeId),
    warnings: isRejection ? rejectionWarnings(scene.value) : [],
  }))

  const { check } = useForm(form, [{ field: 'auditReason', message: words.missing, when: () => isRejection }])

  async function send(decision: AuditDecision) {
    const way = { nodeId: form.nodeId, isRepeatAuditFlow: look.value.offersRepeat && form.repeatsFlow ? 1 : 0 } as const
    const reply = await (auditInstanceId
      ? operationAudit({ ...decision, ...(isRejection && way), auditInstanceId })
      : batchAudit({ ...decision, auditInstanceIdList: [...idList.value] }))
    if (isOk(reply) && reply.data?.successFlag !== 0) return reply
    toast((!isOk(reply) && reply.msg) || '操作失败')
    // Somebody else may have been quicker.
    showRecordAgain()
    if (!auditInstanceId) return undefined
    const head = await auditInstanceAppView({ auditInstanceId }, { silent: true }).catch(() => undefined)
    if (head?.data && head.data.bizStatus > AuditStatus.running) close()
    return undefined
  }

  const { busy, submit } = useSubmit(async () => {
    if (!check()) return false
    if (look.value.count === 0) {
      toast('所选审批已被处理')
      return false
    }
    const reply = await send({
      auditResult: result,
      auditReason: form.auditReason,
      annexIdList: uploadedIds(form.annexes),
    })
    if (!reply) return false
    toast('操作成功')
    onDone(reply.data)
    return true
  })

  return { form, look, busy, submit }
}
