import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { openStore } from '#app/store/open.ts'
import { databaseThread } from './database-thread.ts'
import { showLaunchNotice } from './launch-notice.ts'

export const openDatabase = () =>
  openStore(databaseThread, {
    onElsewhere: (takeOver) =>
      showLaunchNotice('叶叶手记已在另一个窗口打开。', { label: '在这里继续', run: takeOver }),
    onTaken() {
      WebSocketController.businessInstance.close()
      showLaunchNotice('叶叶手记已在另一个窗口打开。', { label: '回到这里', run: () => location.reload() })
    },
  })
