export { followMessages as start } from './sync-messages.ts'
