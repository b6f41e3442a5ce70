import type { JSHandle, Page } from 'playwright-core'
import { openPhone, type PhoneOptions } from './phone.ts'

type Remote<Module> = {
  [Name in keyof Module]: Module[Name] extends (...given: infer Given) => infer Result
    ? (...given: Given) => Promise<Awaited<Result>>
    : never
}

/** An empty page, behind which all sources lie. */
export const sources = { port: Number(process.env.SOURCES_PORT) }

/** `loadModule<typeof import('./files.ts')>(phone.page, '/app/platform/files.ts')` runs it in the page. */
export const loadModule = async <Module>(page: Page, path: string) =>
  (await page.evaluateHandle(`import('${path}')`)) as JSHandle<Module>

/** A phone with nothing but a module, whose functions are called from here. */
export async function openModule<Module>(path: string, options?: PhoneOptions) {
  const phone = await openPhone(sources, options)
  const call = async (name: string, given: unknown[]) => {
    const module = await loadModule<Record<string, (...given: unknown[]) => unknown>>(phone.page, path)
    return module.evaluate((module, { name, given }) => module[name]!(...given), { name, given })
  }
  const module = new Proxy({}, { get: (_, name: string) => (...given: unknown[]) => call(name, given) })
  return { phone, module: module as Remote<Module> }
}
