import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { clamp } from '#app/base/numbers.ts'
import { add, fromEpoch, toEpoch, today, type WallTime } from '#app/base/time.ts'
import { openKeyValues } from './key-values.ts'
import { PhoneState } from './phone-state.ts'

export interface Channel {
  id: string
  name: string
}

interface LocalNotification {
  id: number
  channel: string
  title: string
  body: string
  at: WallTime
  /** Comes again every day at the same time until it is cancelled. */
  isDaily?: boolean
}

const second = 1000
const day = 86_400_000
const largestId = 2 ** 31 - 1
const stored = openKeyValues('notifications')
const tapped = new Set<(id: number) => void>()
/** The tap that started the app waits for the first who hears of taps. */
let launchedBy = takeLaunch()
let cancelTimer: Cancel | undefined

/** Its notifications outlive the page: it hears of a tap and opens the app again. */
let registration: ServiceWorkerRegistration | undefined
const worker = globalThis.navigator?.serviceWorker
void worker?.ready.then((ready) => (registration = ready))

/** What outlives the app. */
interface Held {
  pending: LocalNotification[]
  /** Those on the screen. */
  shown: LocalNotification[]
}

/** What the phone would hold. A browser can show notifications only while the app is open. */
const standIn = new PhoneState('notifications', {
  channels: [] as Channel[],
  pending: [],
  shown: [],
} as Held & { channels: Channel[] })

export const notifications = {
  standIn,

  /** Takes up what was scheduled before the app was closed, and shows what fell due meanwhile. */
  async open() {
    standIn.set(Object.fromEntries(await stored.entries()) as Partial<Held>)
    await showDue()
  },

  createChannel(channel: Channel) {
    const { channels } = standIn.value
    if (!channels.some(({ id }) => id === channel.id)) standIn.set({ channels: [...channels, channel] })
  },

  /** Each takes the place of the one with its id. Ids that the phone can't hold are refused. */
  async schedule(...coming: LocalNotification[]) {
    const refused = coming.find(({ id }) => Math.abs(id) > largestId)
    if (refused) throw new RangeError(`Notification ${refused.id}`)
    const others = without(standIn.value.pending, coming)
    await keep({ pending: [...others, ...coming.map((notification) => ({ ...notification, at: nextTime(notification) }))] })
  },

  /** Those that are to come and those on the screen. */
  async cancel(...ids: number[]) {
    const ended = ids.map((id) => ({ id }))
    for (const banner of (await registration?.getNotifications()) ?? []) if (ids.includes(Number(banner.tag))) banner.close()
    const { pending, shown } = standIn.value
    await keep({ pending: without(pending, ended), shown: without(shown, ended) })
  },

  async cancelAll() {
    await notifications.cancel(...[...standIn.value.pending, ...standIn.value.shown].map(({ id }) => id))
  },

  pending: async () => standIn.value.pending,
  shown: async () => standIn.value.shown,

  onTap(hear: (id: number) => void): Cancel {
    tapped.add(hear)
    if (launchedBy) hear(launchedBy)
    launchedBy = undefined
    return () => tapped.delete(hear)
  },
}

function without(list: LocalNotification[], others: readonly { id: number }[]) {
  const ids = new Set(others.map(({ id }) => id))
  return list.filter(({ id }) => !ids.has(id))
}

async function keep(held: Partial<Held>) {
  standIn.set(held)
  waitForNext()
  await Promise.all(Object.entries(held).map(([name, list]) => stored.set(name, list)))
}

/**
 * Browsers' timers don't reach further than some weeks, so this one looks again every day. In the hour that clocks show
 * twice in autumn the time may seem to have passed already: then it looks every second.
 */
function waitForNext() {
  cancelTimer?.()
  const next = standIn.value.pending.map(({ at }) => at).sort()[0]
  if (next) cancelTimer = clock.after(clamp(toEpoch(next) - clock.now(), second, day), showDue)
}

async function showDue() {
  const time = fromEpoch(clock.now())
  const { pending, shown } = standIn.value
  const due = pending.filter(({ at }) => at <= time)
  if (!due.length) return waitForNext()
  const coming = pending.filter(({ at, isDaily }) => at > time || isDaily)
  for (const notification of due) show(notification)
  await keep({
    pending: coming.map((notification) => ({ ...notification, at: nextTime(notification) })),
    shown: [...without(shown, due), ...due],
  })
}

/** A daily one whose time has passed comes next today or tomorrow. */
function nextTime({ at, isDaily }: LocalNotification) {
  const time = fromEpoch(clock.now())
  if (!isDaily || at > time) return at
  const next = today() + at.slice(10)
  return next > time ? next : add(next, { days: 1 })
}

function show({ id, title, body }: LocalNotification) {
  if (globalThis.Notification?.permission === 'granted') void registration?.showNotification(title, { body, tag: String(id) })
}

worker?.addEventListener('message', ({ data }) => {
  const id = Number((data as { tapped?: string }).tapped)
  if (id) for (const hear of [...tapped]) hear(id)
})

function takeLaunch() {
  const address = 'document' in globalThis ? new URL(location.href) : undefined
  const id = Number(address?.searchParams.get('tapped'))
  if (id) history.replaceState(history.state, '', address!.pathname)
  return id || undefined
}
