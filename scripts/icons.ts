import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { IndexHtmlTransformContext, Plugin } from 'vite'

const iconDir = 'node_modules/lucide-static/icons'
const sources = ['src', 'backend']
const quotedName = /(["'`])([a-z][a-z0-9]*(?:-[a-z0-9]+)*)\1/g

const filesIn = (dir: string): string[] =>
  readdirSync(dir, { recursive: true, encoding: 'utf8' }).map(file => join(dir, file))

function iconNamesIn(files: string[]): string[] {
  const names = new Set<string>()
  for (const file of files.filter(name => /\.(vue|ts)$/.test(name) && !name.endsWith('.d.ts'))) {
    for (const match of readFileSync(file, 'utf8').matchAll(quotedName)) names.add(match[2]!)
  }
  return [...names].filter(name => existsSync(join(iconDir, `${name}.svg`))).sort()
}

const allNames = () => iconNamesIn(sources.filter(dir => existsSync(dir)).flatMap(filesIn))

/** The sources of all code that comes with the page. */
function firstFiles({ chunk, bundle = {} }: IndexHtmlTransformContext): string[] {
  const chunks = new Set(chunk && [chunk])
  for (const { imports } of chunks) {
    for (const next of imports.map(name => bundle[name])) if (next?.type === 'chunk') chunks.add(next)
  }
  const files = [...chunks].flatMap(({ moduleIds }) => moduleIds.map(id => id.split('?')[0]!))
  return [...new Set(files)].filter(file => file.includes('/src/'))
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
 * that the login may need with the page, all of them with "virtual:icons", which comes with any other screen or pop-up.
 * Always into the page itself: from a file of their own, browsers would read all of them again with each new icon on the
 * screen.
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
      if (!isBuild) return 'export {}'
      return `document.body.insertAdjacentHTML('beforeend', ${JSON.stringify(buildSprite(allNames()))})`
    },
    transformIndexHtml: (html, context) =>
      html.replace('</body>', `${buildSprite(isBuild ? iconNamesIn(firstFiles(context)) : allNames())}</body>`),
  }
}
