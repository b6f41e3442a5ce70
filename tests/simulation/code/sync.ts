/*
 * Gives the sync thread its clock, randomness, transports and disk before serveSync starts on the
 * scope.
 */
import '#app/link/files/open-file-sync.ts'
import '#app/data/collections.ts'
import { serveSync } from '#app/link/sync/serve-sync.ts'
import { enterWorld, type Surroundings } from './thread.ts'

export function startSync(surroundings: Surroundings, scope: Parameters<typeof serveSync>[0]) {
  enterWorld(surroundings)
  serveSync(scope)
}
