interface Shared {
  files: File[]
  title?: string
  text?: string
}

/** Without a share sheet the files are saved to the downloads. */
export async function openShareSheet(content: Shared): Promise<'shared' | 'left' | 'saved'> {
  if (!navigator.canShare?.(content)) return save(content)
  try {
    await navigator.share(content)
    return 'shared'
  } catch (error) {
    const { name } = error as Error
    if (name === 'AbortError') return 'left'
    // What took long to make comes too late after the press that asked for it.
    if (name === 'NotAllowedError') return save(content)
    throw error
  }
}

function save({ files }: Shared) {
  for (const file of files) {
    const link = document.createElement('a')
    link.href = URL.createObjectURL(file)
    link.download = file.name
    link.click()
    URL.revokeObjectURL(link.href)
  }
  return 'saved' as const
}
