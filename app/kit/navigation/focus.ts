/** The element that has the focus, and whether a ring shows it. */
export function noteFocus() {
  const element = 'document' in globalThis ? document.activeElement : null
  return { element, hasRing: element?.matches(':focus-visible') }
}
