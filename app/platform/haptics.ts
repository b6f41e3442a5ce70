export const haptics = {
  /** The user's own choice, as soon as it is known. */
  isWanted: () => true,

  /** A light tick under the finger. */
  light: () => vibrate(10),
  medium: () => vibrate(20),
}

function vibrate(milliseconds: number) {
  if (haptics.isWanted()) globalThis.navigator?.vibrate?.(milliseconds)
}
