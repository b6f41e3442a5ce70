/** What moves the element when it is scrolled. */
export function scrollerOf(element: HTMLElement) {
  let parent = element.parentElement!
  while (parent.parentElement && !/auto|scroll/.test(getComputedStyle(parent).overflowY)) parent = parent.parentElement
  return parent
}
