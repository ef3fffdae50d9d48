import { toast } from '@/core/feedback'
import { mobileIn } from '@/core/phone'

/**
 * How long a field's text may get, as properties of Vant's field. Only typing has a limit: a text that came longer, from
 * elsewhere, is never cut. What is typed or pasted beyond it is told.
 */
export function lengthLimit(text: string | number | null | undefined, longest: string | number | undefined) {
  if (!longest) return {}
  const maxlength = Math.max(Number(longest), [...String(text ?? '')].length)
  return {
    maxlength,
    onInputCapture({ target, isComposing }: InputEvent) {
      if (isComposing) return
      const input = target as HTMLInputElement
      dropBlanks(input)
      cut(input, maxlength)
    },
  }
}

/** Vant's field would stay as it was where it is full, also when something else takes the place of its text. */
function cut(input: HTMLInputElement, maxlength: number): void {
  const text = [...input.value]
  const surplus = text.length - maxlength
  if (surplus <= 0) return
  const cursor = [...input.value.slice(0, input.selectionEnd ?? undefined)].length
  const kept = text.slice(0, Math.max(cursor - surplus, 0)).join('')
  input.value = kept + text.slice(Math.max(cursor, surplus)).join('')
  input.setSelectionRange(kept.length, kept.length)
  toast(`最多输入${maxlength}个字，多出的没有填入`)
}

/** A copied number brings blanks along, and a code dashes too: they mustn't take the place of its last digits. */
function dropBlanks(input: HTMLInputElement): void {
  if (input.type !== 'tel') return
  const clean = (text: string) =>
    input.inputMode === 'numeric' ? text.replace(/[^\d.]/g, '') : (mobileIn(text) ?? text.replace(/\s/g, ''))
  const text = clean(input.value)
  if (text === input.value) return
  const cursor = clean(input.value.slice(0, input.selectionEnd ?? undefined)).length
  input.value = text
  input.setSelectionRange(cursor, cursor)
}
