import { shallowReactive, type Component } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'

interface OverlayOptions {
  props?: Record<string, unknown>
  /** Hides everything, notices too. */
  isCover?: boolean
  /** Nothing below it can be touched or focused. */
  isModal?: boolean
  /** Ends it as its user would, when the pages that it belongs to are left. */
  close?: () => void
}

export interface Overlay extends OverlayOptions {
  id: symbol
  view: Component
  /** Kept with its state, but neither painted nor touchable. */
  hidden: boolean
}

/** What lies above all pages and survives their changes. */
export const overlays = shallowReactive<Overlay[]>([])

export function insertOverlay(view: Component, options: OverlayOptions = {}) {
  const overlay = shallowReactive<Overlay>({ id: Symbol(), view, hidden: false, ...options })
  overlays.push(overlay)
  const remove: Cancel = () => {
    const index = overlays.indexOf(overlay)
    if (index >= 0) overlays.splice(index, 1)
  }
  return { overlay, remove }
}

/** What nobody can close from outside, such as the lock, stays. */
export function closeOverlays() {
  for (const { close } of [...overlays].reverse()) close?.()
}

export const isPageBlocked = () => overlays.some(({ isModal, hidden }) => isModal && !hidden)

/** What lies under a cover can't be reached in any way, either. */
export const isUnderCover = (overlay: Overlay) =>
  !overlay.isCover && overlays.some(({ isCover, hidden }) => isCover && !hidden)
