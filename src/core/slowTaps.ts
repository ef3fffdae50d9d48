// Whatever a tap asks the gateway before something opens, the screen is covered meanwhile. Otherwise people on a slow line
// tap again, or go elsewhere and are pulled away from there when the answer comes.
import { watch } from 'vue'
import { followRequests } from './endpoint'
import { loadings, withLoading } from './feedback'
import { topScreen } from './navigation'

interface Tap {
  screen: unknown
  /** How many answers it waits for. */
  awaited: number
  /** It has shown something, or waits for nothing more. */
  isOver?: boolean
  uncover?: () => void
}

/** On whose behalf the code runs that runs now. */
let present: Tap | undefined

/** A menu that closes, or a bar that rests, doesn't say that anything is to come. */
function tells({ type, target, attributeName, addedNodes }: MutationRecord): boolean {
  const box = target instanceof Element ? target : target.parentElement
  if (box?.closest('.closing, [class*="-leave-"]')) return false
  if (type === 'childList') return [...addedNodes].some(node => node.nodeType !== Node.COMMENT_NODE)
  return attributeName !== 'inert' && attributeName !== 'aria-expanded'
}

let hasTold = false
const changes = new MutationObserver(records => (hasTold ||= records.some(tells)))

/** What runs until the next task follows from the tap: its handler, or what one of its answers leads to. */
function attend(tap: Tap): void {
  present = tap
  hasTold = false
  for (const screen of document.querySelectorAll('.screen'))
    changes.observe(screen, { subtree: true, childList: true, characterData: true, attributes: true })
  setTimeout(() => {
    present = undefined
    changes.disconnect()
    // What the user gives up goes on unseen.
    if (hasTold || !tap.awaited || loadings.at(-1)?.giveUp) end(tap)
    else if (!tap.uncover && !loadings.length && tap.screen === topScreen.value) cover(tap)
  })
}

function cover(tap: Tap): void {
  void withLoading(new Promise<void>(resolve => (tap.uncover = resolve)))
  watch(topScreen, () => end(tap), { once: true })
}

function end(tap: Tap): void {
  tap.isOver = true
  tap.uncover?.()
}

followRequests(send => asked => {
  const tap = present
  const reply = send(asked)
  if (!tap || asked.silent === 'wholly') return reply
  tap.awaited++
  return reply.finally(() => {
    tap.awaited--
    if (!tap.isOver) attend(tap)
  })
})

addEventListener('click', () => attend({ screen: topScreen.value, awaited: 0 }), true)
