import { readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'

/** The launch screen shows the icon before anything else has arrived. */
const launchIcon: Plugin = {
  name: 'launch-icon',
  transformIndexHtml: (page) => page.replace('<!-- icon -->', readFileSync('public/assets/app/icon.svg', 'utf8')),
}

const checks = { pluginTimings: false }

export default defineConfig({
  plugins: [vue(), launchIcon],
  worker: { format: 'es', rolldownOptions: { checks } },
  server: { watch: { ignored: ['**/.cache/**', '**/.data/**'] } },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  build: {
    assetsDir: 'code',
    reportCompressedSize: false,
    rolldownOptions: {
      checks,
      input: { app: 'index.html', 'service-worker': 'app/service-worker.ts' },
      output: {
        entryFileNames: ({ name }) => (name === 'service-worker' ? '[name].js' : 'code/[name]-[hash].js'),
      },
    },
  },
})
