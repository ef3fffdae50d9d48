import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { stop } from './setup.mjs'

/** The one without windows comes first: it takes half the time. */
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
]
const macChrome = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome'

const output = (command, args) => spawnSync(command, args, { encoding: 'utf8' }).stdout?.trim() ?? ''

/** A Chromium of the system: the one named by CHROMIUM_PATH, or the first on the path. */
export function findBrowser() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH
  for (const name of names) {
    const path = output('sh', ['-c', `command -v ${name}`])
    if (path) return path
  }
  return existsSync(macChrome) ? macChrome : undefined
}

const hasChineseFont = () => process.platform !== 'linux' || output('fc-list', [':lang=zh', 'family']) !== ''

/** Gives the browser tests a Chromium and a Chinese font, where the system lets us install them. */
export function prepareBrowser() {
  const fonts = hasChineseFont() ? [] : ['fontconfig', 'fonts-noto-cjk']
  if (findBrowser() && fonts.length === 0) return
  const canInstall = process.getuid?.() === 0 && output('sh', ['-c', 'command -v apt-get']) !== ''
  if (canInstall) {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    const install = (...packages) => {
      console.log(`Installing ${packages.join(', ')} …`)
      spawnSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...packages], {
        stdio: ['ignore', 'ignore', 'inherit'],
        env,
      })
    }
    spawnSync('apt-get', ['update', '-qq'], { stdio: 'inherit', env })
    if (fonts.length) install(...fonts)
    // Not every system has the first one.
    for (const name of ['chromium-headless-shell', 'chromium']) if (!findBrowser()) install(name)
  }
  if (!findBrowser() || !hasChineseFont()) {
    stop(
      `The browser tests need Chromium and a Chinese font: install them with the system's package manager (or set CHROMIUM_PATH) and run the tests again.`,
    )
  }
}
