/** How long a field's text may get. Only typing has a limit: a text that came longer, from elsewhere, is never cut. */
export const lengthLimit = (
  text: string | number | null | undefined,
  maxlength: string | number | undefined,
): number | undefined => (maxlength ? Math.max(Number(maxlength), [...String(text ?? '')].length) : undefined)
