/*
 * Writes a declaration file that makes each Vue file under src/components a global component,
 * named by its file name alone.
 */
import { existsSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { basename } from 'node:path'
import { stop } from './setup.mjs'

const list = 'src/components.d.ts'

/** Tells the type check and the editor which components need no import: the kit's and Vant's. */
export function writeComponentList() {
  const paths = new Map()
  // Sorted, so that the same files give the same text and the comparison at the end holds.
  for (const file of readdirSync('src/components', { recursive: true }).sort()) {
    if (!file.endsWith('.vue')) continue
    const name = basename(file, '.vue')
    // Folders don't count in the name: a/Row.vue and b/Row.vue would both be Row.
    if (paths.has(name)) stop(`The kit has two components named ${name}: ${paths.get(name)} and ${file}.`)
    paths.set(name, file.replaceAll('\\', '/'))
  }
  const text = `// Written by scripts/components.mjs.
import type {} from 'vant'

declare module 'vue' {
  interface GlobalComponents {
${Array.from(paths, ([name, path]) => `    ${name}: typeof import('./components/${path}').default`).join('\n')}
  }
}
`
  if (!existsSync(list) || readFileSync(list, 'utf8') !== text) writeFileSync(list, text)
}
