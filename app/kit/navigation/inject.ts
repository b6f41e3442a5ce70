import { inject, onBeforeUnmount, onMounted, provide, watch, type InjectionKey, type ShallowRef } from 'vue'
import type { BaseController, ControllerType } from '../controller.ts'
import type { Entry, Guard } from './entry.ts'
import { noteFocus } from './focus.ts'

const key: InjectionKey<Entry> = Symbol('entry')

export const provideEntry = (entry: Entry) => provide(key, entry)

/** Nothing for what lies above all pages. */
export const useEntryOrNull = () => inject(key, undefined)

/** The handle of the page, sheet or dialog that this view is part of. */
export function useEntry(): Entry {
  const entry = useEntryOrNull()
  if (!entry) throw new Error('Only views inside a page have a handle')
  return entry
}

/** The page's own controller of the type, or the one of the page it was opened from. */
export function useController<C extends BaseController>(type: ControllerType<C, never>): C {
  const controller = useEntry().scope.findOrNull(type)
  if (!controller) throw new Error('No open page has this controller')
  return controller
}

/** Asked before the page closes by the back button or a swipe; false keeps it. */
export function useCloseGuard(guard: Guard) {
  onBeforeUnmount(useEntry().guard(guard))
}

const isTextField = (element: Element) => element.matches('input, textarea, [contenteditable]')

/** Brings the keyboard to what opens, and back to where it was; a text field would raise the keypad again. */
export function useFocus(element: Readonly<ShallowRef<HTMLElement | null>>, before = noteFocus()) {
  onMounted(() => {
    if (!element.value?.contains(document.activeElement)) element.value?.focus({ preventScroll: true })
  })
  function giveBack(closing: HTMLElement) {
    const { element, hasRing } = before
    if (!(element instanceof HTMLElement) || isTextField(element)) return
    queueMicrotask(() => isTaken(closing) || focusAgain(element, hasRing))
  }
  // What closes still moves out for a while.
  watch(element, (isThere, closing) => isThere || giveBack(closing!), { flush: 'sync' })
  onBeforeUnmount(() => element.value && giveBack(element.value))
}

/** The choice in a menu may have opened a field, which has the keyboard by now. */
const isTaken = (closing: HTMLElement) => document.activeElement !== document.body && !closing.contains(document.activeElement)

/** After typing, browsers would draw a ring also around what was touched. */
function focusAgain(element: HTMLElement, hasRing = true) {
  element.toggleAttribute('data-touched', !hasRing)
  element.addEventListener('blur', () => element.removeAttribute('data-touched'), { once: true })
  element.focus({ preventScroll: true })
}
