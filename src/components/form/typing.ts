import { prepareKeyboard } from '@/platform/keyboard'

/** Amounts and counts, unlike phones and card numbers, of which people mend a digit. */
const NUMBERS = '.number-field input, .van-stepper__input, [inputmode="decimal"]'
const DIGITS = '[type="tel"], [inputmode]'

/**
 * What holds for every input of the app. Most texts stand at the right edge, so that a tap beside one puts the cursor
 * before it, where typing makes nonsense: 3 becomes 31. The tap that enters a number therefore selects it, so that
 * what is typed replaces it, and in other texts the cursor goes to the end.
 */
export function startTyping(): void {
  prepareKeyboard()
  let before: Element | null = null
  document.addEventListener('pointerdown', () => (before = document.activeElement), true)
  document.addEventListener('click', () => {
    const input = document.activeElement
    if (input === before || !(input instanceof HTMLInputElement)) return
    if (input.matches(NUMBERS)) input.select()
    else if (input.selectionEnd === 0) input.setSelectionRange(input.value.length, input.value.length)
  })
  document.addEventListener('input', narrowDigits, true)
  for (const event of ['focus', 'input', 'blur']) document.addEventListener(event, holdPlace, true)
}

/**
 * A text area that grows with its text collapses for a moment while it is measured anew. The form below would move up,
 * and the tap with which the text was left would miss.
 */
function holdPlace({ target: area }: Event): void {
  if (!(area instanceof HTMLTextAreaElement)) return
  const { style } = area.parentElement!
  style.minHeight = `${area.offsetHeight}px`
  requestAnimationFrame(() => (style.minHeight = ''))
}

/** Digits that came as wide as characters are digits, before any field looks at them. */
function narrowDigits(event: Event): void {
  const { target: input } = event
  if (!(input instanceof HTMLInputElement) || !input.matches(DIGITS) || (event as InputEvent).isComposing) return
  // "㎡" is left for the field: narrowed, it would add a digit.
  const text = input.value.replace(/[！-～]/g, wide => wide.normalize('NFKC'))
  if (text === input.value) return
  const cursor = input.selectionEnd
  input.value = text
  input.setSelectionRange(cursor, cursor)
}
