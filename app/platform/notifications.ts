import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { add, fromEpoch, toEpoch, today, type WallTime } from '#app/base/time.ts'
import { openKeyValues } from './key-values.ts'
import { PhoneState } from './phone-state.ts'

export interface Channel {
  id: string
  name: string
}

export interface LocalNotification {
  id: number
  channel: string
  title: string
  body: string
  at: WallTime
  /** Comes again every day at the same time until it is cancelled. */
  isDaily?: boolean
}

const day = 86_400_000
const largestId = 2 ** 31 - 1
const stored = openKeyValues('notifications')
const tapped = new Set<(id: number) => void>()
const onScreen = new Map<number, Notification>()
let cancelTimer: Cancel | undefined

/** What the phone would hold. A browser can show notifications only while the app is open. */
const standIn = new PhoneState('notifications', {
  channels: [] as Channel[],
  pending: [] as LocalNotification[],
  shown: [] as LocalNotification[],
  badge: 0,
})

export const notifications = {
  standIn,

  /** Takes up what was scheduled before the app was closed, and shows what fell due meanwhile. */
  async open() {
    standIn.set({ pending: ((await stored.get('pending')) as LocalNotification[] | undefined) ?? [] })
    await showDue()
  },

  createChannel(channel: Channel) {
    const { channels } = standIn.value
    if (!channels.some(({ id }) => id === channel.id)) standIn.set({ channels: [...channels, channel] })
  },

  /** Takes the place of the one with the same id. Ids that the phone can't hold are refused. */
  async schedule(notification: LocalNotification) {
    if (Math.abs(notification.id) > largestId) throw new RangeError(`Notification ${notification.id}`)
    const others = without(standIn.value.pending, notification.id)
    await keep([...others, { ...notification, at: nextTime(notification) }])
  },

  async cancel(id: number) {
    onScreen.get(id)?.close()
    onScreen.delete(id)
    standIn.set({ shown: without(standIn.value.shown, id) })
    await keep(without(standIn.value.pending, id))
  },

  async cancelAll() {
    for (const { id } of [...standIn.value.pending, ...standIn.value.shown]) await notifications.cancel(id)
  },

  pending: async () => standIn.value.pending,
  shown: async () => standIn.value.shown,

  onTap(hear: (id: number) => void): Cancel {
    tapped.add(hear)
    return () => tapped.delete(hear)
  },

  /** The number on the app's icon; 0 takes it away. */
  setBadge(badge: number) {
    standIn.set({ badge })
    return globalThis.navigator?.setAppBadge?.(badge)
  },
}

const without = (list: LocalNotification[], id: number) => list.filter((one) => one.id !== id)

async function keep(pending: LocalNotification[]) {
  standIn.set({ pending })
  waitForNext()
  await stored.set('pending', pending)
}

/** Browsers' timers don't reach further than some weeks, so this one looks again every day. */
function waitForNext() {
  cancelTimer?.()
  const wait = Math.min(...standIn.value.pending.map(({ at }) => toEpoch(at) - clock.now()))
  cancelTimer = wait === Infinity ? undefined : clock.after(Math.min(Math.max(wait, 0), day), showDue)
}

async function showDue() {
  const time = fromEpoch(clock.now())
  const due = standIn.value.pending.filter(({ at }) => at <= time)
  for (const notification of due) show(notification)
  const coming = standIn.value.pending.filter(({ at, isDaily }) => at > time || isDaily)
  await keep(coming.map((notification) => ({ ...notification, at: nextTime(notification) })))
}

/** A daily one whose time has passed comes next today or tomorrow. */
function nextTime({ at, isDaily }: LocalNotification) {
  const time = fromEpoch(clock.now())
  if (!isDaily || at > time) return at
  const next = today() + at.slice(10)
  return next > time ? next : add(next, { days: 1 })
}

function show(notification: LocalNotification) {
  const { id, title, body } = notification
  standIn.set({ shown: [...without(standIn.value.shown, id), notification] })
  if (globalThis.Notification?.permission !== 'granted') return
  const banner = new Notification(title, { body, tag: String(id) })
  banner.onclick = () => tap(id)
  onScreen.set(id, banner)
}

function tap(id: number) {
  focus()
  for (const hear of [...tapped]) hear(id)
}
