import { temporalReady } from '#app/base/temporal.ts'

/** What must stand before the first page. Each step waits for the one before it; a failure stops the start. */
export const steps: (() => unknown)[] = [
  () => temporalReady,
]
