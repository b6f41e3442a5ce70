/*
 * Carries a text from the worker to the page and shows it there in a snackbar. toJson and read
 * take the text across, and run shows it; the page must have loaded this module too, since
 * registerType makes the type known by name.
 */
import { toText, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { runOnMain } from '#app/base/thread.ts'
import { registerType } from '#app/base/types.ts'
import { notices } from '../notices.ts'

/** Tells the user of rows that were set aside. */
class SyncFault extends BaseThreadStaticMethod {
  static override readonly typeName = 'SyncFault'
  text: string

  constructor(text = '') {
    super()
    this.text = text
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), text: this.text }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.text = toText(json.text) ?? ''
  }

  override async run() {
    notices().snackbar('数据同步', this.text, { duration: 10_000 })
  }
}
registerType(SyncFault)

export const tellRefused = (count: number, reason: string) =>
  runOnMain(new SyncFault(`有${count}条内容没有同步到服务器：${reason}`))

export const tellUnreadable = (count: number) =>
  runOnMain(new SyncFault(`有${count}条内容暂时无法读取，更新应用后会自动补上`))
