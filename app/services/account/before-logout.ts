import { clock } from '#app/base/clock.ts'

/** Ends when nobody sees any more what the user has deleted, and answers whether that is so. */
type Finish = () => Promise<boolean>

const finishers = new Set<Finish>()

/** For deletions that only their user can tell the server: nobody does when he has logged out. */
export const finishBeforeLogout = (finish: Finish) => void finishers.add(finish)

const patience = 5000

export async function areDeletionsDone() {
  const all = Promise.all([...finishers].map((finish) => finish()))
  const done = await Promise.race([all, clock.sleep(patience).then(() => [false])])
  return !done.includes(false)
}
