import { generateUniqueId2 } from '#app/base/ids.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { add, now } from '#app/base/time.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { openDatabase } from '#app/shell/open-database.ts'
import { saveAll } from '#app/store/row.ts'

const portion = 500
const lists = ['购物清单', '家里的事', '出门准备']

/**
 * Writes synced tasks into the logged-in user's calendar. Some lie in his day, and seven are due on each day from today on:
 * however many there are, each view fills a screen.
 */
export async function fillTasks(count: number) {
  await temporalReady
  await openDatabase(() => {})
  const { uuid: calendarUuid, remoteId: calendarId = 0 } = (await dbAppsCalendars.where().first())!
  const newTask = (index: number) =>
    DbCalendarEvent.of({
      calendarUuid,
      calendarId,
      uuid: generateUniqueId2(),
      remoteId: index + 1,
      isSync: true,
      updatedAt: add(now(), { minutes: -index }),
      eventType: ['task'],
      title: `${index + 1} 给外婆打电话，问问她的膝盖`,
      tags: [lists[index % lists.length]!],
      status: index % 2,
      myToDay: index % 3 === 0,
      deadTime: index % 2 ? add(now(), { days: Math.floor(index / 14) }) : undefined,
    })
  for (let first = 0; first < count; first += portion) {
    const length = Math.min(portion, count - first)
    await saveAll(Array.from({ length }, (_, index) => newTask(first + index)), { isSync: false, silent: true })
  }
}
