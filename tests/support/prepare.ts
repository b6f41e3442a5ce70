import { buildApp } from '#server/build.ts'
import { installBrowser } from './installed-browser.ts'
import { serveSources } from './sources.ts'

/** What all processes of a test run share: a built app, and the sources for those that test single modules. */
export default async function prepare() {
  installBrowser()
  const sources = await serveSources()
  process.env.SOURCES_PORT = String(sources.port)
  process.env.APP_DIR ??= await buildApp()
  return sources.close
}
