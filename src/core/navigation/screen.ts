import {
  computed,
  inject,
  onMounted,
  onScopeDispose,
  provide,
  shallowReactive,
  watch,
  type ComputedRef,
  type InjectionKey,
} from 'vue'
import { addBackHandler, back, screens, topScreen, type LiveEntry } from './navigator'
import type { ScreenQuery } from './types'

type Handler = () => void | Promise<unknown>

/** What the screen's frame calls; screens themselves use `useScreen`. */
export interface ScreenContext {
  entry: LiveEntry
  active: ComputedRef<boolean>
  pullDown: Set<Handler>
  reachBottom: Set<Handler>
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
    scroll: new Set(),
    scroller: undefined,
    root: undefined,
  }
  provide(contextKey, context)
  return context
}

/** The screen that the component stands in; undefined for what lies at the app's root. */
export function useScreenContext(): ScreenContext | undefined {
  return inject(contextKey, undefined)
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

/**
 * A screen's door to the stack: what it was opened with, how it ends, and when it is seen.
 * `input` and results stay in memory; after a reload `input` is undefined, and the screen
 * loads by the ids in `query` or, with `needsInput`, leaves by itself.
 */
export function useScreen<Query extends object = ScreenQuery, Input = unknown, Result = unknown>(options?: {
  needsInput: boolean
}) {
  const context = requireContext()
  const { entry } = context
  if (options?.needsInput && entry.input === undefined) queueMicrotask(() => back())

  return {
    query: entry.query as { [Key in keyof Query]?: string },
    input: entry.input as Input,
    /** True while this screen is on top. */
    active: context.active,
    /** Leaves the screen (and `count - 1` screens below it) with a result for the one that opened it. */
    finish: (result?: Result, count = 1) => {
      if (context.active.value) back(count, result)
    },
    /** Runs when the screen comes on top; `first` tells the opening from a return. */
    onShow: (handler: (first: boolean) => void) => {
      onMounted(() => handler(true))
      watch(
        context.active,
        active => {
          if (active) handler(false)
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
    onScroll: (handler: (top: number) => void) => register(context.scroll, handler),
    /** Asked before the user leaves by any way back; answering true keeps the screen. */
    onBack: (handler: () => boolean | void) => onScopeDispose(addBackHandler(handler, entry.id)),
  }
}

/**
 * State of a flow over several screens with one save at its end. The screen that
 * starts the flow creates it; every screen above finds the same record, however
 * often the user goes back and forth between them. It ends with the first screen.
 */
export function useFlow<State>(name: string, create?: () => State): State {
  const { entry } = requireContext()
  const position = screens.indexOf(entry)
  for (let index = position; index >= 0; index--) {
    const found = screens[index]!.shared.get(name)
    if (found !== undefined) return found as State
  }
  if (!create) throw new Error(`The flow ${name} has not begun`)
  const state = create()
  entry.shared.set(name, state)
  return state
}
