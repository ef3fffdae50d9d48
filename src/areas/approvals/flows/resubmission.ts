import { emitEvent } from '@/core/events'
import { screens, topScreen } from '@/core/navigation'
import { storage } from '@/core/storage'
import { setWorkFlowResubmitted } from '../api'

const KEY = 'workflowResubmitAuditInstanceId'
const LIFE = 30 * 60_000

interface Resubmission {
  id: string
  /** The screen that it began on. */
  screenId: string | undefined
  createdAt: number
}

const clearWorkflowResubmitAuditInstanceId = () => storage.remove(KEY)

/** Nothing once half an hour has passed, or the screen that it began on has been left. */
function getWorkflowResubmitAuditInstanceId(): string | undefined {
  const kept = storage.get<Resubmission>(KEY)
  const isAlive = kept && Date.now() - kept.createdAt <= LIFE && screens.some(screen => screen.id === kept.screenId)
  if (!isAlive) clearWorkflowResubmitAuditInstanceId()
  return isAlive ? kept.id : undefined
}

/**
 * Opens the form that sends a refused approval anew: its save marks that approval. Once the form has been left, no other
 * save does; nor does that of a form which is opened for something else, without an id.
 */
export async function openResubmission<Result>(id: string | undefined, openForm: () => Promise<Result>) {
  // A message may have led here from the form of another approval, which goes on afterwards.
  const below = storage.get<Resubmission>(KEY)
  clearWorkflowResubmitAuditInstanceId()
  if (id) storage.set(KEY, { id, screenId: topScreen.value?.id, createdAt: Date.now() } satisfies Resubmission)
  const result = await openForm()
  storage.set(KEY, below)
  return result
}

/** Called after a successful save and before going back. The save stands, whatever comes of this. */
export async function markWorkflowResubmitted(id = getWorkflowResubmitAuditInstanceId()): Promise<void> {
  if (!id) return
  await setWorkFlowResubmitted({ id }).catch(() => {})
  clearWorkflowResubmitAuditInstanceId()
  // It stands in the approval centre beside the one that was refused.
  emitEvent('refreshApprovalList')
}
