let last = 0

/**
 * Each block has ids of its own, the same in every run: so a second run changes the demo's rows instead of
 * doubling them.
 */
export function startIds(block: number) {
  last = 2 ** 45 + block * 1e6
}

export const newId = () => ++last
