import { HouseType } from '@/areas/houses/codes'
import type { HeldMarks, Mark } from '@/core/marks'
import type { FollowUp, FollowUpFamily } from '../api'

/** Of the record that the notes are about, what decides on the right. */
export interface FollowUpSubject {
  /** 1 a private lead, 2 one of the public pool. */
  clueType?: number
  houseType?: number
}

type Right = Mark | ((subject: FollowUpSubject) => Mark | undefined)

const byPool = (own: Mark, pooled: Mark) => (subject: FollowUpSubject) => [own, pooled][(subject.clueType ?? 0) - 1]
const houseMarks: Partial<Record<number, Mark>> = {
  [HouseType.whole]: 'mk_house_index_scbrgjjl',
  [HouseType.shared]: 'mk_house_index_scbrgjjl',
  [HouseType.centralized]: 'mk_house_centralized_scbrgjjl',
}

const rights: Record<FollowUpFamily, Right> = {
  sourceTenant: byPool('mk_source_tenant_scbrgjjl', 'mk_source_tenant_gk_scbrgjjl'),
  sourceOwner: byPool('mk_source_owner_scbrgjjl', 'mk_source_owner_gp_scbrgjjl'),
  houseWhole: ({ houseType = 0 }) => houseMarks[houseType],
  contractTenant: 'mk_contract_tenant_scbrgjjl',
  contractOwner: 'mk_contract_owner_scbrgjjl',
  workorderRepair: 'mk_workorder_repair_scbrgjjl',
  workorderClean: 'mk_workorder_clean_scbrgjjl',
  workorderDistribution: 'mk_workorder_distribution_scbrgjjl',
  workorderUniversal: 'mk_workorder_universal_scbrgjjl',
  workorderComplaint: 'mk_workorder_complaint_scbrgjjl',
  workorderProblem: 'mk_sys_problem_scbrgjjl',
}

/** The right to remove one's own notes; undefined where nobody may. */
export function removalMark(family: FollowUpFamily, subject: FollowUpSubject = {}): Mark | undefined {
  const right = rights[family]
  return typeof right === 'function' ? right(subject) : right
}

/** Only whoever wrote a note by hand may remove it, and only with the right. */
export const mayRemove = (
  { isManual, createrId }: Pick<FollowUp, 'isManual' | 'createrId'>,
  mark: Mark | undefined,
  empId: string | undefined,
  marks: HeldMarks,
): boolean => isManual === 1 && createrId === empId && mark !== undefined && marks.has(mark)
