import { clipboard } from '#app/platform/clipboard.ts'
import { snackbar } from '../feedback/snackbar.ts'

/** Puts the text on the clipboard and says so. */
export async function copyText(text: string) {
  await clipboard.write(text)
  snackbar('', '复制成功', { duration: 1000, isBar: true })
}
