let left: Promise<void> | undefined

/** Stores what was being written when the app ended, once for each start of the app. */
export async function storeLeft() {
  const { storeLeftEntries } = await import('./left-entries.ts')
  await (left ??= storeLeftEntries())
}
