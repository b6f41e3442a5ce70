interface Wish {
  /** Kinds of files, as in "image/*,video/*". */
  accept?: string
  multiple?: boolean
  /** Opens the camera of the phone at once; a computer offers its files. */
  capture?: 'environment' | 'user'
}

/** Opens the system's picker; none when nothing is chosen. Browsers want a tap just before. */
export function chooseFiles(wish: Wish = {}) {
  const { promise, resolve } = Promise.withResolvers<File[]>()
  const input = Object.assign(document.createElement('input'), { ...wish, type: 'file' })
  input.onchange = () => resolve([...(input.files ?? [])])
  input.oncancel = () => resolve([])
  input.click()
  return promise
}
