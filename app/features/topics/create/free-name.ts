/** The name itself, or with the first number that makes it a new one. */
export function freeName(name: string, isTaken: (name: string) => boolean) {
  for (let number = 2, free = name; ; number++) {
    if (!isTaken(free)) return free
    free = `${name}${number}`
  }
}
