import { useDraft, wayHere } from './useDraft'

/**
 * `useDraft` for a screen that fills in a part of the form below it. The screens that lead there say which record that is,
 * and the part as it was opened says which part. `place` tells it from others that may look the same.
 */
export function usePartDraft(part: object, place?: unknown): void {
  const way = wayHere()
  if (way) useDraft(`part/${way}\n${JSON.stringify([place, part])}`, part)
}
