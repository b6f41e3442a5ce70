/*
 * Builds the page folder into a fresh temporary directory and serves the result until `close` is
 * called.
 */
import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, preview, type InlineConfig } from 'vite'

/** Builds and serves a page that holds nothing but the store. */
export async function servePage() {
  const outDir = await mkdtemp(join(tmpdir(), 'store-page-'))
  const config: InlineConfig = {
    configFile: false,
    root: join(import.meta.dirname, 'page'),
    logLevel: 'error',
    worker: { format: 'es' },
    build: { outDir, emptyOutDir: true, target: 'esnext' },
    preview: { port: 0, strictPort: false },
  }
  await build(config)
  const server = await preview(config)
  // The address is asked of the running server, since port 0 leaves the choice of a free port to
  // the system.
  return { address: server.resolvedUrls!.local[0]!, close: () => server.close() }
}
