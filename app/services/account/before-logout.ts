import { clock } from '#app/base/clock.ts'

/** Ends when others see what the user has done, and answers whether that is so. */
type Finish = () => Promise<boolean>

const finishers = new Set<Finish>()

/** For what only its user can tell the server: nobody does when he has logged out. */
export const finishBeforeLogout = (finish: Finish) => void finishers.add(finish)

/** A deletion can be taken back for four seconds before it goes. */
export const patience = 8000

export async function isAllTold() {
  const all = Promise.all([...finishers].map((finish) => finish()))
  const done = await Promise.race([all, clock.sleep(patience).then(() => [false])])
  return !done.includes(false)
}
