import { fetchWithin } from '@/platform/network'
import { question, withLoading } from './feedback'
import { isFormOpen, screens } from './navigation'
import { isChanging } from './request'

const PATIENCE = 10_000
class TooSlow extends Error {}

export const LOAD_FAILED = '页面加载失败，请检查网络'

// The build asks for each style sheet once, so one that failed would be missing for good.
const failedStyles = new Set<HTMLLinkElement>()
document.addEventListener(
  'error',
  ({ target }) => target instanceof HTMLLinkElement && target.rel === 'stylesheet' && failedStyles.add(target),
  true,
)

function loadAgain(failed: HTMLLinkElement): Promise<unknown> {
  failedStyles.delete(failed)
  const link = failed.cloneNode() as HTMLLinkElement
  return new Promise((resolve, reject) => {
    link.onload = resolve
    link.onerror = reject
    failed.replaceWith(link)
  })
}

/** Loads code with its styles; rejects when that fails or hangs. */
export async function tryToLoad<Code>(load: () => Promise<Code>): Promise<Code> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const hangs = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new TooSlow('The code takes too long to load')), PATIENCE)
  })
  try {
    const [code] = await Promise.race([Promise.all([load(), ...[...failedStyles].map(loadAgain)]), hangs])
    return code
  } finally {
    clearTimeout(timer)
  }
}

/** A save has gone out and not ended yet. On a new page nobody would hear of it, and its form would stand there empty. */
const isSaving = () => isChanging() || screens.some(({ isSending }) => isSending)

/** Asks where something typed would be lost, also from a pop-up. */
function mayReload(): boolean | Promise<boolean> {
  if (!isFormOpen() && !document.querySelector('.van-popup :read-write')) return true
  const text = '已填写的内容不会保存'
  return question({ title: '刷新页面后才能继续', text, yes: '刷新', no: '暂不刷新', isRisky: true })
}

/**
 * For a tap on "重试". Most browsers never ask again for code that has failed once, and a newer build has other files: where
 * the server answers all the same, only a new page helps.
 */
export async function tryAgain<Code>(load: () => Promise<Code>): Promise<Code> {
  const screen = screens.at(-1)
  try {
    return await tryToLoad(load)
  } catch (error) {
    const answers =
      !(error instanceof TooSlow) && (await fetchWithin(PATIENCE, location.pathname, { cache: 'no-store' })).ok
    if (!answers || screens.at(-1) !== screen || isSaving() || !(await mayReload())) throw error
    location.reload()
    return new Promise(() => {})
  }
}

/**
 * For `import()` behind a tap: shows that it works, says when it fails and offers another try.
 * Undefined when the user gave up.
 */
export async function loadCode<Code extends object>(load: () => Promise<Code>): Promise<Code | undefined> {
  let attempt = tryToLoad
  do {
    const code = await withLoading(attempt(load).catch(() => undefined))
    if (code) return code
    attempt = tryAgain
  } while (await question({ title: '加载失败', text: LOAD_FAILED, yes: '重试', no: '返回' }))
}
