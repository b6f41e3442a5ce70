import type { Component } from 'vue'
import { showOverlayDialog, type OverlayDialogOptions } from './dialog.ts'
import CoachMark from './CoachMark.vue'

export interface CoachMarkStep {
  /** Left out while it isn't on the screen. */
  target: () => HTMLElement | undefined
  isRound?: boolean
  /** What there is to say about it. */
  view: Component
}

/** Lights up one thing after another on the page below, and answers when the user has seen all. */
export const showCoachMark = (steps: readonly CoachMarkStep[], options: Pick<OverlayDialogOptions, 'createController'> = {}) =>
  showOverlayDialog(CoachMark, { ...options, props: { steps }, isFill: true, isMask: false })
