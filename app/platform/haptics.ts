export const haptics = {
  /** A light tick under the finger. */
  light() {
    globalThis.navigator?.vibrate?.(10)
  },

  medium() {
    globalThis.navigator?.vibrate?.(20)
  },
}
