import { buildApp } from '#server/build.ts'
import { installBrowser } from './installed-browser.ts'

export default async function prepare() {
  installBrowser()
  process.env.APP_DIR ??= await buildApp()
}
