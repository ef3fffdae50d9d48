import type { FileRecord } from '@/core/api/files'
import { change, type ById, type Stamp } from '@/core/endpoint'

/** A note on a house, a lead, a contract, a bill or a work order. */
export interface FollowUp {
  id: string
  content?: string
  createTime: Stamp
  createrId: string
  createrName: string
  /** 1 where a person wrote it; what the system has written can't be removed. */
  isManual: 0 | 1
  picList?: FileRecord[]
}

const removal = (family: string) => change<ById>(`/app2b/${family}/remove`)

/** By what the note is about. */
export const removeFollowUp = {
  sourceTenant: removal('renter_clue/follow_up'),
  sourceOwner: removal('owner_clue/follow_up'),
  houseWhole: removal('house_room_follow_up'),
  contractTenant: removal('renter_contract_follow_up'),
  contractOwner: removal('owner_contract_follow_up'),
  workorderRepair: removal('repair_follow_up'),
  workorderClean: removal('clean_follow_up'),
  workorderDistribution: removal('distribution_follow_up'),
  workorderUniversal: removal('universal_follow_up'),
  workorderComplaint: removal('complaint_follow_up'),
  workorderProblem: removal('wo_problem_feedback_follow_up'),
}

export type FollowUpFamily = keyof typeof removeFollowUp
