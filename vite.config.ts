import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Components from 'unplugin-vue-components/vite'
import { defineConfig, type Plugin } from 'vitest/config'
import { oldest } from './phone/settings.ts'
import { icons } from './scripts/icons.ts'
import { plainColors } from './scripts/plainColors.ts'
import { wire } from './scripts/wire.ts'

const backendPort = Number(process.env.BACKEND_PORT ?? 5174)
const backend = { target: `http://127.0.0.1:${backendPort}`, ws: true }

// What the login needs comes as one file; left alone, it would be a hundred that other screens share.
// Not main.ts: it waits for code on demand, which imports this file and would wait for it in turn.
const start = { name: 'start', priority: 1, test: /src\/(App\.vue|app\/launch\.ts|core\/request\/wire\.ts)$/ }

// The rest may use it as soon as it is loaded.
const polyfills = { name: 'polyfills', priority: 2, test: /src\/app\/polyfills\.ts$/ }

// So does what many screens share: a contract's detail would otherwise fetch some 270 files.
const shared = { name: 'shared', minShareCount: 12 }

/** Tests keep translated modules for the next run. Which components those import follows from the files that there are. */
const keepWithComponents: Plugin = {
  name: 'keep-with-components',
  configureVitest(tests) {
    const files = readdirSync('src/components', { recursive: true }).join()
    tests.experimental_defineCacheKeyGenerator(() => files)
  },
}

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [
    vue(),
    Components({ dirs: ['src/components'], resolvers: [VantResolver()], dts: false }),
    icons(),
    wire(),
    keepWithComponents,
  ],
  server: { host: '127.0.0.1', strictPort: true, proxy: { '/gateway': backend } },
  define: {
    __VUE_OPTIONS_API__: false,
    // For `index.html`.
    'import.meta.env.OLDEST_CHROME': `${oldest.webView}`,
    'import.meta.env.OLDEST_IOS': oldest.ios,
  },
  css: { postcss: { plugins: [plainColors] } },
  build: {
    // What these lack besides is in `src/app/polyfills.ts`.
    target: [`chrome${oldest.webView}`, `ios${oldest.ios}`],
    chunkSizeWarningLimit: 700,
    rolldownOptions: {
      checks: { bundlerTimings: false },
      output: { codeSplitting: { groups: [polyfills, start, shared] } },
    },
  },
  test: {
    environment: 'happy-dom',
    include: ['{src,backend,phone}/**/*.test.ts'],
    restoreMocks: true,
    experimental: { fsModuleCache: true, fsModuleCachePath: '.cache/modules' },
    // Tests of the back end play all seeds first, which takes seconds on a busy machine.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 20_000 } },
    // Its components import their styles, which Node.js alone can't read.
    server: { deps: { inline: ['vant'] } },
  },
})
