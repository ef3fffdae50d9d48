import { attempt, phoneSystem } from './result'

/** What an iPhone does with fields by itself, and nobody wants: call it once. */
export function prepareKeyboard(): void {
  // It enlarges the page for every field with small letters, and leaves it so.
  if (/iPhone/.test(navigator.userAgent))
    document.querySelector<HTMLMetaElement>('meta[name="viewport"]')!.content += ', maximum-scale=1'
  if (phoneSystem !== 'ios') return
  // The plugin takes away the bar with "done", which is the only way to close a keypad of digits.
  void attempt(async () => (await import('@capacitor/keyboard')).Keyboard.setAccessoryBarVisible({ isVisible: true }))
}
