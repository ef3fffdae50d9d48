import { onScopeDispose } from 'vue'
import { endLoadings, liftCovers, loadings } from '@/core/feedback'
import { addBackHandler, finishScreen, topScreen, useScreenContext } from '@/core/navigation'
import { confirm } from '../overlay/dialogs'

/** What the user may type into or choose from, as the screen's element tells it. */
const ROWS = ':is(input, textarea, .van-field, [data-field], [role="checkbox"], [role="radio"], [aria-pressed])'
const GESTURES = ['click', 'input', 'keydown'] as const

/**
 * Asks whether to give up what was typed into the top screen, which closes then. What it is saving waits for the answer.
 * True when the user gives it up.
 */
export async function askToLeave(): Promise<boolean> {
  const entry = topScreen.value!
  // A link may come while the question stands there.
  if (entry.leaving) return entry.leaving
  const coverAgain = liftCovers()
  const texts = { title: '确定放弃填写吗？', tips: '已填写的内容不会保存', cancelText: '继续填写', danger: '放弃' }
  entry.leaving = confirm(texts)
  const leaves = await entry.leaving
  entry.leaving = undefined
  if (!leaves) {
    coverAgain()
    return false
  }
  // What it still waits for neither covers another screen nor opens anything over it.
  endLoadings()
  // A link also closes a screen over the form, which may have sent its save: that goes on to its end.
  entry.isLeft = !entry.isSending
  finishScreen(entry)
  return true
}

/**
 * Asks before the screen is left while `isTyped` answers true. `onTouch` runs before each thing that the user does
 * on the screen or on a pop-up over it, from the moment that it shows a form's rows.
 */
export function useLeaveQuestion(isTyped: () => boolean, onTouch = () => {}): void {
  const screen = useScreenContext()
  if (!screen) return
  const { entry, active } = screen

  entry.forms.add(isTyped)
  const forget = addBackHandler(
    () => {
      if (entry.isSending || !isTyped()) return false
      void askToLeave()
      return true
    },
    entry.id,
    true,
  )
  const touch = () => active.value && !loadings.length && screen.root?.querySelector(ROWS) && onTouch()
  for (const gesture of GESTURES) document.addEventListener(gesture, touch, true)
  onScopeDispose(() => {
    forget()
    entry.forms.delete(isTyped)
    for (const gesture of GESTURES) document.removeEventListener(gesture, touch, true)
  })
}
