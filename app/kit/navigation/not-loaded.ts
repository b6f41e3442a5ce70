import { debugLog } from '#app/base/log.ts'
import { areAppFilesGone } from '#app/platform/app-files.ts'
import { confirm } from '../dialog/dialog.ts'
import { snackbar } from '../feedback/snackbar.ts'

/** What isn't stored yet outlives the app: it may be opened again at once. */
export async function tellNotLoaded(error: unknown): Promise<undefined> {
  debugLog('A page could not be loaded', { error, tag: 'page' })
  if (!(await areAppFilesGone())) return void snackbar('提示', '页面没有打开，请检查网络后再试一次')
  const content = '重新打开后就能用这一页。写到一半的内容都还在。'
  if (await confirm('叶叶手记有了新版本', content, { confirm: '重新打开', cancel: '等一下' })) location.reload()
}
