import { question, withLoading } from './feedback'

const PATIENCE = 10_000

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
    timer = setTimeout(() => reject(new Error('The code takes too long to load')), PATIENCE)
  })
  try {
    const [code] = await Promise.race([Promise.all([load(), ...[...failedStyles].map(loadAgain)]), hangs])
    return code
  } finally {
    clearTimeout(timer)
  }
}

/**
 * For `import()` behind a tap: shows that it works, says when it fails and offers another try.
 * Undefined when the user gave up.
 */
export async function loadCode<Code extends object>(load: () => Promise<Code>): Promise<Code | undefined> {
  do {
    const code = await withLoading(tryToLoad(load).catch(() => undefined))
    if (code) return code
  } while (await question({ title: '加载失败', text: LOAD_FAILED, yes: '重试', no: '返回' }))
}
