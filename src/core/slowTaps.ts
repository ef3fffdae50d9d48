// Whatever a tap asks the gateway before something opens, the screen is covered meanwhile. Otherwise people on a slow line
// tap again, or go elsewhere and are pulled away from there when the answer comes.
import { watch } from 'vue'
import { followRequests } from './endpoint'
import { coverScreen, loadings, toastText } from './feedback'
import { addBackHandler, topScreen } from './navigation'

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

const changes = new MutationObserver(records => records.some(tells) && end(present!))
watch(toastText, text => text && present && end(present), { flush: 'sync' })

function observe(observer: MutationObserver, parts: MutationObserverInit): void {
  for (const screen of document.querySelectorAll('.screen')) observer.observe(screen, { childList: true, ...parts })
}

/** What runs until the next task follows from the tap: its handler, or what one of its answers leads to. */
function attend(tap: Tap): void {
  present = tap
  observe(changes, { subtree: true, characterData: true, attributes: true })
  setTimeout(() => {
    present = undefined
    changes.disconnect()
    // What the user gives up goes on unseen.
    if (!tap.awaited || loadings.at(-1)?.giveUp) end(tap)
    else if (!tap.isOver && !loadings.length && tap.screen === topScreen.value) cover(tap)
  })
}

function cover(tap: Tap): void {
  const finish = () => end(tap)
  // A question whose code had to come first: nobody could answer it under the cover.
  const popups = new MutationObserver(records => records.some(tells) && finish())
  observe(popups, {})
  // The step back goes on to what lies below: a pop-up closes, and a form asks whether to leave it.
  const ends = [coverScreen(), addBackHandler(finish), watch(topScreen, finish), () => popups.disconnect()]
  tap.uncover = () => ends.forEach(stop => stop())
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

function onClick({ target }: Event): void {
  // Whoever taps an input goes on to type.
  if (target instanceof Element && target.matches(':read-write')) return
  attend(present ?? { screen: topScreen.value, awaited: 0 })
}
addEventListener('click', onClick, true)
