import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { iconSprite } from './scripts/icon-sprite.ts'

const backendPort = Number(process.env.BACKEND_PORT ?? 5174)
const backend = { target: `http://127.0.0.1:${backendPort}`, ws: true }

export default defineConfig({
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [vue(), Components({ dirs: ['src/components'], resolvers: [VantResolver()], dts: false }), iconSprite()],
  server: { host: '127.0.0.1', strictPort: true, proxy: { '/gateway': backend } },
  build: { target: 'es2022', chunkSizeWarningLimit: 700 },
  test: {
    environment: 'happy-dom',
    include: ['src/**/*.test.ts', 'backend/**/*.test.ts'],
    restoreMocks: true,
    // Tests of the back end play all seeds first, which takes seconds on a busy machine.
    testTimeout: 60_000,
    // Its components import their styles, which Node.js alone can't read.
    server: { deps: { inline: ['vant'] } },
  },
})
