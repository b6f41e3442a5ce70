/*
 * Carries a URL through JSON as a task and, when run, imports the data package from it. The URL
 * set at creation is written by toJson and restored by read before run uses it.
 */
import { toText, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { registerType } from '#app/base/types.ts'
import { checkDuplicateTags } from '#app/data/tag/add-tag.ts'

/** Downloads and stores all of the user's data; it fails unless everything has arrived whole. */
export class UpgradeIsarDatabase extends BaseThreadStaticMethod {
  static override readonly typeName = 'UpgradeIsarDatabase'
  override isInitDatabase = true
  url = ''

  static of(url: string) {
    return Object.assign(new UpgradeIsarDatabase(), { url })
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), url: this.url }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.url = toText(json.url) ?? ''
  }

  override async run() {
    // Awaited first, so a failure here ends the task before any import begins.
    await checkDuplicateTags()
    const { importPackage } = await import('./data-package.ts')
    await importPackage(this.url)
    return true
  }
}
// Registration happens as the module loads, so it must be imported before the type is looked up.
registerType(UpgradeIsarDatabase)
