import type { AddressInfo } from 'node:net'
import { expect, test as base, type Locator, type Page } from '@playwright/test'
import { createServer } from '../backend/server'
import { createStore, type Store, type StoreOptions } from '../backend/store'

export interface App {
  page: Page
  /** The back end's records: every test has its own. */
  store: Store
  signIn(phone?: string): Promise<void>
  /** Opens a screen by its path, as a link would. */
  visit(path: string): Promise<void>
  /** Opens a screen over those that are open, as a link in another app does. */
  follow(path: string): Promise<void>
  /** Presses the confirming button of the question on top, whatever it is called. */
  agree(): Promise<void>
  /** The screen on top. */
  screen: ReturnType<Page['locator']>
}

export const ADMINISTRATOR = '13800000001'
export const STEWARD = '13800000002'
export const AGENT = '13800000005'
export const BOOKKEEPER = '13800000006'

/** Runs in the page. A toast is gone after two seconds, which a busy machine may let pass between two looks. */
function keepToasts() {
  const { dataset } = document.body
  addEventListener('pointerdown', () => (dataset.toasts = ''), true)
  new MutationObserver(() => {
    const text = document.querySelector('.toast')?.textContent
    if (text && !dataset.toasts?.endsWith(text)) dataset.toasts = `${dataset.toasts ?? ''}\n${text}`
  }).observe(document.body, { childList: true, characterData: true, subtree: true })
}

/**
 * Runs in the page. A flow taps only what it has found, so it needn't wait as long as people need for a look. What opens
 * over a screen has to stand still, though: a tap that begins on a button and ends beside it presses nothing.
 */
function lookFast() {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(`
    :root { --unseen: unseen 0s var(--look, 0.05s) backwards }
    .screen.below { visibility: hidden !important }
    .overlay { --unseen: unseen 0s var(--look, 0.3s) backwards }
  `)
  document.adoptedStyleSheets.push(sheet)
}

/** Requests that get no answer are given up after three seconds. */
export const giveUpEarly = (page: Page) =>
  page.addInitScript(() => {
    const wait = setTimeout
    window.setTimeout = ((run: () => void, time = 0) => wait(run, time >= 20_000 ? 3000 : time)) as typeof setTimeout
  })

/** Holds the next request of this path back until the function that is answered is called. */
export async function holdBack(page: Page, path: string): Promise<() => void> {
  let letGo = () => {}
  const held = new Promise<void>(resolve => (letGo = resolve))
  await page.route(`**${path}`, route => held.then(() => route.continue()), { times: 1 })
  return letGo
}

/** Dates and numbers come in one of two forms, by the test's name; `REPLIES` asks for one of them. */
const replyForms = ['texts', 'stamps'] as const
const FORM = replyForms.find(form => form === process.env.REPLIES)

/** The built app against a back end of the test's own. */
export const test = base.extend<{ app: App; seeds: StoreOptions['size'] }>({
  seeds: ['usual', { option: true }],
  app: async ({ page, seeds }, use, { title }) => {
    const server = createServer({
      appDir: process.env.APP_DIR ?? 'dist',
      store: createStore({ size: seeds }),
      form: FORM ?? replyForms[title.length % 2],
    })
    await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
    const address = `http://localhost:${(server.address() as AddressInfo).port}`
    const errors: Error[] = []
    page.on('pageerror', error => errors.push(error))
    for (const prepare of [keepToasts, lookFast])
      await page.addInitScript(`addEventListener('DOMContentLoaded', ${prepare.toString()})`)
    await page.goto(address)
    await use({
      page,
      store: server.store,
      screen: page.locator('.screen:not(.below)'),
      async signIn(phone = ADMINISTRATOR) {
        // The form on which a session has ended may have such a field, too, and goes a moment later.
        const login = page.locator('.screen', { has: page.getByRole('button', { name: '登录', exact: true }) })
        // The first screen of all can take long where the whole machine is just starting.
        await login.getByPlaceholder('请输入手机号').fill(phone, { timeout: 60_000 })
        await login.getByPlaceholder('请输入密码').fill('abc12345')
        await page.locator('.agreement .van-checkbox__icon').click()
        await page.getByRole('button', { name: '登录', exact: true }).click()
        await expect(page).toHaveURL(/pages\/index\/home/)
        // What was typed before the session ended belongs to the employee, who comes a little later than the screen.
        await page
          .waitForFunction(() => localStorage.getItem('app.employeeObj'), null, { timeout: 2000 })
          .catch(() => {})
      },
      async visit(path) {
        // A screen that closes at this very moment would take the browser back to the address before.
        await page.evaluate(() => void (history.go = () => {})).catch(() => {})
        await page.goto('about:blank')
        await page.goto(`${address}/#/${path}`)
      },
      follow: path =>
        page.evaluate(linked => {
          const [route, search] = linked.split('?')
          const entry = { id: `${Date.now()}`, route, query: Object.fromEntries(new URLSearchParams(search)) }
          const { stack } = history.state as { stack: object[] }
          const state = { stack: [...stack, entry] }
          history.pushState(state, '')
          dispatchEvent(new PopStateEvent('popstate', { state }))
        }, path),
      agree: () => page.locator('.van-popup .confirm').last().click(),
    })
    server.closeAllConnections()
    server.close()
    expect(errors).toEqual([])
  },
})

/** The text is in sight, or a toast has said it since the last tap. */
export const told = (page: Page, text: string | RegExp, timeout = 20_000): Promise<void> =>
  expect
    .poll(
      async () => {
        const toasts = (await page.locator('body').getAttribute('data-toasts')) ?? ''
        const isToasted = typeof text === 'string' ? toasts.includes(text) : text.test(toasts)
        return isToasted || (await page.getByText(text).filter({ visible: true }).count()) > 0
      },
      { message: `told "${text}"`, intervals: [50, 100], timeout },
    )
    .toBe(true)

/** Presses and doesn't let go. The wait runs in the page, so however busy that is, its own timer comes first. */
export async function hold(target: Locator): Promise<void> {
  const page = target.page()
  await target.hover()
  await page.mouse.down()
  await page.evaluate(() => new Promise(done => setTimeout(done, 600)))
}

export { expect }
