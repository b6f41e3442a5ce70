/*
 * Opens the store in the database thread and deals with other windows that hold it. If another
 * window has it, a notice offers to take over; if it is taken from this one later, this one gives
 * up its connection and offers to come back. News about the state of the file waits for the first
 * page.
 */
import { confirm } from '#app/kit/dialog/dialog.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { openStore } from '#app/store/open.ts'
import type { FileNews } from '#app/store/serve.ts'
import { databaseThread } from './database-thread.ts'
import { showLaunchNotice } from './launch-notice.ts'

const comingBack = 'comingBack'

/** `afterwards` runs its work when the first page is there. */
export async function openDatabase(afterwards: (run: () => void) => void) {
  const firstPage = new Promise<void>(afterwards)
  // Read before the store opens, and only once, because reading also removes the mark.
  const isChosen = isComingBack()
  let hideNotice = () => {}
  await openStore(databaseThread, {
    onElsewhere(takeOver) {
      if (isChosen) takeOver()
      else hideNotice = showLaunchNotice('叶叶手记已在另一个窗口打开。', { label: '在这里继续', run: takeOver })
    },
    async onNews(news) {
      // This can't wait for the first page: the database already belongs to the other window.
      if (news === 'taken') return giveUp()
      await firstPage
      // `rescued` answers nothing, so it never reloads; the other two reload only if the user
      // agrees.
      const isReopened = await tell[news]()
      if (isReopened) location.reload()
    },
  })
  // The other window may have been closed meanwhile.
  hideNotice()
}

function giveUp() {
  WebSocketController.businessInstance.close()
  showLaunchNotice('叶叶手记已在另一个窗口打开。', { label: '回到这里', run: comeBack })
}

function comeBack() {
  // Session storage outlives the reload but belongs to this tab alone.
  sessionStorage.setItem(comingBack, '1')
  location.reload()
}

/** Who has just chosen this window isn't asked again by its new page. */
function isComingBack() {
  const mark = sessionStorage.getItem(comingBack)
  sessionStorage.removeItem(comingBack)
  return mark !== null
}

const offerReopening = (title: string, content: string) =>
  confirm(title, content, { confirm: '重新打开', cancel: '等一下' })

const tell: Record<Exclude<FileNews, 'taken'>, () => Promise<boolean | void>> = {
  async rescued() {
    await confirm('记录已修复', '手机上的数据有一处损坏。能读的记录都保住了，其余的会从服务器取回。', { confirm: '知道了', cancel: '' })
  },
  damaged: () => offerReopening('有一部分记录读不出来', '重新打开应用，就会修复。其他记录都还在。'),
  cleared: () =>
    offerReopening('浏览器里的数据被清除了', '现在写的内容存不下来。请先复制还要用的文字，再重新打开应用。'),
}
