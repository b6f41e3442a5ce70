import { openShareSheet } from '#app/platform/share.ts'
import { showToast } from './snackbar.ts'

/** Hands files to another app. Where the phone has no share sheet, the user reads where he finds them. */
export async function share(files: File[], words: { title?: string; text?: string } = {}) {
  if ((await openShareSheet({ files, ...words })) === 'saved') showToast('已保存到“下载”文件夹')
}
