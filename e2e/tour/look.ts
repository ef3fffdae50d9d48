/*
 * Drives and judges a page for the tour. watchRequests follows the traffic and says when a screen
 * has come to rest, take carries out one step of a walk, and blemishes reads the top screen for
 * visible defects. The listeners of watchRequests must be in place before the page loads, or
 * earlier requests go uncounted. enterCode is built on take and gets its code from the store's
 * outbox.
 */
import type { Page, Request } from '@playwright/test'
import { expect, type App } from '../app'
import type { Step } from './way'

/** Follows the requests of a page: `refusals` gathers what the back end didn't answer with success. */
export function watchRequests(page: Page) {
  const pending = new Set<Request>()
  const refusals: string[] = []
  // Requests of a page that was left may never report an end. Dropping them here keeps them from
  // holding up the next settled.
  page.on('framenavigated', frame => frame.url() === 'about:blank' && pending.clear())
  page.on('request', request => pending.add(request))
  page.on('requestfailed', request => pending.delete(request))
  // The request stays pending until its reply has been read, so settled can't return before a
  // refusal has been noted.
  page.on('requestfinished', async request => {
    const { pathname } = new URL(request.url())
    // Only gateway calls are judged. For others, and for replies that aren't JSON, reply ends up
    // undefined and nothing is noted.
    const response = pathname.startsWith('/gateway/') ? await request.response().catch(() => null) : null
    const reply = (await response?.json().catch(() => undefined)) as { code?: string; msg?: string } | undefined
    if (reply?.code && reply.code !== '200') refusals.push(`${pathname}: ${reply.msg}`)
    pending.delete(request)
  })

  /** Until nothing is under way for two looks in a row, since one reply often leads to the next request. */
  async function settled() {
    let calm = 0
    const look = async () => {
      const isWaiting = await page.evaluate(
        () =>
          !!document.querySelector('.screen:not(.below) > .waiting, .loading-mask') ||
          !document.querySelector('.screen'),
      )
      // A busy look sets the count back to 0. Looks of idle, busy, idle, idle give 1, 0, 1, 2, and
      // only the 2 ends the wait.
      return (calm = isWaiting || pending.size ? 0 : calm + 1)
    }
    await expect.poll(look, { intervals: [60] }).toBeGreaterThan(1)
  }
  return { refusals, settled }
}

export async function take(app: App, step: Step): Promise<unknown> {
  const { page, screen } = app
  if (typeof step !== 'string') return step(app)
  if (step.startsWith('pages/')) return app.visit(step)
  // Tested before the split at "=", because a selector such as [role=link] contains one too.
  if (/^[.[]/.test(step)) return screen.locator(step).filter({ visible: true }).first().click()
  const [label, text] = step.split('=') as [string, string?]
  if (text === undefined) {
    const named = page.getByText(label, { exact: true }).or(screen.getByRole('button', { name: label, exact: true }))
    // The last match in document order is tapped when several are visible.
    return named.filter({ visible: true }).last().click()
  }
  const inRow = screen
    // A note may stand beside the label.
    .locator('.form-field', { has: page.locator(`xpath=.//*[text()[normalize-space()="${label}"]]`) })
    .locator('input, textarea')
  const byHint = screen.getByPlaceholder(label)
  // count() below doesn't wait, so one of the two kinds of field must be visible first. Without
  // first(), several matches would make waitFor throw.
  await inRow.or(byHint).filter({ visible: true }).first().waitFor()
  const input = ((await inRow.count()) ? inRow : byHint).filter({ visible: true }).last()
  await input.fill(text)
  return input.blur()
}

/** Has a code sent, and types it. */
export async function enterCode(app: App) {
  const { outbox } = app.store
  const sent = outbox.length
  await take(app, '获取验证码')
  await expect.poll(() => outbox.length).toBeGreaterThan(sent)
  // The word boundaries demand exactly six digits, so an eleven-digit phone number in the message
  // isn't taken for the code.
  await take(app, `请输入验证码=${/\b\d{6}\b/.exec(outbox.at(-1)!.text)![0]}`)
}

/** Runs in the page: what a user should never see on the top screen. */
export function blemishes(): string[] {
  const screen = document.querySelector<HTMLElement>('.screen:not(.below)')!
  // innerText leaves out what stands in fields, so their values are added.
  const typed = [...screen.querySelectorAll('input, textarea')].map(field => (field as HTMLInputElement).value)
  const text = [screen.innerText, ...typed].join('\n')
  const found: string[] =
    text.match(/.{0,12}(undefined|null|NaN|Invalid Date|\[object|加载失败|无法显示|页面出错了).{0,12}/g) ?? []
  if (!text.trim() && !screen.querySelector('input, iframe')) found.push('nothing to see')

  // Climbs from an element towards the screen and tells whether something on the way scrolls
  // sideways or cuts its text short. Such text may reach beyond the edge.
  const slides = (element: Element | null): boolean => {
    if (!element || element.matches('main, .screen')) return false
    const { overflowX, textOverflow } = getComputedStyle(element)
    if (element.matches('.van-swipe, .van-swipe-cell, .van-notice-bar, .leaflet-container')) return true
    return overflowX === 'auto' || textOverflow === 'ellipsis' || slides(element.parentElement)
  }
  const { right: edge } = screen.getBoundingClientRect()
  const texts = document.createTreeWalker(screen, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    range.selectNodeContents(node)
    // One pixel is allowed for rounding: with the edge at 375, a right side of 376 passes and 377
    // is reported.
    const isOutside = node.textContent?.trim() && range.getBoundingClientRect().right > edge + 1
    if (isOutside && !slides(node.parentElement)) found.push(`beyond the edge: ${node.textContent}`)
  }
  for (const use of screen.querySelectorAll('use'))
    if (!document.querySelector(use.getAttribute('href')!)) found.push(`no such icon: ${use.getAttribute('href')}`)
  for (const main of screen.querySelectorAll('main'))
    if (main.scrollWidth > main.clientWidth + 1) found.push('wider than the phone')
  return found
}
