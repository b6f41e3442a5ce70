import type { Core } from './core.ts'
import type { Keys } from './keys.ts'
import type { Controls } from './testing/controls.ts'

/** The core with what it needs on a network. */
export interface Site {
  core: Core
  keys: Keys
  /** Only tests bring them. */
  controls?: Controls
}
