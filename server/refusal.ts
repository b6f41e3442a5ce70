/** The request can't be granted; the user reads the text. Any other error is a fault of the server. */
export class Refusal extends Error {
  override name = 'Refusal'
}

export function refuseUnless(condition: unknown, text: string): asserts condition {
  if (!condition) throw new Refusal(text)
}

/** What the user reads when `what` fails; the log gets the rest. */
export function explain(error: unknown, what: string, { log }: { log(line: string): void }) {
  if (error instanceof Refusal) return error.message
  log(`${what} failed: ${(error as Error).stack}`)
  return '服务器出错了，请稍后再试'
}
