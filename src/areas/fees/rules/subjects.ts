import type { DictGroup } from '@/core/api/dictionaries'
import { depositGroup, feeSubjectTag } from '@/core/dictionaries'

export interface FeeSubject {
  id: string
  name: string
  tag?: string
  /** The id of its group, and the group's label. */
  bigId: string
  parentLable: string
}

export const SERVICE_GROUP = 'FEESUBJECT@SERVICE'

/** Fees of stored records may come without a tag. */
export const isPropertyFee = (line: { feeSubjectTag?: string; tag?: string; feeSubjectName?: string }) =>
  (line.feeSubjectTag || line.tag) === 'PROPERTY_FEE' || line.feeSubjectName === '物业费'

export const isDeposit = (subject: Pick<FeeSubject, 'parentLable'> | undefined) => subject?.parentLable === depositGroup

export const subjectsOf = (groups: readonly DictGroup[]): FeeSubject[] =>
  groups.flatMap(({ id: bigId, lable: parentLable, metaList }) =>
    (metaList ?? []).map(({ id, name, feeSubjectTag, tag }) => ({
      id,
      name,
      tag: feeSubjectTag || tag,
      bigId,
      parentLable,
    })),
  )

/** The ids of the subjects that stand for the rent itself. */
export const rentSubjectIds = (groups: readonly DictGroup[]): string[] =>
  subjectsOf(groups).flatMap(({ id, tag }) => (tag === feeSubjectTag.rent ? [id] : []))

/** Without the subjects' ids, which may be refused, the rent is known by its name. */
export const isRent = (
  { feeSubjectId, feeSubjectName }: { feeSubjectId: string; feeSubjectName: string },
  rentIds: readonly string[],
): boolean => (rentIds.length ? rentIds.includes(feeSubjectId) : feeSubjectName === '租金')

/** The groups with those of their subjects that match the keyword and aren't hidden; empty ones are left out. */
export function filterGroups(
  groups: readonly DictGroup[],
  keyword: string,
  hidden: readonly string[] = [],
): DictGroup[] {
  const wanted = keyword.trim().toLowerCase()
  return groups
    .map(group => ({
      ...group,
      metaList: (group.metaList ?? []).filter(
        ({ id, name }) => !hidden.includes(id) && name.toLowerCase().includes(wanted),
      ),
    }))
    .filter(({ metaList }) => metaList.length)
}
