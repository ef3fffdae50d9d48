import { shallowReactive, watch, type Component } from 'vue'
import { lazy } from '../common/lazy'
import { dropIfLeft, topScreen } from '@/core/navigation'

/** A pop-up that a function opened; the frame of its screen draws it. */
export interface OpenedPopup {
  id: number
  screenId: string | undefined
  component: Component
  props: object
  settle: (result?: unknown) => void
}

export const openedPopups = shallowReactive<OpenedPopup[]>([])
let counter = 0

type PropsOf<Popup> = Popup extends new (...args: never[]) => { $props: infer Props } ? Props : object
type ResultOf<Props> = Props extends { onFinish?: (result: infer Result) => unknown } ? Result : undefined

type GivenTo<Popup> = Omit<PropsOf<Popup>, 'show' | 'onFinish' | 'onUpdate:show'>
type AnswerOf<Popup> = Promise<ResultOf<PropsOf<Popup>> | undefined>

const draw = <Popup extends Component>(component: Popup, props: GivenTo<Popup>): AnswerOf<Popup> =>
  new Promise(resolve => {
    const settle = (result?: unknown) => resolve(result as ResultOf<PropsOf<Popup>> | undefined)
    openedPopups.push({ id: counter++, screenId: topScreen.value?.id, component, props, settle })
  })

/**
 * Opens a component that draws an `OwnPopup` and waits for it. It takes
 * `v-model:show`, and emits `finish` with its result; the promise brings that, or
 * undefined when the user just closed it.
 */
export const openPopup = <Popup extends Component>(component: Popup, props: GivenTo<Popup>): AnswerOf<Popup> =>
  dropIfLeft() ?? draw(component, props)

/** For what nobody has tapped for: it doesn't lie over another question, but comes after that. */
export const nothingAsked = async (): Promise<void> => {
  while (openedPopups.length) {
    await new Promise(resolve => watch(() => !openedPopups.length, resolve, { once: true, flush: 'sync' }))
    // Each goes on in a task of its own, and the next one sees what it opens.
    await new Promise(resolve => setTimeout(resolve))
  }
}

export interface MessageOptions {
  title?: string
  /** Under the title. A part given as `{ red }` stands out, and a function tells what may change while the box is open. */
  tips?: string | (string | { red: string })[] | (() => string)
  /** Numbered lines under the tips. */
  list?: string[]
  icon?: 'warning'
  confirmText?: string
  /** Empty: only the confirming button. */
  cancelText?: string
  /** What is taken away, by its name ("删除"): the text of a red confirming button. */
  danger?: string | false
  /** Where its screen asks the same about several records: what was typed for one is no draft for another. */
  recordId?: string
  position?: 'center' | 'bottom'
  titleAlign?: 'center' | 'left'
  /** An answer to type; `required` is what the user is told when it is missing, `label` stands over its field. */
  input?: {
    type?: 'text' | 'number' | 'digit' | 'password' | 'textarea'
    value?: string
    label?: string
    placeholder?: string
    maxlength?: number
    required?: string
  }
  /** The work behind the confirming button. The box stays open and busy meanwhile, and stays for another try unless it answers true. */
  submit?: (text: string) => Promise<boolean>
}

const MessageBox = lazy(() => import('./MessageBox.vue'))

/** True when the user agreed. */
export async function confirm(options: MessageOptions): Promise<boolean> {
  return (await openPopup(MessageBox, { options })) !== undefined
}

/** Something to read, with one button; wherever the user is by then. */
export async function notice(options: MessageOptions | string): Promise<void> {
  const all = typeof options === 'string' ? { tips: options } : options
  await draw(MessageBox, { options: { confirmText: '我知道了', cancelText: '', ...all } })
}

/** What the user typed, or undefined when they closed the box. */
export function ask(options: MessageOptions): Promise<string | undefined> {
  return openPopup(MessageBox, { options: { ...options, input: { ...options.input } } })
}

/** Asks why: a text of up to 200 characters that can't be left out. */
export function askReason({ input, ...options }: MessageOptions = {}): Promise<string | undefined> {
  const placeholder = input?.placeholder ?? '请输入原因'
  return ask({ ...options, input: { type: 'textarea', placeholder, required: placeholder, ...input } })
}
