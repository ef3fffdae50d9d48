import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

const iconDir = 'node_modules/lucide-static/icons'
const sources = ['src', 'backend']
/** Whose icons may be seen before the first screen after the login has come. */
const firstSources = ['src/core', 'src/components', 'src/pages/login']
const quotedName = /(["'`])([a-z][a-z0-9]*(?:-[a-z0-9]+)*)\1/g

function iconNamesIn(dirs: string[]): string[] {
  const names = new Set<string>()
  const walk = (dir: string) => {
    for (const file of readdirSync(dir, { withFileTypes: true })) {
      const path = join(dir, file.name)
      if (file.isDirectory()) walk(path)
      else if (/\.(vue|ts)$/.test(file.name) && !file.name.endsWith('.d.ts')) {
        for (const match of readFileSync(path, 'utf8').matchAll(quotedName)) names.add(match[2]!)
      }
    }
  }
  dirs.filter(dir => existsSync(dir)).forEach(walk)
  return [...names].filter(name => existsSync(join(iconDir, `${name}.svg`))).sort()
}

function strokesOf(name: string): string {
  const svg = readFileSync(join(iconDir, `${name}.svg`), 'utf8')
  const body = svg.slice(svg.indexOf('>', svg.indexOf('<svg')) + 1, svg.lastIndexOf('</svg>'))
  return body.replace(/\s+/g, ' ').replaceAll(' /> ', '/>').trim()
}

function buildSprite(names: string[]): string {
  const symbols = names.map(name => `<symbol id="icon-${name}" viewBox="0 0 24 24">${strokesOf(name)}</symbol>`)
  return `<svg style="display: none">${symbols.join('')}</svg>`
}

/** What Vant's components draw by themselves, and the icon of our set that takes its place. */
const vantIcons: Record<string, [icon: string, look?: string]> = {
  arrow: ['chevron-right'],
  'arrow-left': ['chevron-left'],
  'arrow-up': ['chevron-up'],
  'arrow-down': ['chevron-down'],
  checked: ['circle-check'],
  clear: ['circle-x'],
  cross: ['x'],
  minus: ['minus', 'stroke-width="3"'],
  photo: ['image'],
  'photo-fail': ['image-off'],
  search: ['search'],
  star: ['star', 'fill="black"'],
  'star-o': ['star'],
  success: ['check', 'stroke-width="3"'],
}

/** Stands in for Vant's icon font, which would be a fifth of the first load for a dozen shapes. */
function buildVantIcons(): string {
  const pen = 'fill="none" stroke="black" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"'
  const shapes = Object.entries(vantIcons).map(([name, [icon, look = '']]) => {
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" ${pen}><g ${look}>${strokesOf(icon)}</g></svg>`
    return `.van-icon-${name} { --shape: url('data:image/svg+xml,${svg}') }`
  })
  return `
    .van-icon { position: relative; display: inline-block; font-style: normal; line-height: 1 }
    .van-icon::before {
      content: ''; display: inline-block; width: 1em; height: 1em; vertical-align: -0.14em;
      background: currentcolor; -webkit-mask: var(--shape) center / contain; mask: var(--shape) center / contain;
    }
    ${shapes.join('\n')}`
}

const NAME = 'virtual:icons'

/**
 * Puts every icon into the page whose name stands quoted somewhere in the sources, so that data can name icons too: those
 * that the login may need with the page, the others with "virtual:icons". Always into the page itself: from a file of
 * their own, browsers would read all of them again with each new icon on the screen.
 */
export function icons(): Plugin {
  // In development all come with the page, which looks for new names each time that it is loaded.
  let isBuild = false
  return {
    name: 'icons',
    enforce: 'pre',
    configResolved: ({ command }) => void (isBuild = command === 'build'),
    resolveId: id => (id === NAME ? `\0${NAME}` : undefined),
    load(id) {
      if (id.endsWith('/vant/es/icon/index.css')) return buildVantIcons()
      if (id !== `\0${NAME}`) return undefined
      const first = iconNamesIn(firstSources)
      const others = isBuild ? iconNamesIn(sources).filter(name => !first.includes(name)) : []
      return `document.body.insertAdjacentHTML('beforeend', ${JSON.stringify(buildSprite(others))})`
    },
    transformIndexHtml: html =>
      html.replace('</body>', `${buildSprite(iconNamesIn(isBuild ? firstSources : sources))}</body>`),
  }
}
