import { eventBus } from '#app/base/events.ts'
import { now } from '#app/base/time.ts'
import { dbSchedules, NotificationChannels, type DbSchedule } from '#app/data/events/schedule/db-schedule.ts'
import { storePlan } from '#app/data/events/schedule/store-plan.ts'
import { notices } from '#app/link/notices.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { notifications } from '#app/platform/notifications.ts'
import { permissions } from '#app/platform/permissions.ts'
import { JpushService } from '../push/jpush-service.ts'
import { mayRing, userSettings } from '../settings/user-settings.ts'

const channelNames: Record<NotificationChannels, string> = {
  task: '代办事项',
  countdownDay: '倒计时',
  birthday: '生日',
  memorialDay: '纪念日',
}

export function createChannels() {
  for (const [id, name] of Object.entries(channelNames)) notifications.createChannel({ id, name })
}

/**
 * Makes what the phone holds the same as what is stored, whatever became of earlier attempts. Rows of notifications
 * that were wiped from the screen go.
 */
export async function schedulePlan() {
  const rows = await dbSchedules.where().find()
  const [pending, shown] = await Promise.all([notifications.pending(), notifications.shown()])
  const ids = [...pending, ...shown].map(({ id }) => id)
  const known = new Set(rows.map(({ localId }) => localId))
  await notifications.cancel(...ids.filter((id) => !known.has(id)))
  const held = new Map(pending.map((notification) => [notification.id, notification]))
  const isToCome = ({ isRepeat, reminder }: DbSchedule) => isRepeat || reminder > now()
  const wiped = rows.filter((row) => !isToCome(row) && !ids.includes(row.localId))
  await dbSchedules.remove(wiped.map(({ localId }) => localId))
  const isHeld = ({ localId, title, reminder, isRepeat }: DbSchedule) => {
    const alarm = held.get(localId)
    return alarm?.title === title && alarm.isDaily === isRepeat && (isRepeat || alarm.at === reminder)
  }
  await notifications.schedule(...rows.filter((row) => isToCome(row) && !isHeld(row)).map(toNotification))
}

const toNotification = ({ localId: id, title, reminder: at, channel, isRepeat: isDaily }: DbSchedule) =>
  ({ id, title, body: '', channel, at, isDaily })

/** Nothing rings any more. */
export async function clearAllNotification() {
  await notifications.cancelAll()
  await storePlan([])
}

/** Whether the phone rings was decided anew. */
export class EventRinging {}

export async function isAllowed() {
  await permissions.status('notifications')
  return mayRing()
}

export function silencePhone() {
  userSettings.isApplicationNotification = false
  eventBus.fire(new EventRinging())
}

/** Answers whether the phone may ring now. Whoever has said no is asked again only for a reminder of his own. */
export async function requestPermissionDialog({ isForOwn = false } = {}) {
  if (await isAllowed()) return true
  const { instance: session } = UserSession
  if (session.notificationPermission === false && !isForOwn) return false
  const isWanted = await notices().confirm('通知提醒', '请开启通知权限以接收提醒。', { confirm: '确定', cancel: '取消' })
  await session.setNotificationPermission(isWanted)
  return isWanted && askPhone()
}

/** The user wants to hear it. Where the phone no longer asks him, its settings open. */
export async function askPhone() {
  userSettings.isApplicationNotification = true
  if ((await JpushService.instance.requestPermission()) === 'permanentlyDenied') await permissions.openSettings()
  eventBus.fire(new EventRinging())
  return isAllowed()
}
