import { files } from '#app/platform/files.ts'
import { appFont, fetchFont } from './font-source.ts'

/** So that records can be exported without a network, too. */
export const start = async () => files.has(appFont.path) || (await fetchFont(appFont))
