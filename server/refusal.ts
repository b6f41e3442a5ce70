/** The request can't be granted; the user reads the text. Any other error is a fault of the server. */
export class Refusal extends Error {
  override name = 'Refusal'
}

export function refuseUnless(condition: unknown, text: string): asserts condition {
  if (!condition) throw new Refusal(text)
}

/** Reads what somebody sent: if it can't be read, that is no fault of the server, and no line in its log. */
export function reading<T>(read: () => T): T {
  try {
    return read()
  } catch {
    throw new Refusal('无法识别的请求')
  }
}

/** What the user reads when `what` fails; the log gets the rest. */
export function explain(error: unknown, what: string, { log }: { log(line: string): void }) {
  if (error instanceof Refusal) return error.message
  log(`${what} failed: ${traceOf(error)}`)
  return '服务器出错了，请稍后再试'
}

/** What the log gets of an error: not its message, which may quote somebody's diary. */
export function traceOf(error: unknown) {
  const { name, code, errstr, stack } = Object(error)
  const places = String(stack).match(/^ {4}at .+:\d+\)?$/gm) ?? []
  return [[name, code, errstr].filter(Boolean).join(' '), ...places].join('\n')
}
