export { leaveClosed as start } from './close-account.ts'
