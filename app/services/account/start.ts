import { debugLog } from '#app/base/log.ts'
import { leaveClosed } from './close-account.ts'

/** A later start may manage what this one can't. */
export const start = () => leaveClosed().catch((error) => debugLog('A closed account is not gone yet', { error, tag: 'account' }))
