import { clock } from '#app/base/clock.ts'

const nextFrame = (run: () => void) => {
  if ('requestAnimationFrame' in globalThis) requestAnimationFrame(run)
  else clock.after(0, run)
}

/** Resolves when what has just been changed is on the screen. */
export const painted = () => new Promise<void>((done) => nextFrame(() => void clock.after(0, done)))
