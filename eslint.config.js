/*
 * Sets the lint rules of the project, among them two bans of its own, written as syntax selectors:
 * reading or writing local time, and `Object.assign` into an existing record. Both go through
 * `no-restricted-syntax`, and the entries at the end decide which folders they hold for.
 */
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { arrows } from './scripts/arrows.mjs'

/** What reads or writes the local time of the machine or phone. */
const localTime = [
  'CallExpression[callee.property.name=/^[gs]et(Date|Day|FullYear|Hours|Minutes|Month|TimezoneOffset)$/]',
  'CallExpression[callee.property.name=/^to(Locale.*|Date|Time)String$/]',
  'CallExpression[callee.object.name="Date"][callee.property.name="parse"]',
  'NewExpression[callee.name="Date"]:matches([arguments.1], [arguments.0.type="TemplateLiteral"], [arguments.0.raw])',
].map(selector => ({ selector, message: "Days are China's: let `@/core/date` read and write them." }))

/**
 * Catches `Object.assign(row, data)` where the result is dropped or returned by an arrow function.
 * `Object.assign({}, data)` passes, as its target is a new object.
 */
const blindWrite = {
  selector:
    ':matches(ExpressionStatement, UnaryExpression, ArrowFunctionExpression) > CallExpression[callee.object.name="Object"][callee.property.name="assign"][arguments.0.type=/^(Identifier|MemberExpression)$/]',
  message: 'Write into a record with `update` from `@/core/copy`: it takes only the fields that the record has.',
}

export default ts.config(
  {
    ignores: [
      'dist/',
      '.cache/',
      'node_modules/',
      'src/components.d.ts',
      'test-results/',
      'playwright-report/',
      'android/',
      'ios/',
    ],
  },
  ts.configs.recommended,
  vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    rules: {
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/consistent-type-imports': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      'no-restricted-imports': [
        'error',
        {
          name: 'vue',
          importNames: ['defineAsyncComponent'],
          message: 'Use `lazy` from @/components/common/lazy: it tells the user when the code does not load.',
        },
      ],
      eqeqeq: ['error', 'smart'],
      'no-console': ['error', { allow: ['warn', 'error'] }],
    },
  },
  { ignores: ['src/core/date.ts'], rules: { 'no-restricted-syntax': ['error', ...localTime] } },
  {
    files: ['src/**'],
    ignores: ['src/core/{copy,date}.ts', 'src/platform/**', '**/*.test.ts'],
    rules: { 'no-restricted-syntax': ['error', ...localTime, blindWrite] },
  },
  { files: ['scripts/**', 'backend/main.ts'], rules: { 'no-console': 'off' } },
  arrows,
)
