import { readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type HtmlTagDescriptor, type Plugin } from 'vite'

/** The launch screen shows the icon before anything else has arrived. */
const launchIcon: Plugin = {
  name: 'launch-icon',
  transformIndexHtml: (page) => page.replace('<!-- icon -->', readFileSync('public/assets/app/icon.svg', 'utf8')),
}

const preload = (file: string): HtmlTagDescriptor => ({
  tag: 'link',
  attrs: { rel: 'modulepreload', href: `/${file}`, crossorigin: true },
})

/** What every start needs is fetched beside the first script, not after it. */
const loadTogether: Plugin = {
  name: 'load-together',
  transformIndexHtml: {
    order: 'post',
    handler(_, { bundle = {} }) {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
      const isDoorTo = ({ moduleIds }: (typeof chunks)[number]) => moduleIds.length === 0
      return chunks.filter((chunk) => /^(start|home)$/.test(chunk.name) || isDoorTo(chunk)).map(({ fileName }) => preload(fileName))
    },
  },
}

const checks = { pluginTimings: false }

export default defineConfig({
  plugins: [vue(), launchIcon, loadTogether],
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
        codeSplitting: {
          groups: [
            { name: 'first', test: /database-thread|preload-helper/, priority: 3 },
            { name: 'start', test: /app\/shell\/main\.ts/, priority: 2 },
            { name: 'home', test: /home\/(home-page|HomePage|big-event-page|BigEventView)/, priority: 1 },
          ],
        },
      },
    },
  },
})
