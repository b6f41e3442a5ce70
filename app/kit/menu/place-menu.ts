interface Size {
  width: number
  height: number
}

type Box = Size & { left: number; top: number }

const gap = 5

const keepWithin = (value: number, space: number) => Math.max(0, Math.min(value, space))

/** Below what it belongs to, or above it in the lower half of the screen, and always on the screen. */
export function placeMenu(anchor: Box, menu: Size, screen: Size) {
  const isRight = anchor.left > screen.width / 2
  const isBelow = anchor.top < screen.height / 2
  const left = isRight ? anchor.left - menu.width : anchor.left
  const top = isBelow ? anchor.top + anchor.height + gap : anchor.top - menu.height - gap
  return {
    left: keepWithin(left, screen.width - menu.width),
    top: keepWithin(top, screen.height - menu.height),
    origin: `${isRight ? 'right' : 'left'} ${isBelow ? 'top' : 'bottom'}`,
  }
}
