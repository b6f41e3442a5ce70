import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type HtmlTagDescriptor, type Plugin, type Rolldown } from 'vite'
import { writeFileLists } from './scripts/file-lists.ts'

/** A file that is added while the app runs is found, too. */
const fileLists: Plugin = {
  name: 'file-lists',
  configureServer: ({ watcher }) => void watcher.on('all', writeFileLists),
}

/** The launch screen shows the icon before anything else has arrived. */
const launchIcon: Plugin = {
  name: 'launch-icon',
  transformIndexHtml: (page) => page.replace('<!-- icon -->', readFileSync('public/assets/app/icon.svg', 'utf8')),
}

/** The app asks its package for nothing else. */
const versionAlone: Plugin = {
  name: 'version-alone',
  enforce: 'pre',
  transform(code, id) {
    if (id === resolve('package.json')) return JSON.stringify({ version: JSON.parse(code).version })
  },
}

/** What every start needs is fetched beside the first script, not after it. */
const loadTogether: Plugin = {
  name: 'load-together',
  transformIndexHtml: {
    order: 'post',
    handler(_, { bundle = {} }) {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
      const start = chunks.filter(({ name }) => name === 'start' || name === 'home').map(({ fileName }) => fileName)
      /** Chunks without modules of their own only lead to others. */
      const leadsToStart = ({ moduleIds, imports }: Rolldown.OutputChunk) =>
        moduleIds.length === 0 && imports.every((fileName) => start.includes(fileName))
      const leading = chunks.filter(leadsToStart).map(({ fileName }) => fileName)
      return [...start, ...leading].map((fileName) => preload(`/${fileName}`))
    },
  },
}

/** After the first script: that one starts the database. */
const preload = (href: string): HtmlTagDescriptor => ({
  tag: 'link',
  attrs: { rel: 'modulepreload', href, crossorigin: true },
  injectTo: 'head',
})

/** What is loaded later may well lie in a file that is there already. */
const checks = { pluginTimings: false, ineffectiveDynamicImport: false }

export default defineConfig({
  // All components have a `setup`.
  plugins: [vue({ features: { optionsAPI: false } }), fileLists, versionAlone, launchIcon, loadTogether],
  // PDFs are written with one kind of font: the readers of all others stay away.
  resolve: { alias: [{ find: /^fontkit$/, replacement: 'fontkit/core' }] },
  worker: { format: 'es', rolldownOptions: { checks } },
  server: {
    watch: { ignored: ['**/.cache/**', '**/.data/**'] },
    // The data folder lies beside the sources: whoever reached the app could else fetch all that families have written.
    fs: { allow: ['index.html', 'package.json', 'app', 'protocol', 'public', 'tests', 'node_modules'] },
  },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  build: {
    assetsDir: 'code',
    chunkImportMap: true,
    reportCompressedSize: false,
    // All emojis with their names are one file, for whoever picks one.
    chunkSizeWarningLimit: 600,
    rolldownOptions: {
      checks,
      // Hundreds of files import these, by names that stay: a change there would else rename them all.
      experimental: { chunkImportMap: { include: ['first', 'start', 'home', 'later', 'shared', 'common'] } },
      input: { app: 'index.html', 'service-worker': 'app/service-worker.ts' },
      output: {
        entryFileNames: ({ name }) => (name === 'service-worker' ? '[name].js' : 'code/[name]-[hash].js'),
        codeSplitting: {
          // A few files that arrive together, in place of hundreds: each costs a slow phone some milliseconds, while
          // somebody writes. What several groups need lies in the first of them, so they stand in the order of their use.
          groups: [
            { name: 'first', test: /database-thread|preload-helper/ },
            { name: 'start', test: /app\/shell\/main\.ts/ },
            { name: 'home', test: /home\/(home-page|HomePage|big-event-page|BigEventView)/ },
            { name: 'collections', test: /data\/collections/ },
            { name: 'entrance', test: /login\/(routes|video-introduction|VideoIntroduction)/ },
            { name: 'later', test: /begin-later|publish\/additions|LiveBackgroundView|BackTodayButton|HomeCalendar/ },
            // What most pages share, and what many do: one that is opened at once needn't wait for the others' code.
            { name: 'shared', minShareCount: 20 },
            { name: 'common', minShareCount: 8 },
            { name: 'forms', test: /forms\/FormView/ },
            { name: 'tabs', test: /post-home-page|PostHomeView|home\/notes-page|DuskLeafNotesView|profile-page|ProfileScreen/ },
            { name: 'topics', test: /diary\/DiaryView|(gallery|bookkeeping|tag-statistics|countdown|item-stories|life)\/index/ },
          ],
        },
      },
    },
  },
})
