import { editsIn, update } from '@/core/copy'

/**
 * Writes into a form what somebody has chosen, and what follows from it. Whoever only looks at the present `choice` and
 * confirms it changes nothing: what was typed since stays. True for another one.
 */
export function takeChoice<Form extends object>(
  form: Form,
  choice: Partial<NoInfer<Form>>,
  following: Partial<NoInfer<Form>>,
): boolean {
  const isAnother = Object.keys(editsIn<object>(choice, form)).length > 0
  if (isAnother) update<object>(form, choice, following)
  return isAnother
}
