import { toast } from '@/core/feedback'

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
      if (!isComposing && [...(target as HTMLInputElement).value].length > maxlength)
        toast(`最多输入${maxlength}个字，多出的没有填入`)
    },
  }
}
