import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'

const checks = { pluginTimings: false }

export default defineConfig({
  plugins: [vue()],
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
