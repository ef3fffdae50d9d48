/** One thing that may be done with a record now. */
export interface OperationItem<Type extends string = string> {
  type: Type
  name: string
  icon: string
  /** The lower, the earlier. */
  sort: number
}

/** An operation of a menu's table: who may see it, and for which records. */
export interface MenuEntry<Rec, Type extends string> extends Omit<OperationItem<Type>, 'name'> {
  name: string | ((record: Rec) => string)
  /** One of these marks must be held; everybody sees an entry without any. */
  marks?: readonly string[]
  when?: (record: Rec) => boolean
}

/** The operations that the record's state and the person's marks leave; equal sorts keep the table's order. */
export function buildMenu<Rec, Type extends string>(
  entries: readonly MenuEntry<Rec, Type>[],
  record: Rec,
  marks: ReadonlySet<string>,
): OperationItem<Type>[] {
  return entries
    .filter(entry => !entry.marks || entry.marks.some(mark => marks.has(mark)))
    .filter(entry => !entry.when || entry.when(record))
    .map(({ type, name, icon, sort }) => ({ type, name: typeof name === 'string' ? name : name(record), icon, sort }))
    .sort((one, other) => one.sort - other.sort)
}

/** True for any of the values; a missing one is none of them. */
export const isOneOf = <Value>(value: Value | undefined, ...values: Value[]): boolean =>
  value !== undefined && values.includes(value)

/** What every record says about its approval. */
export interface Audited {
  /** 0 none, 1 running, 5 rejected, 6 withdrawn, 9 approved. */
  auditStatus?: number
  auditInstanceId?: string
  /** The viewer's part in it: 1 submitter, 2 approver, 5 both. */
  auditRelationType?: number
}

export const isFree = (record: Audited) => isOneOf(record.auditStatus, 0, 9)
export const isUnderApproval = (record: Audited) => record.auditStatus === 1
export const isRefused = (record: Audited) => isOneOf(record.auditStatus, 5, 6)
export const isSubmitter = (record: Audited) => isOneOf(record.auditRelationType, 1, 5)

const submits = (record: Audited) => isUnderApproval(record) && !!record.auditInstanceId && isSubmitter(record)
const approves = (record: Audited) =>
  isUnderApproval(record) && !!record.auditInstanceId && isOneOf(record.auditRelationType, 2, 5)

export type ApprovalOperation = 'urge' | 'undo' | 'passedOk' | 'turnDown'

export const approvalEntries: readonly MenuEntry<Audited, ApprovalOperation>[] = [
  { type: 'urge', name: '催办', icon: 'bell-ring', sort: 4, when: submits },
  { type: 'undo', name: '撤销', icon: 'undo-2', sort: 3, when: submits },
  { type: 'passedOk', name: '审批通过', icon: 'circle-check', sort: 1, when: approves },
  { type: 'turnDown', name: '审批驳回', icon: 'circle-x', sort: 2, when: approves },
]
