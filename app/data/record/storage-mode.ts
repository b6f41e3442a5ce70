import type { EnumOf } from '#app/base/enums.ts'

/** Where a record lives: on this device only, or with the server too. */
export const StorageMode = { local: 'local', smart: 'smart', cloud: 'cloud' } as const
export type StorageMode = EnumOf<typeof StorageMode>
