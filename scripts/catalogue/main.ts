import { justAfter, fromEpoch } from '#server/time.ts'
import { readEntries, renew, writeEntries } from './file.ts'

const known = readEntries()
const times = known.map(({ updated_at }) => justAfter(updated_at))

/** A change comes after all that phones may have, whatever clock dates it. */
const time = [fromEpoch(Date.now()), ...times].toSorted().at(-1)!
writeEntries(renew(known, time))
