/**
 * Puts plain text on the system clipboard; a browser's refusal rejects the promise.
 */
export const clipboard = {
  write: (text: string) => navigator.clipboard.writeText(text),
}
