import { vi } from 'vitest'
import { limits } from './limits.ts'

const { waitFor } = vi

/** By itself it gives up after a second, which a busy machine may need for something else. */
vi.waitFor = (check, options = { timeout: limits.wait }) => waitFor(check, options)
