// The type check. TypeScript's native compiler is several times quicker than vue-tsc but can't read components,
// so Vue's own translator writes each of them as a TypeScript file into a mirror of `src`, once for every change.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join, resolve } from 'node:path'
import { writeComponentList } from './components.mjs'

const require = createRequire(import.meta.url)
const mirror = '.cache/types'
const read = path => readFileSync(path, 'utf8')
const filesIn = (dir, ending) =>
  existsSync(dir) ? readdirSync(dir, { recursive: true }).flatMap(f => (f.endsWith(ending) ? join(dir, f) : [])) : []

let translator
/** A component as TypeScript, with the map between the two. The translator is slow to load and often not needed. */
function translate(component) {
  const ts = require('typescript')
  const vue = require('@vue/language-core')
  if (!translator) {
    const { options, vueOptions } = vue.createParsedCommandLine(ts, ts.sys, resolve('tsconfig.json'))
    translator = vue.createVueLanguagePlugin(ts, options, vueOptions, name => name)
  }
  const source = ts.ScriptSnapshot.fromString(read(component))
  const file = translator.createVirtualCode(resolve(mirror, component), 'vue', source)
  const { snapshot, mappings } = translator.typescript.getServiceScript(file).code
  return { text: snapshot.getText(0, snapshot.getLength()), map: new vue.SourceMap(mappings) }
}

function updateMirror() {
  const digest = text => createHash('sha1').update(text).digest('hex')
  const tsconfig = read('tsconfig.json')
  const setting = digest(require('@vue/language-core/package.json').version + tsconfig)
  const wanted = new Set()
  for (const component of filesIn('src', '.vue')) {
    const copy = join(mirror, `${component}.ts`)
    const stamp = `\n// ${digest(setting + read(component))}`
    wanted.add(copy)
    if (existsSync(copy) && read(copy).endsWith(stamp)) continue
    mkdirSync(dirname(copy), { recursive: true })
    writeFileSync(copy, translate(component).text + stamp)
  }
  for (const copy of filesIn(join(mirror, 'src'), '.vue.ts')) if (!wanted.has(copy)) rmSync(copy)

  const project = {
    extends: '../../tsconfig.json',
    compilerOptions: { incremental: true, rootDirs: ['../..', '.'], paths: { '@/*': ['../../src/*', './src/*'] } },
    include: ['src', ...JSON.parse(tsconfig).include.map(path => `../../${path}`)],
  }
  writeFileSync(join(mirror, 'tsconfig.json'), JSON.stringify(project))
}

/** An error of the mirror, told at its place in the component; nothing for one in the translator's own scaffolding. */
function inComponent(error) {
  const found = /^\.cache\/types\/(.+\.vue)\.ts\((\d+),(\d+)\)(: error TS(\d+): [^]*)/.exec(error)
  if (!found) return error
  const [, component, line, column, message, code] = found
  if (code === '6133' && message.includes("'__VLS_")) return []

  const { text, map } = translate(component)
  const linesBefore = text.split('\n').slice(0, line - 1)
  const offset = linesBefore.reduce((sum, { length }) => sum + length + 1, column - 1)
  const counts = data => require('@vue/language-core').shouldReportDiagnostics(data, 'ts', code)
  const [place] = map.toSourceLocation(offset, counts)
  if (!place) return []
  const lines = read(component).slice(0, place[0]).split('\n')
  return `${component}(${lines.length},${lines.at(-1).length + 1})${message}`
}

/** The compiler spells out long types, such as all marks or icons, and the error is lost between them. */
const shorten = text =>
  text
    .replace(/("[^"]*" \| "[^"]*")( \| ("[^"]*"|\.\.\. \d+ more \.\.\.)){7,}/g, '$1 | …')
    .replace(/^(.{280}).{20,}(.{160})$/gm, '$1 … $2')

writeComponentList()
updateMirror()
const compiler = ['node_modules/typescript-native/bin/tsc', '-p', mirror, '--pretty', 'false', '--checkers', '2']
const { stdout, stderr, status } = spawnSync(process.execPath, compiler, { encoding: 'utf8', maxBuffer: Infinity })
// An error begins at the left margin; its explanation is indented.
const errors = stdout.split(/^(?=\S)/m).filter(Boolean)
const report = stderr + errors.flatMap(inComponent).join('')
process.stdout.write(shorten(report))
if (report || (status !== 0 && errors.length === 0)) process.exitCode = 1
