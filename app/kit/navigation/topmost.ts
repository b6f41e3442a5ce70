import { computed, onBeforeUnmount, shallowReactive } from 'vue'
import type { BaseController } from '../controller.ts'

/** Of all open pages that take records, the topmost last. */
const takers = shallowReactive<BaseController[]>([])

/**
 * Whether no page above takes records of the same calendar. What was begun on one of them goes on on the other, and must
 * not be sent from both.
 */
export function useTopmost(controller: BaseController) {
  takers.push(controller)
  onBeforeUnmount(() => takers.splice(takers.indexOf(controller), 1))
  return computed(() => takers.findLast(({ current }) => current === controller.current) === controller)
}
