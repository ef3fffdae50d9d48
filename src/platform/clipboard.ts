/*
 * Writes text to the clipboard, through Capacitor on phones and the browser's own interface
 * elsewhere.
 */
import { attempt, isPhone, type PlatformResult } from './result'

export const setClipboardData = (text: string): Promise<PlatformResult> =>
  attempt(async () => {
    if (!isPhone) return navigator.clipboard.writeText(text)
    const { Clipboard } = await import('@capacitor/clipboard')
    await Clipboard.write({ string: text })
  })
