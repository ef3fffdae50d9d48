import { onScopeDispose } from 'vue'
import { endLoadings, liftCovers, loadings } from '@/core/feedback'
import { addBackHandler, finishScreen, useScreenContext } from '@/core/navigation'
import { confirm } from '../overlay/dialogs'

/** What the user may type into or choose from, as the screen's element tells it. */
const ROWS = ':is(input, textarea, .van-field, [data-field], [role="checkbox"], [role="radio"], [aria-pressed])'
const GESTURES = ['click', 'input', 'keydown'] as const

/** True when the user gives up what they have typed. */
export const askToLeave = (): Promise<boolean> =>
  confirm({ title: '确定放弃填写吗？', tips: '已填写的内容不会保存', cancelText: '继续填写', danger: '放弃' })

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
      const coverAgain = liftCovers()
      entry.leaving = askToLeave()
      void entry.leaving.then(leaves => {
        entry.leaving = undefined
        if (!leaves) return coverAgain()
        // What it still waits for neither covers another screen nor opens anything over it.
        endLoadings()
        entry.isLeft = true
        finishScreen(entry)
      })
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
