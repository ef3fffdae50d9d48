import { computed, onScopeDispose, reactive, watch } from 'vue'
import { renewed } from '@/components/frame/editing'
import { useRecord, type RecordState } from '@/components/frame/useRecord'
import { toast } from '@/core/feedback'
import type { Fen } from '@/core/money'
import { open, showRecordAgain, useScreen, type Place } from '@/core/navigation'
import type { Envelope } from '@/core/request'
import { session } from '@/core/session'
import {
  auditInstanceAppView,
  listActionNode,
  listBizAuditInstance,
  listThirdAuditHistory,
  type Audit,
  type AuditInstance,
  type AuditInstanceView,
  type AuditNode,
  type BizAuditInstances,
  type RecordFacts,
  type ThirdAuditHistoryRow,
} from '../api'
import { ApprovalAction, AuditPlatform, AuditRelation } from '../codes'
import { approvalButtons, type ApprovalButton } from '../rules/actions'
import type { ApprovalOperation, Audited } from '../rules/audit'
import { allowsResubmission, isResubmitted } from '../rules/resubmission'
import { beginResubmission, createPerformer } from './perform'
import { resubmitRouteByScene } from './resubmitPlaces'

/** What a screen adds to the usual behaviour of its approval. `Data` is its record. */
export interface ApprovalOptions<Data> {
  /** What the conditions and forms of a resubmission read, where the record doesn't carry it under these names. */
  facts?: (data: Data) => RecordFacts
  /** In place of the scene's usual condition. */
  canResubmit?: (data: Data, instance: AuditInstance) => boolean
  /** In place of the scene's usual form. */
  resubmitPlace?: (data: Data, instance: AuditInstance) => Place | undefined
  /** For a record that has no form here: hands it in again as it is. */
  resubmit?: (data: Data) => unknown
  /** How many screens the usual form goes back after its save. */
  returnPageNum?: number
  /** Whether anybody may still comment; usually they always may. */
  takesComments?: (data: Data) => boolean
  /** Offers "编辑" to approvers whose node may edit. */
  edit?: (data: Data) => unknown
  /** What it comes to, where another approver may edit it meanwhile. */
  sum?: (data: Data) => Fen
  /** Offers the contracts before and after a room change. */
  showsContracts?: boolean
  /** The screen stays after a withdrawal, instead of going back. */
  stays?: boolean
}

/** What the action bar needs. */
export interface ApprovalActions {
  /** The approval by which the record stands. */
  readonly current: AuditInstance | undefined
  readonly buttons: ApprovalButton[]
  /** Takes an action of the bar, or an approval entry of the record's own menu. */
  run(action: ApprovalAction | ApprovalOperation): Promise<void>
}

export interface Approval extends ApprovalActions {
  readonly records: RecordState<ApprovalRecords>
}

interface ApprovalRecords extends Partial<BizAuditInstances> {
  /** In place of the two lists, where the approval runs on an outside platform. */
  outside?: ThirdAuditHistoryRow[]
}

export const menuActions: Record<ApprovalOperation, ApprovalAction> = {
  passedOk: ApprovalAction.agree,
  turnDown: ApprovalAction.reject,
  urge: ApprovalAction.urge,
  undo: ApprovalAction.withdraw,
}

/** All else reaches beyond the one approval that a link lets its visitor into. */
const openToGuests: ApprovalAction[] = [ApprovalAction.agree, ApprovalAction.reject, ApprovalAction.comment]

/** Long enough to see that it worked. */
const PAUSE_BEFORE_LEAVING = 400

interface Host<Data> {
  record: RecordState<Data>
  bizId: (data: Data) => string
  current: () => AuditInstance | undefined
  reload: () => unknown
}

/** The buttons of an approval and what they do, for whoever has loaded it. */
export function useApprovalActions<Data extends object>(
  host: Host<Data>,
  options: ApprovalOptions<Data>,
): ApprovalActions {
  const { finish, redirect } = useScreen()
  const perform = createPerformer()
  const current = computed(host.current)
  let leaving: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(leaving))

  function refusedRecord(data: Data, { bizScene }: AuditInstance) {
    const bizId = host.bizId(data)
    return {
      contractId: bizId,
      checkInId: bizId,
      ...data,
      // A contract may still name the scene of an earlier approval.
      auditBizScene: bizScene,
      ...options.facts?.(data),
      bizId,
      bizScene,
    }
  }

  const buttons = computed(() => {
    const [data, instance] = [host.record.data, current.value]
    if (!data || !instance) return []
    const canResubmit =
      options.canResubmit?.(data, instance) ?? allowsResubmission(refusedRecord(data, instance), session.marks.value)
    const all = approvalButtons(instance, {
      canResubmit,
      canEdit: !!options.edit,
      showsContracts: options.showsContracts,
    })
    const isClosed = options.takesComments?.(data) === false
    return all.filter(
      ({ action }) =>
        !(isClosed && action === ApprovalAction.comment) && (!session.isGuest() || openToGuests.includes(action)),
    )
  })

  async function run(wanted: ApprovalAction | ApprovalOperation): Promise<void> {
    const [data, instance] = [host.record.data, current.value]
    if (!data || !instance) return
    const action = typeof wanted === 'string' ? menuActions[wanted] : wanted
    if (action === ApprovalAction.edit) return void (await options.edit?.(data))
    if (action === ApprovalAction.resubmit) {
      if (options.resubmit) return void options.resubmit(data)
      const form =
        options.resubmitPlace?.(data, instance) ??
        resubmitRouteByScene(refusedRecord(data, instance), options.returnPageNum)
      return beginResubmission(instance.auditInstanceId, form)
    }
    if (action === ApprovalAction.originalContract || action === ApprovalAction.newContract) {
      const id = action === ApprovalAction.newContract ? instance.newBizId : instance.originalBizId
      return void (id && open('pages/contract/tenant/detail', { id }))
    }
    const isDecision = action === ApprovalAction.agree || action === ApprovalAction.reject
    if (options.sum && isDecision) {
      const present = await renewed(host.record)
      if (!present) return
      if (options.sum(present) !== options.sum(data)) {
        // What else tells the sum follows.
        showRecordAgain()
        return toast('金额已有变化，请核对后再审批')
      }
    }
    const change = await perform(action, instance)
    // The contract that a move has made goes with its refusal, and the one before it holds again. Sent back to an earlier
    // approver, it stands.
    const { originalBizId, newBizId } = instance
    const isRefusal = change === 'refused' || (change && action === ApprovalAction.withdraw)
    if (isRefusal && options.showsContracts && options.stays && originalBizId && newBizId === host.bizId(data))
      return void redirect('pages/contract/tenant/detail', { id: originalBizId })
    if (change === 'left' && !options.stays) leaving = setTimeout(() => finish(), PAUSE_BEFORE_LEAVING)
    else if (change) await host.reload()
  }

  return reactive({ current, buttons, run })
}

/** An approval whose head and course came apart. */
export const instanceOf = (
  auditInstanceId: string,
  { bizStatus: auditStatus, ...head }: AuditInstanceView,
  nodeList: AuditNode[] = [],
): AuditInstance => ({ ...head, auditInstanceId, auditStatus, nodeList })

type Approved = Partial<Audit> & { id: string; tenantId?: string }

/** A record that was never under approval has no approvals to ask for. */
export const onceApproved = ({ id, auditInstanceId }: Approved): string => (auditInstanceId ? id : '')

async function askRecords(data: Approved, bizId: string): Promise<Envelope<ApprovalRecords>> {
  const { auditInstanceId } = data
  if (!bizId) {
    // An outside platform tells nothing of an approval without its record.
    if (!auditInstanceId || data.auditPlatform === AuditPlatform.outside) return { code: 200, data: {} }
    const query = { auditInstanceId }
    const [head, nodes] = await Promise.all([auditInstanceAppView(query), listActionNode(query)])
    const present = head.data ? [instanceOf(auditInstanceId, head.data, nodes.data)] : []
    return { ...head, data: { pendingAuditInstanceList: present } }
  }
  if (data.auditPlatform !== AuditPlatform.outside) {
    const reply = await listBizAuditInstance({ id: bizId })
    return { ...reply, data: reply.data ?? {} }
  }
  const reply = await listThirdAuditHistory({ id: auditInstanceId ?? '', bizId, tenantId: data.tenantId ?? '' })
  return { ...reply, data: { outside: reply.data ?? [] } }
}

/** A record whose reply doesn't name its approval, with the one that was found for it. */
export const withApproval = <Data extends Audited>(record: Data, { current }: ApprovalActions): Data & Audited => ({
  ...record,
  auditInstanceId: record.auditInstanceId || current?.auditInstanceId,
})

/** All approvals of the record that a screen shows, read whenever the record is. */
export function useApprovalRecords<Data extends Approved>(
  record: RecordState<Data>,
  bizId: (data: Data) => string,
): RecordState<ApprovalRecords> {
  const records = useRecord<ApprovalRecords>(async () => {
    const { data } = record
    return data ? askRecords(data, bizId(data)) : { code: 200, data: {} }
  })
  watch(() => record.data, records.reload)
  return records
}

/** The approval by which the record stands, once it has come. */
export function presentApproval({ data }: RecordState<ApprovalRecords>): AuditInstance | undefined {
  const [pending] = data?.pendingAuditInstanceList ?? []
  return pending && { ...pending, bizScene: pending.bizScene ?? pending.auditBizScene }
}

/**
 * The approvals of the record that a screen shows, for `ApprovalSection` and `ApprovalBar`. The record is read anew after
 * every action. `bizId` is for records approved under another id; where that isn't known it is empty, and only the
 * approval that the record names is shown.
 */
export function useApproval<Data extends Approved>(
  record: RecordState<Data>,
  { bizId = data => data.id, ...options }: ApprovalOptions<Data> & { bizId?: (data: Data) => string } = {},
): Approval {
  const records = useApprovalRecords(record, bizId)

  /** Whatever the list of approvals leaves open, the record's own fields tell. */
  function current(): AuditInstance | undefined {
    const { auditInstanceId, auditStatus, auditRelationType, auditBizScene, auditEmpNameList } = record.data ?? {}
    const present = presentApproval(records)
    if (present) {
      const bizScene = present.bizScene ?? auditBizScene
      return Object.assign({ auditEmpNameList, auditStatus, auditRelationType }, present, { bizScene })
    }
    if (!auditInstanceId || !auditStatus) return undefined
    const { historyAuditInstanceList, outside } = records.data ?? {}
    // Once it has been refused, an approval may stand among the past ones.
    const ended = historyAuditInstanceList?.find(instance => instance.auditInstanceId === auditInstanceId)
    const isKnown = historyAuditInstanceList || outside
    // Of somebody who has no part in it, a gateway may say nothing.
    if (auditRelationType === undefined && !isKnown) return undefined
    return {
      auditInstanceId,
      auditStatus,
      auditRelationType: auditRelationType ?? AuditRelation.none,
      auditEmpNameList,
      bizScene: auditBizScene ?? ended?.bizScene ?? ended?.auditBizScene,
      // Nothing is submitted anew before it is known whether that was done already. An outside platform never tells.
      isReSubmit: isKnown ? Number(!!ended && isResubmitted(ended)) : 1,
      nodeList: ended?.nodeList ?? [],
    }
  }

  return Object.assign(useApprovalActions({ record, bizId, current, reload: record.reload }, options), { records })
}
