/**
 * Settled once this thread can calculate times: every thread's entry awaits it before the first one.
 * A top-level await would do the same, but a worker loses the messages that arrive during one.
 */
export const temporalReady: Promise<unknown> =
  'Temporal' in globalThis ? Promise.resolve() : import('temporal-polyfill/global')
