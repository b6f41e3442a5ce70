import { installBrowser } from './installed-browser.ts'
import { serveSources } from './sources.ts'

/** What all processes of a test run share. */
export default async function prepare() {
  installBrowser()
  const sources = await serveSources()
  process.env.SOURCES_PORT = String(sources.port)
  return sources.close
}
