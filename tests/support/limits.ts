/** Milliseconds. They end what hangs: a test that passes never waits for them, however slow its machine. */
export const limits = { test: 900_000, wait: 150_000 }
