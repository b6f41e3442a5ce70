interface LogDetails {
  error?: unknown
  stackTrack?: string
  tag?: string
  source?: string
}

let threadName = 'main'

export function setThreadName(name: string) {
  threadName = name
}

/** Writes one entry to the developer log; never pass a session id, a key or a password. */
export function debugLog(message: unknown, { error, stackTrack, tag, source }: LogDetails = {}) {
  const name = source ?? tag ?? 'Tindra'
  const colour = error === undefined ? getTerminalColor(name) : '\x1b[31m '
  const entry = `Tindra-${threadName}-${name} ${colour}${message ?? ''}\x1b[0m`
  if (error === undefined) console.debug(entry)
  else console.error(entry, error, stackTrack ?? '')
  return true
}

export const getTerminalColor = (tag: string) => `\x1b[38;5;${hashOf(tag) % 256}m `

function hashOf(text: string) {
  let hash = 0
  for (const char of text) hash = (hash * 31 + char.codePointAt(0)!) % 65521
  return hash
}
