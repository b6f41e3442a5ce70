/*
 * Binds a menu's layer and its back-button listener to one controller, so the layer's own close,
 * the back button and the caller all take down both at once.
 */
import type { Component } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import { onBackPress } from '../navigation/back.ts'
import { insertOverlay } from '../overlay/layer.ts'
import OverlayMenu from './OverlayMenu.vue'

interface MenuOptions {
  props?: Record<string, unknown>
}

export class QNOverlayMenuController {
  private overlayEntry: Cancel[] = []

  show(...overlayEntry: Cancel[]) {
    this.overlayEntry = overlayEntry
  }

  dismiss() {
    // Emptied before anything is removed, so a second dismiss, even one made during the removal,
    // finds nothing to do.
    for (const remove of this.overlayEntry.splice(0)) remove()
  }
}

/** Opens a menu beside the element. Its items act themselves and then emit `close`. */
export function showOverlayMenuPicker(anchor: Element, items: Component, { props }: MenuOptions = {}) {
  const controller = new QNOverlayMenuController()
  const { remove } = insertOverlay(OverlayMenu, {
    props: { anchor, items, itemProps: props, controller },
    close: () => controller.dismiss(),
  })
  controller.show(remove, onBackPress(() => {
    controller.dismiss()
    return true
  }))
  return controller
}
