import { lazy } from '../common/lazy'
import type { StateLook } from '@/core/codes'
import { openPopup } from '../overlay/dialogs'

export interface RecordChoice<Value> {
  value: Value
  title: string
  lines?: readonly string[]
  tag?: StateLook
  /** Why it can't be chosen now. */
  refusal?: string
}

export interface RecordChoiceOptions<Value> {
  title: string
  tips?: string
  choices: readonly RecordChoice<Value>[]
  /** The present choice, which is marked. */
  present?: Value
  /** With it a choice is made in two steps, for what isn't easily taken back; without it a tap decides. */
  confirmText?: string
  /** The work behind the confirming button. The choice stays open for another try unless it answers true. */
  submit?(value: Value): Promise<boolean>
  danger?: boolean
  /** A tap beside it doesn't close it. */
  staysOpen?: boolean
  /** A way on without any of the records; chosen, it answers null. */
  otherwise?: string
}

const RecordChooser = lazy(() => import('./RecordChooser.vue'))

/** One of a few records that the user can tell apart by a title and some lines. Undefined when they just closed it. */
export async function chooseRecord<Value>(options: RecordChoiceOptions<Value>): Promise<Value | null | undefined> {
  const index = await openPopup(RecordChooser, { options })
  return index === undefined || index === null ? index : options.choices[index]!.value
}
