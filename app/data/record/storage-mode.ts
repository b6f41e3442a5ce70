import type { EnumOf } from '#app/base/enums.ts'

/**
 * Where an entry and its files live. `local`: on this phone, and nobody else learns of them. `smart`: on this phone, too;
 * the assistant reads the words and keeps nothing. `cloud`: with the server.
 */
export const StorageMode = { local: 'local', smart: 'smart', cloud: 'cloud' } as const
export type StorageMode = EnumOf<typeof StorageMode>

/** Neither sync nor upload takes it along. */
export const staysHere = (mode: StorageMode) => mode !== StorageMode.cloud

/** The assistant may have the words. */
export const isReadable = (mode: StorageMode) => mode !== StorageMode.local

interface Entry {
  storageMode: StorageMode
  isSync: boolean
}

/**
 * The mode of an entry that is about to be edited, or of a new one: its calendar's. What was written in private never
 * gets less private by itself, whatever its calendar is by now: the user moves it to the cloud. What the server has as it
 * is, is no secret.
 */
export const modeOfEdited = (entry: Entry | undefined, ofCalendar = entry?.storageMode ?? StorageMode.cloud) =>
  entry && !entry.isSync && isLessPrivate(ofCalendar, entry.storageMode) ? entry.storageMode : ofCalendar

const fromPrivate = Object.values(StorageMode)

const isLessPrivate = (one: StorageMode, other: StorageMode) => fromPrivate.indexOf(one) > fromPrivate.indexOf(other)
