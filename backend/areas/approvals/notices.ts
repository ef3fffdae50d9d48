import type { Store } from '../../store'
import { notify } from '../messages/messages'
import type { ApprovalInstance } from './model'

/** The sub-type of a message tells the app from which list of the centre to open the approval. */
const kinds = {
  task: { type: 'workflow', subType: 71 },
  copy: { type: 'workflow', subType: 72 },
  outcome: { type: 'workflow', subType: 73 },
  progress: { type: 'workflow', subType: 74 },
  mention: { type: 'at', subType: 95 },
} as const

/** Tells people of a step in an approval; the message leads to it. */
export function tell(
  store: Store,
  { id, bizId, scene, title }: ApprovalInstance,
  kind: keyof typeof kinds,
  empIds: string[],
  [heading, content]: [heading: string, content: string],
): void {
  const about = { id: bizId, bizScene: scene, auditInstanceId: id, title }
  notify(store, empIds, { ...kinds[kind], title: heading, content, about })
}
