/*
 * Fetches a picture and offers it to other apps as a file. A download that fails tells the user
 * itself and answers undefined, so `shareApp` stops there without a second message; its own catch
 * is for what fails around the sharing.
 */
import { staticFile } from '#app/base/environment.ts'
import { debugLog } from '#app/base/log.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { share } from '#app/kit/feedback/share.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { detour } from '#app/services/photos/detour.ts'

/** Friends scan a picture, and get the app. */
export async function shareApp() {
  try {
    await atWork(async () => {
      const picture = await downloadImage()
      if (picture) await detour(() => share([picture]))
    })
  } catch (error) {
    debugLog('The app was not shared', { error, tag: 'me' })
    snackbar('错误', '分享失败，请稍后再试')
  }
}

async function downloadImage() {
  try {
    const reply = await fetch(staticFile('duskleaf/yeye_qr.png'))
    // `fetch` doesn't reject on a 404, so the status is checked by hand.
    if (reply.status !== 200) return void snackbar('错误', '图片下载失败')
    const picture = await reply.blob()
    return new File([picture], '叶叶手记.png', { type: picture.type })
  } catch (error) {
    debugLog('The picture to share did not come', { error, tag: 'me' })
    return void snackbar('错误', '下载失败: 请检查网络后再试一次')
  }
}
