import { existsSync, readFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

const iconDir = 'node_modules/lucide-static/icons'
const sources = ['src', 'backend']
const quotedName = /(["'`])([a-z][a-z0-9]*(?:-[a-z0-9]+)*)\1/g

function iconNamesInSources(): string[] {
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
  sources.filter(dir => existsSync(dir)).forEach(walk)
  return [...names].filter(name => existsSync(join(iconDir, `${name}.svg`))).sort()
}

/** Every icon whose name stands quoted somewhere in the sources, so that data can name icons too. */
function buildSprite(): string {
  const symbols = iconNamesInSources().map(name => {
    const svg = readFileSync(join(iconDir, `${name}.svg`), 'utf8')
    const body = svg.slice(svg.indexOf('>', svg.indexOf('<svg')) + 1, svg.lastIndexOf('</svg>'))
    return `<symbol id="icon-${name}" viewBox="0 0 24 24">${body.replace(/\s+/g, ' ').trim()}</symbol>`
  })
  return `<svg style="display: none">${symbols.join('')}</svg>`
}

/** Puts the icons into the page itself: from a file of their own, browsers would read all of them again with each new icon on the screen. */
export function iconSprite(): Plugin {
  return {
    name: 'icon-sprite',
    transformIndexHtml: html => html.replace('</body>', `${buildSprite()}</body>`),
  }
}
