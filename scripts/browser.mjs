import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { stop } from './setup.mjs'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']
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
  const missing = [
    ...(findBrowser() ? [] : ['chromium']),
    ...(hasChineseFont() ? [] : ['fontconfig', 'fonts-noto-cjk']),
  ]
  if (missing.length === 0) return
  const canInstall = process.getuid?.() === 0 && output('sh', ['-c', 'command -v apt-get']) !== ''
  if (canInstall) {
    console.log(`Installing ${missing.join(', ')} …`)
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    spawnSync('apt-get', ['update', '-qq'], { stdio: 'inherit', env })
    spawnSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...missing], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env,
    })
  }
  if (!findBrowser() || !hasChineseFont()) {
    stop(
      `The browser tests need ${missing.join(' and ')}: install them with the system's package manager (or set CHROMIUM_PATH) and run the tests again.`,
    )
  }
}
