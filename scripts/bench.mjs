/*
 * Measures how fast the built app feels on a phone and prints each result beside its aim, as `ok`
 * or `SLOW`. It starts the local back end with its large seeds, times some fixed work to learn how
 * far the processor must be slowed, and then drives the app through Playwright. The first load is
 * measured in fresh contexts; after `signIn`, the sections share one page, and each expects to
 * start on home and leaves the page there. Timing functions run inside the page, so the trip
 * between Node and the browser doesn't count.
 */
import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { findBrowser, prepareBrowser } from './browser.mjs'
import { freePort, installPackages, run } from './setup.mjs'

// Playwright is imported after these two calls because a static import would be resolved before
// `installPackages` could run.
installPackages()
prepareBrowser()
const { chromium } = await import('@playwright/test')
// `APP_DIR` names an app that is built already. Otherwise the build goes to `dist`, where `fileOf`
// looks for the files.
if (!process.env.APP_DIR) run('npx', ['vite', 'build', '--mode', 'trial', '--logLevel', 'warn'])

const port = process.env.PORT ?? String(await freePort())
const address = `http://localhost:${port}`
const server = spawn('node', ['--import', 'tsx', 'backend/main.ts'], {
  env: { ...process.env, PORT: port, SEEDS: 'large' },
  stdio: ['ignore', 'pipe', 'inherit'],
})
// The server's first output counts as the sign that it is ready.
await new Promise(resolve => server.stdout.once('data', resolve))
const browser = await chromium.launch({ executablePath: findBrowser() })

/** How long a phone takes for the work below. All aims are meant for one. */
const PHONE = 56

/** Runs in the page. Whatever else the machine does only makes it slower: the quickest round counts. */
function timeOfWork() {
  // The multiplication scatters the ids so that the sort has work to do: indexes 0 to 3 get 0,
  // 7919, 15838 and 3746. The ids are strings and are compared as such.
  const times = Array.from({ length: 20 }, () => {
    const start = performance.now()
    const rows = Array.from({ length: 20_000 }, (_, index) => ({ id: `${(index * 7919) % 20_011}`, index }))
    JSON.parse(JSON.stringify(rows.sort((one, other) => (one.id < other.id ? -1 : 1))))
    return performance.now() - start
  })
  return Math.min(...times)
}

const blank = await browser.newPage()
/**
 * If the quickest round takes 14 ms, the factor is 56 / 14 = 4. At 112 ms it is 0.5: the machine
 * is slower than the phone, and `openPage` then leaves its speed alone.
 */
const slowing = PHONE / (await blank.evaluate(timeOfWork))
await blank.close()
console.log(
  slowing < 1
    ? `This machine is ${(1 / slowing).toFixed(1)} times slower than a phone: so are all times below.`
    : `The processor is slowed ${slowing.toFixed(1)} times, to a phone's speed.`,
)

/** A phone-sized window with a phone's speed. */
async function openPage() {
  // A new context has neither cache nor storage, so each round of the first load starts cold.
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: Math.max(1, slowing) })
  // The session travels with the page because `drag`, `usedMemory` and the changes of speed need
  // it later.
  return Object.assign(page, { devtools })
}

/**
 * Sorts the given list in place. With an even count it takes the upper of the two middle values:
 * 5, 7, 9, 12 gives 9.
 */
const median = values => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]
/**
 * The comparison uses the value as given, while the output is rounded: 400.3 prints as 400 and is
 * still SLOW. Frame times are rounded by their callers, so that 33.3 ms meets an aim of 33.
 */
const report = (name, value, unit, aim) =>
  console.log(`${value <= aim ? 'ok  ' : 'SLOW'}  ${name}: ${Math.round(value)} ${unit} (aim: under ${aim})`)

try {
  const loads = []
  let size = 0
  for (let round = 0; round < 5; round++) {
    const page = await openPage()
    const files = new Set()
    // The listener and the script must be in place before `goto`, or the first files and the
    // login's first frame could be missed.
    page.on('response', response => files.add(new URL(response.url()).pathname))
    await page.addInitScript(noteLogin)
    await page.goto(address)
    loads.push(await page.evaluate(() => window.loginShown))
    // Sums the files that were fetched, each path once and without the calls to the gateway. The
    // sizes come from the built files, not from what the server sent. The last round's sum is the
    // one reported.
    size = [...files].filter(path => !path.startsWith('/gateway')).reduce((sum, path) => sum + compressedSize(path), 0)
    await page.context().close()
  }
  report('first load, compressed', size / 1024, 'kB', 100)
  report('usable login screen', median(loads), 'ms', 600)

  const page = await openPage()
  await page.goto(address)
  await page.getByText('忘记密码').waitFor()
  const openings = []
  for (let round = 0; round < 7; round++) {
    openings.push(await page.evaluate(timeToOpen, ['忘记密码', 'pages/register/reset']))
    await page.goBack()
    await page.waitForTimeout(600)
  }
  report('opening a screen', median(openings), 'ms', 100)

  await signIn(page)
  for (const [name, tile] of [
    ['board of rooms', '分散式房源'],
    ['board of projects', '集中式房源'],
  ]) {
    // The first opening is kept apart because the median of the other four would hide it.
    const [first, ...later] = await openBoard(page, tile, 5)
    report(`${name}, from the first tap to its rooms`, first, 'ms', 400)
    report(`${name}, from later taps`, median(later), 'ms', 400)
  }
  const frames = []
  for (let round = 0; round < 3; round++) {
    await page.getByRole('button', { name: '分散式房源' }).first().tap()
    await page.locator('[data-index]').first().waitFor()
    await page.waitForTimeout(1000)
    frames.push(await page.evaluate(slowestFrame, [1000, '[data-index]']))
    await page.goBack()
    await page.waitForTimeout(600)
  }
  // Whatever else the machine does only makes frames slower: the calmest round counts.
  report('slowest frame while 1,000 rooms scroll past', Math.round(Math.min(...frames)), 'ms', 33)

  await measureDashboard(page)
  await measureMap(page)
  await measureBills(page)
  await measureContractForm(page)

  await measureWorkbench(page)

  // Memory doesn't depend on speed, so the throttle comes off. Three openings go before the first
  // reading, so that what is loaded once and kept doesn't count as left behind.
  await page.devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await openBoard(page, '分散式房源', 3)
  const before = await usedMemory(page)
  await openBoard(page, '分散式房源', 20)
  report('memory that twenty more openings leave behind', ((await usedMemory(page)) - before) / 1024, 'kB', 500)
} finally {
  // Runs after a failed measurement too; else the server would go on holding its port.
  await browser.close()
  server.kill()
}

function fileOf(path) {
  return `${process.env.APP_DIR ?? 'dist'}${path === '/' ? '/index.html' : path}`
}

function compressedSize(path) {
  const bytes = readFileSync(fileOf(path))
  // Fonts and pictures in these formats are compressed already, so they count at their plain size.
  return /\.(woff2?|png|jpg)$/.test(path) ? bytes.length : gzipSync(bytes).length
}

/** Runs in the page from its start: until the frame that shows the login's fields is drawn. */
function noteLogin() {
  // The result is kept as a promise on `window`, so `evaluate` gets it whether it asks before or
  // after the login shows.
  window.loginShown = new Promise(resolve => {
    const seen = new MutationObserver(() => {
      if (!document.querySelector('input[placeholder="请输入手机号"]')) return
      seen.disconnect()
      // A frame's callback runs before that frame is painted. The timeout set inside it fires
      // afterwards, so the time includes the drawing.
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
    })
    // Watches `document`, since the script runs before the page has a body.
    seen.observe(document, { childList: true, subtree: true })
  })
}

/** Runs in the page: from the tap on a link to the frame that shows the screen's bar. */
function timeToOpen([text, route]) {
  return new Promise((resolve, reject) => {
    // Once the promise is resolved, this late rejection has no effect, so the timer needn't be
    // cleared.
    setTimeout(reject, 10_000, new Error(`${route} did not open`))
    const start = performance.now()
    const seen = new MutationObserver(() => {
      if (!document.querySelector(`[data-route="${route}"] header h1`)) return
      seen.disconnect()
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)))
    })
    seen.observe(document.body, { childList: true, subtree: true })
    // `.below` marks screens that lie under the current one; without the exclusion, a link of the
    // same text there could be clicked.
    const link = [...document.querySelectorAll('.screen:not(.below) :is(a, button)')].find(
      element => element.textContent.trim() === text,
    )
    link.click()
  })
}

async function signIn(page) {
  await page.getByPlaceholder('请输入手机号').fill('13800000001')
  await page.getByPlaceholder('请输入密码').fill('abc12345')
  await page.locator('.agreement .van-checkbox__icon').tap()
  await page.getByRole('button', { name: '登录', exact: true }).tap()
  // Opens the board once to dismiss the message that appears there, which would otherwise stand in
  // the way of the measurements. Loading the address again then gives them a fresh home.
  await page.getByRole('button', { name: '分散式房源' }).first().tap()
  await page.getByRole('button', { name: '我知道了' }).tap()
  await page.waitForTimeout(600)
  await page.goto(address)
  await page.getByRole('button', { name: '分散式房源' }).first().waitFor()
  await page.waitForTimeout(2000)
}

/** How long it takes each time from the tap on home to the frame that shows rooms. */
async function openBoard(page, tile, rounds) {
  const times = []
  for (let round = 0; round < rounds; round++) {
    times.push(await page.evaluate(timeToShow, [tile, '[data-index]']))
    await page.waitForTimeout(300)
    await page.goBack()
    await page.waitForTimeout(600)
  }
  return times
}

async function measureDashboard(page) {
  await page.getByRole('button', { name: '配置' }).first().tap()
  for (const tab of await page.getByRole('tab', { name: /\(\d+\)/ }).all()) {
    await tab.tap()
    const hidden = page.getByRole('switch', { checked: false })
    // `hidden` is looked up anew at each use, and a switch that is turned on drops out of it. With
    // three left, the click goes to the first, and the wait lasts until there is no third; then
    // two are left.
    for (let left = await hidden.count(); left > 0; left--) {
      await hidden.first().dispatchEvent('click')
      await hidden.nth(left - 1).waitFor({ state: 'detached' })
    }
  }
  await page.goBack()

  const [fillings, frames, chartCode] = [[], [], []]
  await page.addInitScript(noteFirstFigures)
  for (let round = 0; round < 3; round++) {
    await page.reload()
    await page.waitForFunction(() => window.firstFigures)
    const { time, files } = await page.evaluate(() => window.firstFigures)
    fillings.push(time)
    // Chart code is recognised by its content, not by its file's name. The list grows over all
    // three rounds.
    chartCode.push(
      ...files.filter(path => path.endsWith('.js') && readFileSync(fileOf(path), 'utf8').includes('zrender')),
    )
    await page.waitForTimeout(2000)
    frames.push(await page.evaluate(slowestFrameOfCards))
  }
  report('home, from its common functions to the first figures', median(fillings), 'ms', 1000)
  // With an aim of 0.5, no file is ok and a single one is SLOW.
  report('chart code loaded by then', chartCode.length, 'files', 0.5)
  report('slowest frame while all cards scroll past', Math.round(Math.min(...frames)), 'ms', 33)
  // Brings home back to its top for the sections that follow, as the last round scrolled it to its
  // end.
  await page.reload()
  await page.waitForTimeout(2000)
}

/** Runs in the page from its start. */
function noteFirstFigures() {
  let usable
  const seen = new MutationObserver(() => {
    // Keeps the moment when the common functions first appear; later changes don't move it.
    if (document.querySelector('.strip .grid')) usable ??= performance.now()
    // Waits until some figure is there and the first card is no longer busy. The first busy
    // element in the document decides: if it lies in a lower card, the first card is done.
    if (
      !document.querySelector('[data-figure]') ||
      document.querySelector('[data-card] [aria-busy]')?.closest('[data-card]') ===
        document.querySelector('[data-card]')
    )
      return
    seen.disconnect()
    const files = performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname)
    window.firstFigures = { time: performance.now() - usable, files }
  })
  seen.observe(document, { childList: true, subtree: true })
}

/** Runs in the page: a steady finger from the first card to the last. */
function slowestFrameOfCards() {
  return new Promise(resolve => {
    const box = document.querySelector('[data-card]').closest('.page')
    let [last, slowest] = [performance.now(), 0]
    requestAnimationFrame(function step(now) {
      slowest = Math.max(slowest, now - last)
      last = now
      // Scroll positions can be fractions, so the end counts as reached one pixel early.
      if (box.scrollTop + box.clientHeight >= box.scrollHeight - 1) return resolve(slowest)
      box.scrollTop += 20
      requestAnimationFrame(step)
    })
  })
}

/** Opens all that the workbench offers, first with its code still to come, and twice more to see what stays behind. */
async function measureWorkbench(page) {
  await page.reload()
  await page.getByText('全部应用', { exact: true }).tap()
  await page.waitForTimeout(2000)
  const tiles = page.locator('.page', { hasText: '日常业务' }).locator('.grid button')
  async function tour() {
    const times = []
    for (const tile of await tiles.all()) {
      times.push({ name: (await tile.innerText()).trim(), ...(await tile.evaluate(timeToFill)) })
      // Goes back as often as it takes, since a tile may leave more than one step in the history.
      // The next tile can be tapped only on home.
      while (!page.url().includes('pages/index/home')) await page.goBack().then(() => page.waitForTimeout(150))
    }
    return times
  }
  const times = await tour()
  for (const [key, what, aim] of [
    ['frame', 'frame', 100],
    ['filled', 'first rows', 400],
  ]) {
    const slowest = times.toSorted((one, other) => other[key] - one[key])
    // The slowest screen is named in any case, the others only beyond the aim: 700, 450 and 300 ms
    // against 400 give two lines, while 300 and 200 give one.
    for (const screen of slowest.filter((screen, place) => place === 0 || screen[key] > aim))
      report(`${what} of ${screen.name}, among the slowest of ${times.length} screens`, screen[key], 'ms', aim)
  }
  await page.devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  // This tour fills what the app keeps after a first visit. The reading comes after it, so the
  // next tour shows growth alone.
  await tour()
  const before = await usedMemory(page)
  await tour()
  report('memory that another tour of them leaves behind', ((await usedMemory(page)) - before) / 1024, 'kB', 1500)
}

/** Runs in the page: from the tap to the screen's bar, and to when nothing in sight waits any more. */
function timeToFill(tile) {
  return new Promise(resolve => {
    const start = performance.now()
    let frame
    tile.click()
    requestAnimationFrame(function look() {
      const screen = document.querySelector('.screen:not(.below, [data-route="pages/index/home"])')
      if (screen?.querySelector('header')) frame ??= performance.now() - start
      // A button that works, such as the one that locates the device, holds up no rows.
      const waiting = [...(screen?.querySelectorAll('.waiting, [aria-busy="true"]:not(button *)') ?? [])]
      // A part that starts below the window's edge holds nothing up: in a window 844 high, one at
      // 900 is ignored and one at 600 is waited for.
      if (!frame || waiting.some(part => part.getBoundingClientRect().top < innerHeight)) requestAnimationFrame(look)
      else resolve({ frame, filled: performance.now() - start })
    })
  })
}

async function measureBills(page) {
  const [openings, frames] = [[], []]
  for (let round = 0; round < 3; round++) {
    openings.push(await page.evaluate(timeToShow, ['账单管理', '.bill']))
    await page.waitForTimeout(1000)
    frames.push(await page.evaluate(slowestFrame, [500, '.bill']))
    await page.goBack()
    await page.waitForTimeout(600)
  }
  report('bills, from the first tap to their rows', openings[0], 'ms', 400)
  report('slowest frame while 500 bills scroll past', Math.round(Math.min(...frames)), 'ms', 33)
}

async function measureMap(page) {
  // In a city that the company doesn't work in, the map stays on the districts.
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 32.06, longitude: 118.75 })
  report('map, from the first tap to its bubbles', await page.evaluate(timeToShow, ['地图找房', '.bubble']), 'ms', 400)
  await page.waitForTimeout(1500)
  const communities = await page.evaluate(timeToShow, ['西湖区', '.bubble.place'])
  report('map, from a district to its communities', communities, 'ms', 400)
  const frames = []
  for (const direction of [1, -1, 1, -1]) {
    await page.waitForTimeout(1000)
    // The watcher and the drag must overlap: the watcher is sent off first and ends when the drag
    // lifts the finger.
    const [slowest] = await Promise.all([page.evaluate(slowestFrameOfTouch), drag(page, direction)])
    frames.push(slowest)
  }
  report('slowest frame while the map is dragged', Math.round(Math.min(...frames)), 'ms', 50)
  await page.goBack()
  await page.waitForTimeout(600)
}

/** A finger crosses the screen from corner to corner. */
async function drag({ devtools }, direction) {
  const touch = (type, touchPoints) => devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  // With direction 1 the finger goes from (45, 200) to (345, 740), inside the window of 390 by
  // 844. Direction -1 takes the same way back, so the map returns to where it was.
  const at = step => [{ x: 195 + step * 5 * direction, y: 470 + step * 9 * direction }]
  await touch('touchStart', at(-30))
  for (let step = -29; step <= 30; step++) await touch('touchMove', at(step))
  await touch('touchEnd', [])
}

/** Runs in the page: from now until the finger lifts. */
function slowestFrameOfTouch() {
  return new Promise(resolve => {
    let [last, slowest, isOver] = [performance.now(), 0, false]
    // Listening on the window in the capture phase hears the lift even if the map stops the event
    // further down.
    addEventListener('touchend', () => (isOver = true), { once: true, capture: true })
    requestAnimationFrame(function step(now) {
      slowest = Math.max(slowest, now - last)
      last = now
      if (isOver) resolve(slowest)
      else requestAnimationFrame(step)
    })
  })
}

async function usedMemory({ devtools }) {
  // Without collecting first, garbage would be counted as memory that the app holds. The result is
  // in bytes.
  for (let round = 0; round < 3; round++) await devtools.send('HeapProfiler.collectGarbage')
  return (await devtools.send('Runtime.getHeapUsage')).usedSize
}

/** Runs in the page. */
function timeToShow([tile, selector]) {
  return new Promise((resolve, reject) => {
    setTimeout(reject, 20_000, new Error(`${tile} did not open`))
    const start = performance.now()
    const look = () => {
      const found = document.querySelector(`.screen:not(.below) main ${selector}`)
      // What is found before a frame is drawn shows in that frame.
      if (found) setTimeout(() => resolve(performance.now() - start))
      else requestAnimationFrame(look)
    }
    const buttons = [...document.querySelectorAll('.screen:not(.below) button')]
    // Compares the first line of the button's text, so a tile may show more below its name.
    buttons.find(button => button.textContent.trim().split('\n')[0] === tile).click()
    look()
  })
}

/** Runs in the page: scrolls like a steady finger until so many rooms or rows have passed. */
function slowestFrame([count, selector]) {
  return new Promise(resolve => {
    const box = document.querySelector('.screen:not(.below) main')
    // Only counted: rows that were held on to would burden the memory that the next rounds measure.
    let seen = 0
    const note = new MutationObserver(changes => {
      for (const { addedNodes } of changes) {
        for (const node of addedNodes) {
          // Counts the matches inside each added node, not the node itself, and skips bare text. A
          // row that is taken out and added again counts again.
          if (node instanceof HTMLElement) seen += node.querySelectorAll(selector).length
        }
      }
    })
    note.observe(box, { childList: true, subtree: true })
    let last = performance.now()
    let slowest = 0
    const step = now => {
      slowest = Math.max(slowest, now - last)
      last = now
      if (seen >= count) {
        note.disconnect()
        return resolve(slowest)
      }
      // Scrolls a fixed step per frame, so a slow frame delays the scrolling but doesn't lengthen
      // the next step.
      box.scrollTop += 40
      requestAnimationFrame(step)
    }
    requestAnimationFrame(step)
  })
}

async function measureContractForm(page) {
  await page.getByRole('button', { name: '租客合同' }).first().tap()
  const add = page.getByRole('button', { name: '新增', exact: true })
  await page.locator('.list-card').first().waitFor()
  await page.waitForTimeout(1000)
  const opening = await add.evaluate(
    button =>
      new Promise(resolve => {
        const start = performance.now()
        const seen = new MutationObserver(() => {
          if (!document.querySelector('input[placeholder="请输入姓名"]')) return
          seen.disconnect()
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)))
        })
        seen.observe(document.body, { childList: true, subtree: true })
        button.click()
      }),
  )
  report("a contract's form, from the first tap to its fields", Math.round(opening), 'ms', 400)
  await page.waitForTimeout(1000)
  const keys = []
  for (const text of ['3', '34', '345', '3456', '34567']) {
    const key = page.locator('[data-field$=" price"] input').evaluate(
      (input, value) =>
        new Promise(resolve => {
          const start = performance.now()
          // Setting `value` from a script fires no event, so the app hears of the digit through
          // this one. It bubbles, as a real one does.
          Object.assign(input, { value }).dispatchEvent(new Event('input', { bubbles: true }))
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)))
        }),
      text,
    )
    // Each digit is awaited before the next, so their times don't overlap.
    keys.push(await key)
  }
  report('a digit of its rent', median(keys), 'ms', 50)
  await page.goBack()
  // Leaving the changed form brings up a question. This answer drops the entries, and the last
  // step back leads from the list to home.
  await page.getByRole('button', { name: '放弃', exact: true }).tap()
  await page.waitForTimeout(600)
  await page.goBack()
}
