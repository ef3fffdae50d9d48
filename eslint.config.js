import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { arrows } from './scripts/arrows.mjs'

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
  { files: ['scripts/**', 'backend/main.ts'], rules: { 'no-console': 'off' } },
  arrows,
)
