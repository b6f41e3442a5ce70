import { openStore } from '#app/store/open.ts'
import { showLaunchNotice } from './launch-notice.ts'

/** Before anything else: reading the file takes longest. */
const worker = new Worker(new URL('./database-worker.ts', import.meta.url), { type: 'module', name: 'database' })

export const openDatabase = () =>
  openStore(worker, {
    onElsewhere: (takeOver) =>
      showLaunchNotice('叶叶手记已在另一个窗口打开。', { label: '在这里继续', run: takeOver }),
    onTaken: () =>
      showLaunchNotice('叶叶手记已在另一个窗口打开。', { label: '回到这里', run: () => location.reload() }),
  })
