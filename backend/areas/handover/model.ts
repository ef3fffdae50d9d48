import type { HandoverLists } from '@/areas/handover/api'
import type { HandoverScene } from '@/areas/handover/codes'
import type { HolderKind } from '@/areas/handover/screens'

/** A record has one handover for each of its rooms and each scene. */
export interface HandoverKey {
  holder: HolderKind
  bizId: string
  roomId: string
  scene: HandoverScene
}

export interface Handover extends HandoverKey {
  id: string
  tenantId: string
  /** Their lines keep `fileIds`, never the files. */
  lists: HandoverLists
  fileIds: string[]
  comment: string
  createTime: number
  /** When the tenant or the owner agreed to it as it stands. */
  confirmedAt?: number
}
