import { isOneOf } from '@/core/menu'
import { approvalSceneList, AuditScene, SignType } from '../codes'

const sceneOf = (id: number | undefined) => approvalSceneList.find(scene => scene.id === id)

export const sceneName = (id: number | undefined): string => sceneOf(id)?.name ?? ''
/** The short name that heads an approval in a record's history. */
export const getBizSceneName = (id: number | undefined): string => sceneOf(id)?.prefixTxt ?? ''

const signTypeNames: Record<number, string> = {
  [SignType.fresh]: '新签',
  [SignType.renewal]: '续签',
  [SignType.change]: '换签',
  [SignType.sublet]: '转租',
}
export const signTypeName = (type: number): string => signTypeNames[type] ?? '其他'

const { roomChange, sublet } = AuditScene
const acceptances = [
  AuditScene.repairAcceptance,
  AuditScene.cleanAcceptance,
  AuditScene.distributionAcceptance,
  AuditScene.universalAcceptance,
]

/** A refusal undoes these, so they are begun afresh and never submitted anew. */
export const isBegunAfresh = (scene: number | undefined): boolean =>
  isOneOf(scene, roomChange, sublet, AuditScene.tenantVoid, ...acceptances)

/** Whether a rejection may ask for the flow to be run again; `nodeId` is empty for the submitter. */
export const offersRepeat = (scene: number | undefined, nodeId: string): boolean =>
  !!nodeId ||
  !isOneOf(
    scene,
    roomChange,
    sublet,
    AuditScene.invoice,
    AuditScene.billVoid,
    AuditScene.billEntry,
    AuditScene.flowVoid,
    ...acceptances,
  )

/** What a rejection does to the contracts of a room change or a sublet. */
export function rejectionWarnings(scene: number | undefined): string[] {
  if (!isOneOf(scene, roomChange, sublet)) return []
  const word = scene === roomChange ? '换房' : '转租'
  return [
    `① 驳回后，${word}新签合同将不可见，原合同自动还原成未退租状态；`,
    `② ${word}新签合同如果产生了非结转的收支流水，驳回后，流水将自动作废`,
  ]
}

/** What a withdrawal does to them. A row of the centre tells it for room changes only. */
export function withdrawalWarnings(scene: number | undefined, isRow = false): string[] {
  if (scene !== roomChange && (scene !== sublet || isRow)) return []
  return ['① 撤销后，换房新签合同将不可见，原合同自动还原；', '② 换房新签合同下的所有账单和流水将同步删除']
}
