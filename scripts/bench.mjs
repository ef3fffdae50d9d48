import { spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { findBrowser, prepareBrowser } from './browser.mjs'
import { installPackages, run } from './setup.mjs'

installPackages()
prepareBrowser()
const { chromium } = await import('@playwright/test')
if (!process.env.APP_DIR) run('npx', ['vite', 'build', '--mode', 'trial', '--logLevel', 'warn'])

const port = process.env.PORT ?? '5179'
const address = `http://localhost:${port}`
const server = spawn('node', ['--import', 'tsx', 'backend/main.ts'], { env: { ...process.env, PORT: port, SEED_SIZE: 'large' }, stdio: ['ignore', 'pipe', 'inherit'] })
await new Promise(resolve => server.stdout.once('data', resolve))
const browser = await chromium.launch({ executablePath: findBrowser() })

/** A phone-sized window with the processor slowed four times. */
async function openPage() {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return page
}

const median = values => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]
const report = (name, value, unit, aim) => console.log(`${value <= aim ? 'ok  ' : 'SLOW'}  ${name}: ${Math.round(value)} ${unit} (aim: under ${aim})`)

try {
  const loads = []
  let size = 0
  for (let round = 0; round < 5; round++) {
    const page = await openPage()
    const files = new Set()
    page.on('response', response => files.add(new URL(response.url()).pathname))
    const start = performance.now()
    await page.goto(address)
    await page.getByPlaceholder('请输入手机号').click()
    loads.push(performance.now() - start)
    size = [...files].filter(path => !path.startsWith('/gateway')).reduce((sum, path) => sum + compressedSize(path), 0)
    await page.context().close()
  }
  report('first load, compressed', size / 1024, 'kB', 180)
  report('usable login screen', median(loads), 'ms', 1500)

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
} finally {
  await browser.close()
  server.kill()
}

function compressedSize(path) {
  const dir = process.env.APP_DIR ?? 'dist'
  const file = path === '/' ? 'index.html' : path.slice(1)
  const bytes = readFileSync(`${dir}/${file}`)
  return /\.(woff2?|png|jpg)$/.test(file) ? bytes.length : gzipSync(bytes).length
}

/** Runs in the page: from the tap on a link to the frame that shows the screen's bar. */
function timeToOpen([text, route]) {
  return new Promise((resolve, reject) => {
    setTimeout(reject, 10_000, new Error(`${route} did not open`))
    const start = performance.now()
    const seen = new MutationObserver(() => {
      if (!document.querySelector(`[data-route="${route}"] header`)) return
      seen.disconnect()
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)))
    })
    seen.observe(document.body, { childList: true, subtree: true })
    const link = [...document.querySelectorAll('.screen:not(.below) a')].find(element => element.textContent.trim() === text)
    link.click()
  })
}
