import {
  computed,
  hasInjectionContext,
  inject,
  onMounted,
  onScopeDispose,
  provide,
  shallowReactive,
  watch,
  type ComputedRef,
  type InjectionKey,
} from 'vue'
import type { Flows, InputOf, OpenArguments, QueryOf, ReceivedQuery, ResultOf, Route } from './declarations'
import {
  addBackHandler,
  finishScreen,
  listings,
  readdress,
  replaceScreen,
  screens,
  showings,
  topScreen,
  type LiveEntry,
} from './navigator'
import type { Query, ScreenQuery } from './types'

type Handler = () => void | Promise<unknown>

/** What the screen's frame calls; screens themselves use `useScreen`. */
export interface ScreenContext {
  entry: LiveEntry
  active: ComputedRef<boolean>
  pullDown: Set<Handler>
  reachBottom: Set<Handler>
  /** The user asks again for what didn't come. */
  retry: Set<Handler>
  scroll: Set<(top: number) => void>
  /** The element that scrolls; set by the frame. */
  scroller: HTMLElement | undefined
  /** The screen's own element; popups are drawn in it, over everything else. */
  root: HTMLElement | undefined
}

const contextKey: InjectionKey<ScreenContext> = Symbol('screen')

export function provideScreen(entry: LiveEntry): ScreenContext {
  const context: ScreenContext = {
    entry,
    active: computed(() => topScreen.value === entry),
    pullDown: shallowReactive(new Set()),
    reachBottom: new Set(),
    retry: new Set(),
    scroll: new Set(),
    scroller: undefined,
    root: undefined,
  }
  // Lists don't reload when the user comes back, so they are refreshed as by a pull.
  watch(listings, () => context.active.value && context.pullDown.forEach(handler => void handler()))
  provide(contextKey, context)
  return context
}

/** The screen that the component stands in; undefined for what lies at the app's root. */
export function useScreenContext(): ScreenContext | undefined {
  return hasInjectionContext() ? inject(contextKey, undefined) : undefined
}

function requireContext(): ScreenContext {
  const context = useScreenContext()
  if (!context) throw new Error('useScreen works only inside a screen')
  return context
}

function register<T>(handlers: Set<T>, handler: T): void {
  handlers.add(handler)
  onScopeDispose(() => handlers.delete(handler))
}

/** Ends the set-up of a screen whose input was lost with a reload. */
export class InputLost extends Error {}

type Screen<Query, Input, Result> = Omit<ReturnType<typeof screenOf>, 'query' | 'input' | 'finish'> & {
  query: Query
  input: Input
  /** Leaves the screen (and `count - 1` screens below it) with a result for the one that opened it. */
  finish: (result?: Result, count?: number) => void
}

/**
 * What a screen was opened with, how it ends, and when it is seen. A screen names its route:
 * `useScreen<'pages/bill/billDetail'>()`; what can stand in any screen names none.
 * `input` and results stay in memory. After a reload `input` is undefined, and the screen loads by
 * the ids in `query`; with `needsInput` it leaves instead, and the rest of its set-up doesn't run.
 */
export function useScreen(): Screen<ScreenQuery, unknown, undefined>
export function useScreen<R extends Route>(): Screen<ReceivedQuery<QueryOf<R>>, InputOf<R> | undefined, ResultOf<R>>
export function useScreen<R extends Route>(options: {
  needsInput: true
}): Screen<ReceivedQuery<QueryOf<R>>, NonNullable<InputOf<R>>, ResultOf<R>>
export function useScreen(options?: { needsInput: true }): Screen<unknown, unknown, never> {
  const context = requireContext()
  if (options?.needsInput && context.entry.input === undefined) throw new InputLost()
  return screenOf(context)
}

function screenOf(context: ScreenContext) {
  const { entry } = context
  return {
    query: entry.query,
    input: entry.input,
    /** True while this screen is on top. */
    active: context.active,
    finish: (result?: unknown, count = 1) => finishScreen(entry, result, count),
    /** Goes on to another screen in place of this one; for after a save, when this one may no longer be on top. */
    redirect: <R extends Route>(route: R, ...rest: OpenArguments<R>) => replaceScreen(entry, route, ...rest),
    /** For a screen that goes on to another record by itself: the parts of its query that are other ones now. */
    readdress: (query: Query) => readdress(entry, query),
    /** Runs when the screen comes on top, and on `showAgain`; `first` tells the opening from the later times. */
    onShow: (handler: (first: boolean) => void) => {
      onMounted(() => handler(true))
      watch(
        [context.active, showings],
        ([active]) => {
          if (active) handler(false)
        },
        { flush: 'post' },
      )
    },
    /** Runs when its record may have changed: after a save, here or above, that was refused or had no reply. */
    onDoubt: (handler: () => void) => {
      let isDue = false
      watch(
        [showings, context.active],
        ([now, active], [before]) => {
          isDue ||= now !== before
          if (!isDue || !active) return
          isDue = false
          handler()
        },
        { flush: 'post' },
      )
    },
    onHide: (handler: () => void) => {
      watch(
        context.active,
        active => {
          if (!active) handler()
        },
        { flush: 'post' },
      )
    },
    /** Pulling the page down runs the handler and shows that it works until its promise ends. */
    onPullDown: (handler: Handler) => register(context.pullDown, handler),
    onReachBottom: (handler: Handler) => register(context.reachBottom, handler),
    /** Runs when the user asks again for a list that didn't come: what belongs to it may have failed with it. */
    onRetry: (handler: Handler) => register(context.retry, handler),
    onScroll: (handler: (top: number) => void) => register(context.scroll, handler),
    /** Asked before the user leaves by any way back; answering true keeps the screen. */
    onBack: (handler: () => boolean | void) => onScopeDispose(addBackHandler(handler, entry.id)),
  }
}

/**
 * State of a flow over several screens with one save at its end. The screen that
 * starts the flow creates it; every screen above finds the same record, however
 * often the user goes back and forth between them. It ends with the first screen.
 * The area declares the flow's name and state in `Flows`. With `isFirst`, one
 * that is under way below is another, which a message may have interrupted.
 */
export function useFlow<Name extends keyof Flows>(
  name: Name,
  create?: () => Flows[Name],
  isFirst = false,
): Flows[Name] {
  const { entry } = requireContext()
  const position = screens.indexOf(entry)
  for (let index = position; index >= (isFirst ? position : 0); index--) {
    const found = screens[index]!.shared.get(name)
    if (found !== undefined) return found as Flows[Name]
  }
  if (!create) throw new Error(`The flow ${name} has not begun`)
  const state = create()
  entry.shared.set(name, state)
  return state
}
