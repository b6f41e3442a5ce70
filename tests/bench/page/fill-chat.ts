import { generateUniqueId2 } from '#app/base/ids.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { add, now } from '#app/base/time.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { DbChatLogs } from '#app/data/chat/db-chat-logs.ts'
import { openDatabase } from '#app/shell/open-database.ts'
import { saveAll } from '#app/store/row.ts'

const portion = 500
const said = ['宝宝今天会自己穿鞋了', '昨晚又醒了三次，\n有点累。', '**睡前**可以试试：\n\n- 关灯讲故事\n- 轻轻拍一拍\n\n慢慢来，你已经做得很好了。']

/** Writes a long talk of the logged-in user, as it came from the server. */
export async function fillChat(count: number) {
  await temporalReady
  await openDatabase(() => {})
  const { uuid: calendarUuid, userId: ownerId } = (await dbAppsCalendars.where().first())!
  const newMessage = (index: number) =>
    DbChatLogs.of({
      calendarUuid,
      ownerId,
      uuid: generateUniqueId2(),
      // The answer that is measured comes from the server, under one of its next numbers.
      remoteId: 1_000_000 + index,
      isSync: true,
      role: index % 2 ? 'user' : 'assistant',
      context: `${count - index} ${said[index % said.length]}`,
      createdAt: add(now(), { minutes: -index }),
      updatedAt: add(now(), { minutes: -index }),
    })
  for (let first = 0; first < count; first += portion) {
    const length = Math.min(portion, count - first)
    await saveAll(Array.from({ length }, (_, index) => newMessage(first + index)), { isSync: false, silent: true })
  }
}
