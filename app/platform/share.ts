export interface Shared {
  title?: string
  text?: string
  url?: string
  files?: File[]
}

/** Opens the phone's share sheet; false when the user left it without sharing. */
export async function share(content: Shared): Promise<boolean> {
  if (!navigator.canShare?.(content)) return keepInstead(content)
  try {
    await navigator.share(content)
    return true
  } catch (error) {
    const { name } = error as Error
    if (name === 'AbortError') return false
    // What took long to make comes too late after the press that asked for it.
    if (name === 'NotAllowedError') return keepInstead(content)
    throw error
  }
}

/** Without a share sheet the files are saved to the downloads; words alone are ready to be pasted. */
async function keepInstead({ text, url, files = [] }: Shared) {
  for (const file of files) save(file)
  const words = [text, url].filter(Boolean).join('\n')
  if (!files.length && words) await navigator.clipboard.writeText(words)
  return true
}

function save(file: File) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = file.name
  link.click()
  URL.revokeObjectURL(link.href)
}
