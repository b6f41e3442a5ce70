import type { Server } from '../server.ts'
import { fromEpoch } from '../time.ts'

/** What phones get in place of a post or a comment that was deleted: they forget it. */
export const gone = ({ world }: Server, id: number) => ({ id, Deleted: fromEpoch(world.now()) })
