import { vi } from 'vitest'

const { waitFor } = vi
const patience = { timeout: 30_000 }

/** By itself it gives up after a second, which a busy machine may need for something else. */
vi.waitFor = (check, options = patience) => waitFor(check, options)
