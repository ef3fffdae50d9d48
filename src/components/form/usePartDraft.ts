import { formatPath, screens, useScreenContext } from '@/core/navigation'
import { useDraft } from './useDraft'

/**
 * `useDraft` for a screen that fills in a part of the form below it. The screens that lead there say which record that is,
 * and the part as it was opened says which part.
 */
export function usePartDraft(part: object): void {
  const { entry } = useScreenContext() ?? {}
  const way = screens.slice(0, screens.findIndex(({ id }) => id === entry?.id) + 1).map(formatPath)
  if (way.length) useDraft(`part/${JSON.stringify([way, part])}`, part)
}
