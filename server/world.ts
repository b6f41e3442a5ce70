import { setImmediate, setTimeout as wait } from 'node:timers/promises'

/** Time, chance and the log: tests and the sync simulation bring their own. */
export interface World {
  /** Milliseconds since the epoch. */
  now(): number
  /** Milliseconds from some moment on, which no change of the clock touches: for how long something takes. */
  steady(): number
  after(milliseconds: number, run: () => void): () => void
  /** Serves others for so many milliseconds, or what has come meanwhile. */
  pause(milliseconds: number): Promise<void>
  /** A number in 0 ≤ x < 1 that nobody can guess. */
  random(): number
  log(line: string): void
}

export const realWorld: World = {
  now: () => Date.now(),
  steady: () => performance.now(),
  after(milliseconds, run) {
    const timer = setTimeout(run, milliseconds).unref()
    return () => clearTimeout(timer)
  },
  pause: (milliseconds) => (milliseconds < 1 ? setImmediate() : wait(milliseconds)),
  random: () => crypto.getRandomValues(new Uint32Array(1))[0]! / 2 ** 32,
  log: (line) => console.log(line),
}

export const randomBelow = (world: World, limit: number) => Math.floor(world.random() * limit)

/** Fits the ids that phones make: positive, at most 46 bits. */
export const newUuid = (world: World) =>
  1 + randomBelow(world, 2 ** 23) * 2 ** 23 + randomBelow(world, 2 ** 23)

export const newSecret = (world: World) =>
  Array.from({ length: 8 }, () =>
    randomBelow(world, 2 ** 32)
      .toString(16)
      .padStart(8, '0'),
  ).join('')

export const sleep = (world: World, milliseconds: number) =>
  new Promise<void>((done) => void world.after(milliseconds, done))
