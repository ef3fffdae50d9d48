import { ref, shallowReactive } from 'vue'

/** What the app's root draws over every screen. */
export const toastText = ref('')
export const loadings = shallowReactive<{ text: string; giveUp?: () => void }[]>([])
/** Those that make way for a question, and those that come while it stands there. */
const lifted: typeof loadings = []
let isLifted = false

let hideTimer: ReturnType<typeof setTimeout> | undefined
let isPast = false

/** A short text without an icon; the newest one shows. It speaks of what the user did last. */
export function toast(text: string, duration = 2000): void {
  clearTimeout(hideTimer)
  isPast = false
  toastText.value = text
  if (text) hideTimer = setTimeout(() => (toastText.value = ''), duration)
}

/** The same for what merely follows from an act, where nothing else is told of that. */
export const mention = (text: string, duration?: number): void =>
  void ((!toastText.value || isPast) && toast(text, duration))

/** The user has gone on since the text was told. */
export const noteAct = (): void => void (isPast = true)

/** Another screen is on top: "saved" comes along to it, but not what an earlier try has told. */
export function leaveToast(): void {
  if (isPast) toast('')
}

/** Covers the screen until the function that it answers is called. A step back calls `giveUp`, where there is one. */
export function coverScreen(text = '加载中', giveUp?: () => void): () => void {
  const loading = { text, giveUp }
  ;(isLifted ? lifted : loadings).push(loading)
  return () => {
    for (const list of [loadings, lifted]) {
      const position = list.indexOf(loading)
      if (position >= 0) list.splice(position, 1)
    }
  }
}

/** Covers the screen while the work lasts, however it ends. */
export async function withLoading<Value>(work: Promise<Value>, text?: string, giveUp?: () => void): Promise<Value> {
  const uncover = coverScreen(text, giveUp)
  try {
    return await work
  } finally {
    uncover()
  }
}

/** As `withLoading`, for what can take minutes on a bad line: a step back gives it up, and brings undefined. */
export function whileWanted<Value>(work: (signal: AbortSignal) => Promise<Value>): Promise<Value | undefined> {
  const control = new AbortController()
  const givenUp = new Promise<undefined>(resolve => (control.signal.onabort = () => resolve(undefined)))
  return withLoading(Promise.race([work(control.signal), givenUp]), undefined, () => control.abort())
}

/** Uncovers the screen, for what it waited for will never come. */
export function endLoadings(): void {
  loadings.splice(0)
  lifted.splice(0)
  isLifted = false
}

/** Uncovers the screen for a question. The function that is answered covers it again, as long as the work lasts. */
export function liftCovers(): () => void {
  isLifted = true
  lifted.push(...loadings.splice(0))
  return () => {
    isLifted = false
    loadings.push(...lifted.splice(0))
  }
}

export interface Question {
  title: string
  text: string
  yes: string
  no: string
  /** Saying no is the safe answer, and stands out. */
  isRisky?: boolean
}

export const questions = shallowReactive<(Question & { answer: (isYes: boolean) => void })[]>([])

/**
 * Asks over everything else. It needs no code to be loaded, so it works while the connection is down; it is for the
 * core's own questions, and screens use `confirm`.
 */
export function question(asked: Question): Promise<boolean> {
  return new Promise(resolve => {
    const entry = {
      ...asked,
      answer(isYes: boolean) {
        questions.splice(questions.indexOf(entry), 1)
        resolve(isYes)
      },
    }
    questions.push(entry)
  })
}
