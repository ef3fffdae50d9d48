// Which part of the code may import which, as ESLint rules. Circles are found by oxlint, which sees all files at once.

/** From the top down: each layer may import those after it. */
const layers = ['app', 'pages', 'areas', 'components', 'core', 'platform']

/** Plain functions of the core, which need neither Vue nor a browser. */
const helpers =
  'core/(certificate|changes|codes|copy|date|decision|dictionaries|endpoint|fieldConfig|identity|menu|money|number|options|phone|text|validate)'

const ban = (regex, message, more) => ({ regex, message, ...more })
const onlyValuesFrom = (allowed, message) => ban(`^(?!${allowed})`, message, { allowTypeImports: true })

const backend = ban('(^|/)backend/', 'The app never imports the local back end.')

/** What a file in `src/<layer>`, `depth` folders down, must not import. */
function upwards(layer, depth) {
  const above = layers.slice(0, layers.indexOf(layer))
  const bans = [backend]
  if (above.length) {
    const message = `Imports go one way: ${layers.join(' → ')}. What lies lower has it handed in at start-up.`
    // Phone services need the build's settings and the storage, which hold no more than values.
    const allowed = layer === 'platform' ? '(?!(settings|storage)$)' : ''
    bans.push(ban(`^(@/|(\\.\\./){${depth + 1}})(${above.join('|')})/${allowed}`, message))
  }
  if (layer === 'pages') {
    const message = 'Open the screens of another folder; what both need belongs to an area.'
    bans.push(ban(`^(@/pages/|(\\.\\./){${depth}}(?!\\.))`, message))
  }
  return bans
}

const restrict = (files, patterns, ignores = []) => ({
  files,
  ignores,
  rules: { '@typescript-eslint/no-restricted-imports': ['error', { patterns }] },
})

const inArea = '(@/areas/\\w+/|(\\.\\./)+(\\w+/)?)'
const rules = onlyValuesFrom(
  `\\./|${inArea}(rules/|(codes|marks)$)|@/${helpers}$`,
  'Rules are plain functions: they import rules, codes, types and the small helpers of the core.',
)
const api = onlyValuesFrom(
  `\\./|${inArea}(api|codes|rules)(/|$)|@/core/(endpoint$|date$|api/)`,
  'The back end reads this file too: it imports `@/core/endpoint`, dates, codes, rules, other endpoints and types.',
)
const fromTheApp = ban(
  `(^@|/src)/(?!areas/\\w+/(api|codes|marks|rules)(/|$)|core/api/|${helpers}$)`,
  'The back end may use the endpoints, codes, marks and rules of the app, and the small helpers of its core.',
  { allowTypeImports: true },
)

const tests = ['**/*.test.ts']

export const arrows = [
  restrict(['src/*'], [backend]),
  ...layers.flatMap(layer =>
    [0, 1, 2, 3, 4, 5].map(depth => restrict([`src/${layer}/${'*/'.repeat(depth)}*`], upwards(layer, depth))),
  ),
  restrict(['src/areas/*/rules/**', 'src/areas/*/codes.ts'], [...upwards('areas', 2), rules], tests),
  restrict(['src/areas/*/api.ts', 'src/areas/*/api/**'], [...upwards('areas', 2), api], tests),
  restrict(['backend/**'], [fromTheApp], [...tests, 'backend/test*.ts']),
]
