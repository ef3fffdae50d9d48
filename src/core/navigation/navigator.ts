import { computed, nextTick, ref, shallowReactive } from 'vue'
import { endLoadings, toast } from '../feedback'
import type { AddressArguments, OpenArguments, ResultOf, Route } from './declarations'
import { formatPath, parsePath, placeAt, resolvePlace } from './routes'
import type { Place, Query, StackEntry } from './types'

export const HOME = 'pages/index/home'
export const LOGIN = 'pages/login/index'

interface HistoryState {
  stack: StackEntry[]
}

/** What the app keeps in memory about a screen while it is on the stack. */
export interface LiveEntry extends StackEntry {
  input: unknown
  settle: ((result: unknown) => void) | undefined
  shared: Map<string, unknown>
  openedAt: number
  /** A save that is under way. If the user leaves meanwhile, the screen that opened this one waits for it. */
  saving?: Promise<unknown>
  /** The save has sent a change, and goes on to its end wherever the user is. One that has only asked something doesn't. */
  isSending?: boolean
  /** Where the user has gone back meanwhile: the screens that lay below. */
  below?: LiveEntry[]
  /** While the user is asked whether to give it up: the answer. No change goes out and no screen opens before that. */
  leaving?: Promise<boolean>
  /** Its forms; each answers whether something typed into it would be lost. */
  forms: Set<() => boolean>
  /** The user has gone back from it, or it has given way to a related record. What it is sending is still wanted. */
  isLeft?: boolean
}

type Destination = { route: Route; query?: Query; input?: unknown }

interface BackHandler {
  entryId: string | undefined
  handle: () => boolean | void
}

const stack = shallowReactive<LiveEntry[]>([])
const backHandlers: BackHandler[] = []
let mirrored: string[] = []
let mirroring: Promise<void> | undefined
let counter = 0
let onUnknownRoute: (route: string) => void = () => {}
let onExit: () => void = () => {}
let firstPlace: () => Destination = () => ({ route: LOGIN })

export const screens: readonly LiveEntry[] = stack
export const topScreen = computed(() => stack[stack.length - 1])

/** Count how often the top screen was asked to look at its records again, and to begin its lists anew. */
export const showings = ref(0)
export const listings = ref(0)

/** Its record may have changed behind the top screen, which looks at it again. Lists keep their place. */
export const showRecordAgain = (): void => void showings.value++

/** Records may have changed behind the top screen: it looks at them again. */
export function showAgain(): void {
  showRecordAgain()
  listings.value++
}

/** Whose question has just been answered, while the answer is being heard. */
let asker: LiveEntry | undefined
/** The user isn't there any more: gone back, or on to a related record. */
const hasLeft = (entry: LiveEntry) => !!(entry.isLeft || stack[stack.indexOf(entry) + 1]?.trail)

/** The user has gone back while its save had only asked something so far. */
const isGivenUp = (entry: LiveEntry | undefined) => !!entry?.isLeft && !!entry.saving
export const GIVEN_UP = '已返回，未提交'

/**
 * Notes which screen asks something; none where the answer is `wanted` wherever the user is by then. The function that is
 * answered is to be called as the answer is handed on.
 */
export function noteAsker(wanted = false): () => void {
  // What follows from an answer is asked for the same screen.
  const entry = asker && hasLeft(asker) ? asker : stack[stack.length - 1]
  // A save that was given up stays so, whatever it has asked last.
  return () => hearFor(wanted && !isGivenUp(entry) ? undefined : entry)
}

/** To be called in a task of its own, for there is one asker at a time. */
function hearFor(entry: LiveEntry | undefined): void {
  asker = entry
  setTimeout(forgetAsker)
}

/** What a tap opens follows from no answer, even if one came in the same moment. */
const forgetAsker = (): void => void (asker = undefined)

/**
 * In place of what an answer would open for which the user didn't wait: it would come up over another record.
 * Whoever opens it hears no more, but a save has to end: as if the user had closed it.
 */
export function dropIfLeft(): Promise<undefined> | undefined {
  if (!asker || !hasLeft(asker)) return undefined
  endLoadings()
  if (isGivenUp(asker)) toast(GIVEN_UP)
  return asker.saving ? Promise.resolve(undefined) : new Promise(() => {})
}

/** Where the user is being asked whether to leave the top screen: resolves after that, for each who waits in a task of its own. */
export const leaveDecided = (): Promise<void> | undefined =>
  stack[stack.length - 1]?.leaving?.then(() => new Promise(resolve => setTimeout(resolve)))

/** To be called before each change. False where it belongs to a save that the user has given up. */
export function mayChange(): boolean {
  if (isGivenUp(asker)) return false
  const top = stack[stack.length - 1]
  if (top) top.isSending = !!top.saving
  return true
}

const newId = () => `${Date.now().toString(36)}${(counter++).toString(36)}`
const newEntry = (place: Place, input?: unknown, settle?: (result: unknown) => void, trail?: Place[]): LiveEntry => ({
  route: place.route,
  query: place.query,
  id: newId(),
  trail,
  input,
  settle,
  shared: new Map(),
  openedAt: Date.now(),
  forms: new Set(),
})
const plain = ({ id, route, query, trail }: StackEntry): StackEntry => ({
  id,
  route,
  query,
  ...(trail ? { trail } : {}),
})

function find(route: string, query?: Query): Place | undefined {
  const place = resolvePlace(route, query)
  if (!place) onUnknownRoute(route)
  return place
}

/**
 * Opens a screen on top. The promise brings what the screen finished with, or
 * undefined when the user just went back; it stays pending when the screen that
 * asked is gone by then. Home stands on the stack only once: to open it is to go back to it.
 */
export function open<R extends Route>(route: R, ...rest: OpenArguments<R>): Promise<ResultOf<R> | undefined> {
  const [query, input] = rest as [Query?, unknown?]
  return push(route, query, input) as Promise<ResultOf<R> | undefined>
}

/** As `open`, for a place that was worked out earlier. */
export const openPlace = ({ route, query, input }: Destination): Promise<unknown> => push(route, query, input)

function push(route: Route, query?: Query, input?: unknown): Promise<unknown> {
  const place = find(route, query)
  if (!place) return Promise.resolve(undefined)
  const dropped = dropIfLeft()
  if (dropped) return dropped
  const decided = leaveDecided()
  const heard = asker
  if (decided) return decided.then(() => (hearFor(heard), push(route, query, input)))
  const top = stack[stack.length - 1]
  if (place.route === HOME) {
    if (top?.route !== HOME && !backTo(HOME)) restartAt(place)
    return Promise.resolve(undefined)
  }
  const doubleTap = top && Date.now() - top.openedAt < 400 && formatPath(top) === formatPath(place)
  if (doubleTap) return new Promise(() => {})
  return new Promise(resolve => {
    stack.push(newEntry(place, input, resolve))
    mirrorHistory()
  })
}

/** Opens a path with its query as text, from the back end, a message or a code. Only known screens open. */
export function openPath(path: string): boolean {
  const place = parsePath(path)
  if (!place) {
    onUnknownRoute(path)
    return false
  }
  void openPlace(place)
  return true
}

/** Leaves `count` screens; the screen that opened the lowest of them gets the result. A lone screen leaves for where the app begins. */
export function back(count = 1, result?: unknown): void {
  if (stack.length === 1) return restartAt({ route: firstPlace().route })
  const { saving } = stack[stack.length - 1]!
  const [lowest] = stack.splice(Math.max(1, stack.length - Math.max(1, count)))
  mirrorHistory()
  if (!saving || result !== undefined) return lowest?.settle?.(result)
  void saving.then(() => {
    lowest?.settle?.(undefined)
    showAgain()
  })
}

/** Closes this screen (and `count - 1` below it) and no other, whether it is on top, covered or already gone. */
export function finishScreen(entry: LiveEntry, result?: unknown, count = 1): void {
  const position = stack.indexOf(entry)
  if (position < 0) {
    entry.settle?.(count === 1 ? result : undefined)
    // The steps that led to a save are over with it, though the user has gone back to one of them.
    const steps = count > 1 ? (entry.below ?? []).slice(1 - count).filter(one => stack.indexOf(one) > 0) : []
    return steps.length ? finishScreen(steps.at(-1)!, result, steps.length) : undefined
  }
  if (stack.length === 1) return back()
  // Nothing lies below the lowest screen to go back to; whatever covers it stays all the same.
  const from = position === 0 ? 0 : Math.max(1, position + 1 - Math.max(1, count))
  const [lowest] = stack.splice(from, position + 1 - from)
  lowest?.settle?.(result)
  mirrorHistory()
}

/** Puts another screen in the place of this one. Nothing happens once the user has left it. */
export function replaceScreen<R extends Route>(entry: LiveEntry, route: R, ...rest: OpenArguments<R>): void {
  const [query, input] = rest as [Query?, unknown?]
  const position = stack.indexOf(entry)
  const place = position < 0 ? undefined : find(route, query)
  if (!place) return
  stack.splice(position, 1, newEntry(place, input, entry.settle))
  mirrorHistory()
}

/** The screen shows another record from now on: a reload, and the way back along related records, lead to that one. */
export function readdress(entry: LiveEntry, query: Query): void {
  entry.query = find(entry.route, { ...entry.query, ...query })!.query
  mirrorHistory()
}

/** Puts another screen in the place of the top one. */
export function redirect<R extends Route>(route: R, ...rest: OpenArguments<R>): void {
  const [query, input] = rest as [Query?, unknown?]
  const place = find(route, query)
  if (!place) return
  replaceTop(place, undefined, input)
}

function replaceTop(place: Place, trail?: Place[], input?: unknown): void {
  const top = stack[stack.length - 1]
  if (top && trail) top.isLeft = !top.isSending
  stack.splice(Math.max(0, stack.length - 1), 1, newEntry(place, input, top?.settle, trail))
  mirrorHistory()
}

/** Empties the stack and starts anew with this screen. */
export function relaunch<R extends Route>(route: R, ...rest: OpenArguments<R>): void {
  const [query, input] = rest as [Query?, unknown?]
  restartAt({ route, query }, input)
}

/** As `relaunch`, for a place that was worked out earlier. */
export function restartAt({ route, query }: Destination, input?: unknown): void {
  const place = find(route, query)
  if (!place) return
  stack.splice(0, stack.length, newEntry(place, input))
  mirrorHistory()
}

/** Home takes the place of all other screens: what they show has no longer to do with the user's work. */
export function restartBelow(entry: LiveEntry | undefined): void {
  const kept = stack.filter(one => one === entry)
  // A save that has only asked something so far would go out for the user's next company.
  for (const one of stack) one.isLeft ||= one !== entry && !one.isSending
  stack.splice(0, stack.length, newEntry(placeAt(HOME)), ...kept)
  mirrorHistory()
}

/** Something was typed into an open screen that would be lost with it. */
export const isFormOpen = (): boolean =>
  stack.some(({ saving, forms }, index) => {
    // The save may have led to a step of its own, such as a preview, which has sent it.
    const isSent = saving && stack.slice(index).some(({ isSending }) => isSending)
    return !isSent && [...forms].some(isTyped => isTyped())
  })

/** Goes back to the nearest screen of this route below the top one; false when there is none. */
export function backTo(route: Route): boolean {
  const target = resolvePlace(route)?.route
  const position = stack.findLastIndex((entry, index) => index < stack.length - 1 && entry.route === target)
  if (position < 0) return false
  back(stack.length - 1 - position)
  return true
}

/** So many related records stay as they were left, with tab, filters and place. On a longer way each gives way to the next. */
const MOST_KEPT = 12

/**
 * Moves along related records (a bill, its contract, its room). Going back retraces them, and whoever goes on
 * and on fills neither the phone's memory nor the browser's history.
 */
export function jumpTo<R extends Route>(route: R, ...rest: AddressArguments<R>): void {
  jumpToPlace(placeAt(route, ...rest))
}

export function jumpToPlace({ route, query }: Place): void {
  const place = find(route, query)
  if (!place || dropIfLeft()) return
  const top = stack[stack.length - 1]
  if (top?.trail && stack.filter(({ trail }) => trail).length >= MOST_KEPT) {
    replaceTop(place, [...top.trail, { route: top.route, query: top.query }])
    return
  }
  stack.push(newEntry(place, undefined, () => {}, []))
  mirrorHistory()
}

/** The one rule for the bar's arrow, the phone's key, the edge swipe and the browser's button. */
export const goBack = (): void => goBackOver(1)

/** The same over several screens, to an earlier step of a flow. */
export function goBackOver(count: number): void {
  if (intercepted()) return
  const [lowest] = stack
  if (stack.length === 1 && (lowest?.route === HOME || lowest?.route === LOGIN)) onExit()
  else stepBack(count)
}

/** As `back`, by the user, who still wants to hear of a save. */
function stepBack(count: number): void {
  const before = [...stack]
  back(count)
  for (const [index, entry] of [...before.entries()].reverse()) {
    if (!entry.isSending) {
      entry.isLeft = !stack.includes(entry)
      continue
    }
    entry.below = before.slice(0, index)
    // The save of a form that waits for this one is sent with it.
    const opener = before[index - 1]
    if (opener?.saving) opener.isSending = true
  }
}

/** Lets whatever lies over or guards the top screen take the step back; true when something did. */
function intercepted(): boolean {
  const top = stack[stack.length - 1]
  for (const { entryId, handle } of [...backHandlers].reverse()) {
    if ((entryId === undefined || entryId === top?.id) && handle()) return true
  }
  const previous = top?.trail?.[top.trail.length - 1]
  if (top && previous) {
    replaceTop(previous, top.trail!.slice(0, -1))
    return true
  }
  return false
}

/**
 * Asks `handle` before the screen is left; answering true keeps it. The newest handler is asked first, and one
 * that comes `last` after all others, when the screen would really go.
 */
export function addBackHandler(handle: () => boolean | void, entryId?: string, last = false): () => void {
  const handler = { entryId, handle }
  if (last) backHandlers.unshift(handler)
  else backHandlers.push(handler)
  return () => {
    const index = backHandlers.indexOf(handler)
    if (index >= 0) backHandlers.splice(index, 1)
  }
}

// The stack is the truth; the browser's history follows it, one step after the other.

/** A screen that shows another record by now is written anew. */
const markOf = (entry: StackEntry) => entry.id + formatPath(entry)

function mirrorHistory(): void {
  mirroring ??= followStack()
}

/** Resolves once the browser's history shows the stack. */
export async function settled(): Promise<void> {
  await nextTick()
  await mirroring
}

async function followStack(): Promise<void> {
  await Promise.resolve()
  try {
    for (;;) {
      const wanted = stack.map(markOf)
      let same = 0
      while (same < wanted.length && same < mirrored.length && wanted[same] === mirrored[same]) same++
      if (same === wanted.length && same === mirrored.length) return
      const onlyTopDiffers = mirrored.length === wanted.length && same === wanted.length - 1
      const keep = onlyTopDiffers ? mirrored.length : Math.max(1, same)
      if (mirrored.length > keep) {
        await historyBack(mirrored.length - keep)
        mirrored = mirrored.slice(0, keep)
      } else if (same < mirrored.length) {
        writeHistory('replaceState', same)
      } else {
        writeHistory('pushState', same)
      }
    }
  } finally {
    // At once: what opens a moment later has to be followed anew.
    mirroring = undefined
  }
}

function writeHistory(method: 'pushState' | 'replaceState', index: number): void {
  const entries = stack.slice(0, index + 1).map(plain)
  const state: HistoryState = { stack: entries }
  history[method](state, '', `#${formatPath(entries[index]!)}`)
  mirrored = entries.map(markOf)
}

let ownStep: (() => void) | undefined

function historyBack(count: number): Promise<void> {
  return new Promise(resolve => {
    const done = () => {
      clearTimeout(timer)
      ownStep = undefined
      resolve()
    }
    // A restored tab may lack the entries below; its history is then written over.
    const timer = setTimeout(done, 1000)
    ownStep = done
    history.go(-count)
  })
}

function readHistory(state: unknown): StackEntry[] {
  const entries = (state as HistoryState | null)?.stack
  if (!Array.isArray(entries)) return []
  return entries.every(entry => resolvePlace(entry.route)) ? entries : []
}

const isGround = (state: unknown) => (state as { ground?: boolean } | null)?.ground === true

/**
 * Keeps an entry below the lowest screen, so that the browser's button can close what
 * lies over it. Browsers step over entries that were left without a tap: one must lay it.
 */
function layGround(): void {
  if (stack.length !== 1 || mirroring) return
  removeEventListener('click', layGround, true)
  history.replaceState({ ground: true }, '')
  mirrored = []
  mirrorHistory()
}

function onGround(): void {
  mirrored = []
  if (intercepted()) mirrorHistory()
  else history.go(-1)
}

function onPopState(event: PopStateEvent): void {
  if (ownStep) return ownStep()
  if (isGround(event.state)) return onGround()
  const target = readHistory(event.state)
  mirrored = target.map(markOf)
  const isRelated = target.length > 0 && target[0]!.id === stack[0]?.id
  const steps = target.every(({ id }, index) => id === stack[index]?.id) ? stack.length - target.length : 0
  if (!isRelated || (steps === 1 && intercepted())) return mirrorHistory()
  if (steps) return stepBack(steps)
  const live = new Map(stack.map(entry => [entry.id, entry]))
  stack.splice(0, stack.length, ...target.map(entry => live.get(entry.id) ?? revive(entry)))
}

const revive = (entry: StackEntry): LiveEntry => ({
  ...newEntry(entry, undefined, undefined, entry.trail),
  id: entry.id,
})

/** Takes up the stack that the browser remembers, or starts with the screen that `first` names. */
export function startNavigation(options: {
  first: () => Destination
  unknownRoute: (route: string) => void
  exit: () => void
}): void {
  onUnknownRoute = options.unknownRoute
  onExit = options.exit
  firstPlace = options.first
  addEventListener('popstate', onPopState)
  addEventListener('click', layGround, true)
  addEventListener('click', forgetAsker, true)
  const remembered = readHistory(history.state)
  if (remembered.length) {
    mirrored = remembered.map(markOf)
    stack.splice(0, stack.length, ...remembered.map(revive))
    return
  }
  const linked = location.hash.length > 2 ? parsePath(location.hash.slice(1)) : undefined
  const place = linked ?? options.first()
  const entry = resolvePlace(place.route, place.query)
  if (!entry) throw new Error(`No screen at ${place.route}`)
  stack.splice(0, stack.length, newEntry(entry))
  writeHistory('replaceState', 0)
}

/** Empties everything; for tests that start the navigation more than once. */
export function resetNavigation(): void {
  removeEventListener('popstate', onPopState)
  removeEventListener('click', layGround, true)
  removeEventListener('click', forgetAsker, true)
  forgetAsker()
  stack.splice(0)
  backHandlers.splice(0)
  mirrored = []
}
