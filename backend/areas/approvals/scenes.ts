import type { RecordFacts } from '@/areas/approvals/api'
import type { AuditScene } from '@/areas/approvals/codes'
import type { Store } from '../../store'
import type { ApprovalRequest } from './model'

/** What an approval means for the records of an area. */
export interface SceneRules<Data> {
  /** The last approver has agreed, or no approval was needed. A `fail` here refuses that last decision. */
  passed?(store: Store, request: ApprovalRequest<Data>): void
  /** It was rejected to its submitter, or withdrawn. */
  refused?(store: Store, request: ApprovalRequest<Data>, how: 'rejected' | 'withdrawn'): void
  /** What the centre's row needs in order to offer a resubmission. */
  facts?(store: Store, request: ApprovalRequest<Data>): RecordFacts
  /** Of a room change: the contracts before and after it. */
  contracts?(request: ApprovalRequest<Data>): { originalBizId: string; newBizId: string }
  /** After a refusal the record stands as if nobody had asked: a contract that was not voided is still an approved one. */
  forgetsRefusal?: boolean
  /** Approvers may edit the record while it is their turn. */
  isEditable?: boolean
}

export interface Scene<Data> extends SceneRules<Data> {
  id: AuditScene
}

const scenes = new Map<AuditScene, Scene<unknown>>()

/** Called once for a scene, at the top of a file of its area. Instances keep only the scene's number. */
export function defineScene<Data = undefined>(id: AuditScene, rules: SceneRules<Data> = {}): Scene<Data> {
  if (scenes.has(id)) throw new Error(`The approval scene ${id} is defined twice`)
  const scene = { ...rules, id }
  scenes.set(id, scene)
  return scene
}

export const sceneOf = ({ scene }: { scene: AuditScene }): Scene<unknown> => scenes.get(scene)!
