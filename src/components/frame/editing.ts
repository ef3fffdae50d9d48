import { inject, nextTick, provide, type InjectionKey } from 'vue'
import { toast } from '@/core/feedback'
import { topScreen } from '@/core/navigation'
import { useOperating } from '../operations/useOperating'
import type { RecordState } from './useRecord'

// An edit often sends more of a record than what was typed. So it begins with the record as it stands by then, and
// never takes back what a colleague has saved since the detail came.

/**
 * The record, read anew. Undefined where it didn't come, which the user has been told, and for whoever didn't wait: what
 * they had begun would come up over another screen.
 */
export async function renewed<Data>(record: RecordState<Data>): Promise<Data | undefined> {
  const screen = topScreen.value
  await record.reload()
  return record.failure || topScreen.value !== screen ? undefined : record.data
}

/** Reads the record anew for an operation of its menu, which somebody may have done meanwhile, or ruled out. */
export async function isStillOffered(
  type: string,
  record: RecordState<unknown>,
  operations: () => readonly { type: string }[],
): Promise<boolean> {
  if (!(await renewed(record))) return false
  const isOffered = operations().some(one => one.type === type)
  if (!isOffered) toast('状态已有变化，请核对')
  return isOffered
}

type Begin = (edit: () => unknown) => unknown
const key: InjectionKey<Begin> = Symbol('edits of a detail')

/** A second tap meanwhile begins nothing more. */
export function provideEditing(record: RecordState<unknown>): void {
  const { begin } = useOperating()
  provide(key, edit =>
    begin(async () => {
      if (!(await renewed(record))) return
      await nextTick()
      await edit()
    }),
  )
}

/** For the parts of a detail: begins an edit once the record was read anew, and their props hold it. */
export const useEditing = (): Begin => inject(key, edit => edit())
