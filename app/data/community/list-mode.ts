import type { EnumOf } from '#app/base/enums.ts'

/** One large card at a time, or small ones in two columns. */
export const ListMode = { carousel: 'carousel', doubleRow: 'doubleRow' } as const
export type ListMode = EnumOf<typeof ListMode>
