import { toast } from '@/core/feedback'

/**
 * Tells of a value that was changed as the user left its field. Who left it for a button hasn't seen the new value, so the
 * button takes no notice of that tap: the next one goes on.
 */
export function tellCorrection(text: string): void {
  toast(text)
  const tap = new AbortController()
  const options = { capture: true, signal: tap.signal }
  const endTap = () => tap.abort()
  addEventListener('pointerdown', endTap, options)
  addEventListener('keydown', endTap, options)
  addEventListener(
    'click',
    event => {
      if (event.target instanceof Element && event.target.closest('.van-button')) event.stopImmediatePropagation()
      endTap()
    },
    options,
  )
}
