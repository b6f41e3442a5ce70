/*
 * Pairs the titles of a developer page's rows with the functions they run. Building the list runs
 * none of them; that happens when a row's act is called. The page that is passed in is used by the
 * event editor's row alone, while the others work on what the app shares, such as the session, the
 * preferences, the notifications and the navigation.
 */
import { debugLog } from '#app/base/log.ts'
import { add, now } from '#app/base/time.ts'
import { tags } from '#app/data/tag/db-tags.ts'
import { openEventEditor } from '#app/features/tasks/index.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { replaceAll, toNamed } from '#app/kit/navigation/routes.ts'
import { isDarkMode, type ThemeMode } from '#app/kit/theme/theme.ts'
import { boostrap } from '#app/link/http/boostrap.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { sendToUploadIsolateMessage, UploadIsolateMessage } from '#app/link/sync/upload-isolate-message.ts'
import { notifications } from '#app/platform/notifications.ts'
import { preferences } from '#app/platform/preferences.ts'
import { downloadApps } from '#app/services/apps/download.ts'
import { checkDefaultData } from '#app/services/calendars/default-data.ts'
import { clearAllNotification } from '#app/services/reminders/notification-helper.ts'

/**
 * Two rows use this: they stay in the list and have no effect.
 */
const nothing = () => {}

/**
 * Three rows share this and differ in their titles alone.
 */
const syncAll = () => sendToUploadIsolateMessage(new UploadIsolateMessage('syncAllTables'))

/** Rings once, in a minute. */
const createNotification = () =>
  notifications.schedule({ id: 1, channel: 'task', title: 'Hello', body: 'This is a notification!', at: add(now(), { minutes: 1 }) })

/**
 * The key contains the app version, so each version has a flag of its own. Both steps are awaited:
 * if one of them fails, the introduction isn't opened.
 */
async function openIntroduction() {
  await preferences.set(`display_intro_${UserSession.instance.appVersion}`, true)
  await UserSession.instance.logout({ isGoLoginPage: false })
  replaceAll('/initroduction')
}

function printTags() {
  for (const tag of tags.all) if (!tag.isDelete && tag.hasType('photoYearTag')) debugLog(JSON.stringify(tag))
}

/**
 * The message comes after the clearing is done; if that fails, none is shown.
 */
async function clearPreferences() {
  await preferences.clear()
  snackbar('提示', '清空sharedpreference成功')
}

/**
 * Takes the mode first and returns the action, so that building the list changes no theme. The log
 * line comes before the change and tells the state until then.
 */
const showTheme = (mode: ThemeMode) => () => {
  debugLog(`dark mode: ${isDarkMode()}`)
  UserSession.instance.themeMode = mode
}

/** What each row of the page does. */
export const actionsOf = (page: BaseController): [title: string, act: () => unknown][] => [
  ['create notification', createNotification],
  ['打开引导', openIntroduction],
  ['socket 连接', nothing],
  ['视频欢迎界面', () => replaceAll('/video-introduction')],
  ['待办事项', () => toNamed('/home/menstruation/calendar-task')],
  ['所有激活的通知', notifications.pending],
  ['bootstrap request', boostrap],
  ['清空所有通知', clearAllNotification],
  ['打印所tag', printTags],
  ['发新帖', () => toNamed('/home/dashboard/post/new-post')],
  ['论坛首页', () => toNamed('/home/dashboard')],
  ['待办', () => toNamed('/home/menstruation/calendar-task')],
  ['创建默认数据', checkDefaultData],
  ['重试同步出错数据', syncAll],
  ['test uuid', nothing],
  ['重新获取模块设置', downloadApps],
  ['all db sync', syncAll],
  ['上传文件', syncAll],
  ['清空sharedpreference', clearPreferences],
  ['添加日志', () => openEventEditor(page)],
  ['清空皮肤 light', showTheme('light')],
  ['清空皮肤 dark', showTheme('dark')],
  ['chat gpt', () => toNamed('/home/chat-prompt/chat')],
  ['chat gpt prompt', () => toNamed('/home/chat-prompt')],
]
