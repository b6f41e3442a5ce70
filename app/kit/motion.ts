/** The user wants less motion. */
export const isCalm = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/** Follows the finger's speed and comes to rest softly, as on a phone. */
const easing = 'cubic-bezier(0.32, 0.72, 0, 1)'

/** Moves the element without ever holding up a touch; at once for whoever wants less motion. */
export async function animate(element: Element, from: Keyframe, to: Keyframe, duration = 350, curve = easing) {
  if (isCalm()) return
  await element.animate([from, to], { duration, easing: curve }).finished.catch(() => {})
}
