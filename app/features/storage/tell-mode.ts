/*
 * Tells the user about the present mode of one calendar and, if it syncs again, offers to move the
 * entries that stayed on this phone. The move runs through a `StorageController` made for that
 * calendar alone.
 */
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { countPrivateEntries } from '#app/data/record/private-entries.ts'
import { staysHere } from '#app/data/record/storage-mode.ts'
import { make } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { knowMode } from './known-modes.ts'
import { nameOf } from './modes.ts'
import { StorageController } from './storage-controller.ts'

/** Back in the cloud, what was written meanwhile is offered. */
export async function tellMode(member: DbCalendarUserIndex) {
  const { calendar } = member
  const mode = calendar.getStorageModel()
  // Stored before the dialog opens, so `findNewMode` no longer finds this calendar and the loop in
  // `start-later.ts` can end.
  await knowMode(calendar)
  const title = `“${member.getRoleName()}”现在使用${nameOf(mode)}模式`
  if (staysHere(mode)) return inform(title, '你在这里新写的内容只保存在这部手机上，其他成员和你的其他设备都看不到。')
  const count = await countPrivateEntries(calendar.uuid)
  if (!count) return inform(title, '你在这里新写的内容又会自动同步。')
  const content = `这部手机上约有${count}条记录还没有同步，其他成员看不到。`
  if (await confirm(title, content, { confirm: '同步', cancel: '以后再说' })) await moveToCloud(member)
}

async function moveToCloud(current: DbCalendarUserIndex) {
  // The member is passed as `current`, so that the move concerns his calendar, whichever page is
  // open.
  const storage = make(StorageController, { arguments: { current } })
  await storage.moveToCloud()
  storage.close()
}

const inform = (title: string, content: string) => confirm(title, content, { confirm: '知道了', cancel: '' })
