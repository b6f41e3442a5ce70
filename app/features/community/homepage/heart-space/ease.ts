/** The curve "ease-in-out" of the browser, both sides by the same measure. */
const time = (at: number) => 3 * (1 - at) ** 2 * at * 0.42 + 3 * (1 - at) * at ** 2 * 0.58 + at ** 3
const progress = (at: number) => 3 * (1 - at) * at ** 2 + at ** 3

/** Both rise from 0 to 1. */
function convert(from: typeof time, to: typeof time, value: number) {
  let [low, high] = [0, 1]
  for (let step = 0; step < 24; step++) {
    const middle = (low + high) / 2
    if (from(middle) < value) low = middle
    else high = middle
  }
  return to(high)
}

export const easeInOut = (share: number) => convert(time, progress, share)

/** The share of the time after which so much is done. */
export const timeOfProgress = (done: number) => convert(progress, time, done)
