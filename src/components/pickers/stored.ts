/**
 * What stands for a stored choice that its list doesn't hold, so that it doesn't look unset: the record's own name for it,
 * if there is one. Many a record has 0 where nothing was chosen.
 */
export function storedText(value: unknown, isListed: boolean, name?: string): string {
  if (Number(value ?? 0) === 0) return ''
  return name || (isListed ? '原有选项' : '…')
}
